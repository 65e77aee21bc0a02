/** The top bars lift off the page once it is scrolled. */
export function watchScroll(): void {
  let wasScrolled = false;
  addEventListener('scroll', () => {
    if (scrollY > 10 === wasScrolled) return;
    wasScrolled = !wasScrolled;
    for (const bar of document.querySelectorAll('.navbar')) bar.classList.toggle('scrolled', wasScrolled);
  });
}
