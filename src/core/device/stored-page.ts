/** Whether the service worker answered with its copy of this page, because the server didn't. */
export function isStoredPage(): boolean {
  const [navigation] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return Boolean(navigation?.serverTiming?.some(({ name }) => name === 'stored-page'));
}
