const FOCUS_AFTER_MS = 150;

/** A link with the lesson's code leaves only the username to type. */
export function fillCodeFromAddress(): void {
  const code = new URLSearchParams(location.search).get('code');
  const field = document.querySelector<HTMLInputElement>('#classroom-code');
  if (!code || !field || field.value) return;
  field.value = code;
  setTimeout(
    () => document.querySelector<HTMLElement>('#student-username, #student-lrn')?.focus(),
    FOCUS_AFTER_MS,
  );
}
