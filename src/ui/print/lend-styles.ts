/**
 * A window or frame that we open inherits the Content-Security-Policy, which drops `<style>` elements there
 * without an error. A constructed sheet is allowed, when it is made by that window's own constructor.
 */
export function lendStyles(target: Document, css: string): void {
  const sheet = new (target.defaultView as typeof window).CSSStyleSheet();
  sheet.replaceSync(css);
  target.adoptedStyleSheets = [...target.adoptedStyleSheets, sheet];
}

/** Every rule of this page, with addresses that hold in another document too. */
export function pageStyles(): string {
  const textOf = ({ cssRules, href }: CSSStyleSheet) =>
    [...cssRules]
      .map(rule => rule.cssText)
      .join('\n')
      .replace(
        /url\("(?!data:|#)([^"]+)"\)/g,
        (_, address) => `url("${new URL(address, href ?? location.href)}")`,
      );
  return [...document.styleSheets, ...document.adoptedStyleSheets]
    .filter(({ disabled, href }) => !disabled && (!href || href.startsWith(location.origin)))
    .map(textOf)
    .join('\n');
}
