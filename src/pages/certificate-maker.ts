import { startCertificates } from '../tools/certificates';
import { startPage } from './kit/start';

void startPage(startCertificates);
