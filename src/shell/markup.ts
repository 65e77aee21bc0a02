/** The element of a part that the build has assembled (`?markup`). Never for text from anywhere else. */
export const elementOf = <T extends HTMLElement>(markup: string): T =>
  document.createRange().createContextualFragment(markup).firstElementChild as T;
