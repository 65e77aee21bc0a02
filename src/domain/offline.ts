/** The one cache of the service worker. A release renews what is in it, so its name stays. */
export const PAGE_CACHE = 'ovrana-online-2.0-v1';

/** What the build tells the service worker. */
export interface OfflineBuild {
  cache: string;
  /** a hash of all pages: browsers install a worker only when its text has changed */
  version: string;
  /** by page name: the script that the page's HTML names, and every file that it needs offline */
  pages: Record<string, { entry: string; files: string[] }>;
  /** the manifest and the icons */
  installFiles: string[];
}
