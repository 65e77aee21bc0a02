/** An element that the page's own markup always has. */
export const byId = <Kind extends HTMLElement = HTMLElement>(id: string): Kind =>
  document.getElementById(id) as Kind;

/** What an input, a choice list or a text area holds. */
export const fieldValue = (id: string): string => byId<HTMLInputElement>(id).value;
