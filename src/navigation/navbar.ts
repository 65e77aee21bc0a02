/** The top bars lift off the page once it is scrolled. */
export function watchScroll(): void {
  let isWaiting = false;
  const mark = () => {
    isWaiting = false;
    const scrolled = scrollY > 10;
    for (const bar of document.querySelectorAll('.navbar')) bar.classList.toggle('scrolled', scrolled);
  };
  const scroll = () => {
    if (!isWaiting) requestAnimationFrame(mark);
    isWaiting = true;
  };
  addEventListener('scroll', scroll, { passive: true });
}
