/** Copied from a dark page, texts would be pale on Word's white. The theme is back before the next frame is painted. */
export function copyInLightColors(): void {
  const { dataset } = document.documentElement;
  document.addEventListener('copy', () => {
    if (dataset.theme !== 'dark') return;
    dataset.theme = 'light';
    requestAnimationFrame(() => {
      dataset.theme = 'dark';
    });
  });
}
