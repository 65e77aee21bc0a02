import { type CertificatePage, createPage } from '../../domain/tools/certificate';

/** The set of certificates. It lives in memory only, and always has a page. */
export const certificates = { pages: [createPage()], current: 0, isExporting: false };

export const currentPage = (): CertificatePage => certificates.pages[certificates.current];

/** After pages have gone: keeps the number of the current page, or takes the last. */
export function keepCurrentInRange(): void {
  certificates.current = Math.min(certificates.current, certificates.pages.length - 1);
}
