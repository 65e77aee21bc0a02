import { page } from './page';

type Action = (...args: string[]) => unknown;

/** Calls the action that a control's `data-action` names. */
export function run(element: HTMLElement): void {
  const name = element.dataset.action!;
  const action = (page as unknown as Record<string, Action>)[name];
  if (typeof action !== 'function') throw new Error(`This page has no operation "${name}"`);
  const { arg } = element.dataset;
  if (arg === undefined) action();
  else action(arg);
}

/**
 * Controls say what they do: `<button data-action="showPage" data-arg="landing-page">`. A form's action
 * runs when it is submitted.
 */
export function listenForActions(): void {
  document.addEventListener('click', event => {
    const control = (event.target as Element | null)?.closest<HTMLElement>('[data-action]');
    if (!control || control instanceof HTMLFormElement) return;
    if (control instanceof HTMLAnchorElement) {
      // A link can also be opened in a tab of its own.
      if (event.ctrlKey || event.metaKey || event.shiftKey) return;
      event.preventDefault();
    }
    run(control);
  });
  document.addEventListener('submit', event => {
    const form = event.target as HTMLFormElement;
    if (!form.dataset.action) return;
    event.preventDefault();
    run(form);
  });
}
