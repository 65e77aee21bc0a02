/**
 * The page translation of a browser puts <font> elements in place of text nodes. lit-html remembers the place of a
 * text, not its node, and writes the next text as `data` of what stands there. Without this the old one would stay.
 */
export function followTranslation(): void {
  Object.defineProperty(HTMLFontElement.prototype, 'data', {
    configurable: true,
    set(this: HTMLFontElement, text: string) {
      this.replaceWith(text);
    },
  });
}
