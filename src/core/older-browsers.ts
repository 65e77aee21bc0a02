/**
 * What browsers of 2022 lack, and pages count on. An iPhone with iOS 15 or a phone with Android 5 gets no newer one, and
 * its student signs in and hands in like all others.
 */
AbortSignal.timeout ??= ms => {
  const controller = new AbortController();
  setTimeout(() => controller.abort(), ms);
  return controller.signal;
};
window.structuredClone ??= value => JSON.parse(JSON.stringify(value));
