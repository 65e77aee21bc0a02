/*
 * Follows restored form fields, then starts the certificate tool.
 */
import { startCertificates } from '../tools/certificates';
import { followRestoredFields } from './kit/restored-fields';
import { startTool } from './kit/start-tool';

followRestoredFields();
startTool(startCertificates);
