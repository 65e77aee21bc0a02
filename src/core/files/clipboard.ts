/** For browsers and addresses without the clipboard interface. */
function copyBySelection(text: string, markup?: string): boolean {
  const focused = document.activeElement as HTMLElement | null;
  const field = document.createElement('textarea');
  field.className = 'visually-hidden';
  field.value = text;
  if (markup) {
    field.addEventListener('copy', event => {
      event.clipboardData?.setData('text/html', markup);
      event.clipboardData?.setData('text/plain', text);
      event.preventDefault();
    });
  }
  // Outside an open native dialog nothing can be selected.
  (focused?.closest('dialog') ?? document.body).append(field);
  field.focus({ preventScroll: true });
  field.select();
  const isCopied = document.execCommand('copy');
  field.remove();
  focused?.focus({ preventScroll: true });
  return isCopied;
}

/** Copies a text, with `markup` for programs that paste formatting. Answers whether it got there. */
export async function copyToClipboard(text: string, markup?: string): Promise<boolean> {
  try {
    if (markup) {
      const asBlob = (content: string, type: string) => ({ [type]: new Blob([content], { type }) });
      await navigator.clipboard.write([
        new ClipboardItem({ ...asBlob(markup, 'text/html'), ...asBlob(text, 'text/plain') }),
      ]);
    } else await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copyBySelection(text, markup);
  }
}
