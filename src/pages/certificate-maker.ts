import { startCertificates } from '../tools/certificates';
import { followRestoredFields } from './kit/restored-fields';
import { startPage } from './kit/start';

followRestoredFields();
void startPage(startCertificates);
