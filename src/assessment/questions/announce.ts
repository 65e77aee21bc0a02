/** Says news to a screen reader. What can be seen anyway, or ticks, stays out of here. */
export function announce(text: string): void {
  const place = document.getElementById('quiz-news');
  if (place) place.textContent = text;
}
