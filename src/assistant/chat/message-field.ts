/**
 * Finds and fills the message field and fits its height to its text, up to this many pixels.
 */
const MOST_HEIGHT_PX = 90;

export const messageField = (): HTMLTextAreaElement =>
  document.getElementById('ovrana-ai-input') as HTMLTextAreaElement;

/** The field grows with its text. */
export function fitMessageField(): void {
  const field = messageField();
  // Without this reset, scrollHeight would never fall below the old height, and the field could
  // not shrink.
  field.style.height = '';
  // scrollHeight leaves out the borders: 58 plus 2 of borders gives 60px, while 120 plus 2 is cut
  // to 90px.
  const borders = field.offsetHeight - field.clientHeight;
  if (field.value) field.style.height = `${Math.min(field.scrollHeight + borders, MOST_HEIGHT_PX)}px`;
}

export function fillMessageField(text: string): void {
  messageField().value = text;
  fitMessageField();
}
