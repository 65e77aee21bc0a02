declare module 'icon:*' {
  const icon: import('lit-html').TemplateResult;
  export default icon;
}

declare module '*.html?markup' {
  const markup: string;
  export default markup;
}

declare module '*&page=index' {
  const markup: string;
  export default markup;
}

declare module '*&page=teacher-dashboard' {
  const markup: string;
  export default markup;
}

interface Window {
  /** tells the analytics queue whether the visitor agrees to cookies */
  __ovrConsent?: (mode: 'default' | 'update', isGranted: boolean) => void;
  /** the command queue of an analytics tag, should a deployment add one */
  dataLayer?: unknown[];
  /** what the link of an e-mail brought along, until it is read */
  __ovrLink?: string;
  /** ends the watch for early presses and gives the last one */
  __ovrPressed?: () => HTMLElement | undefined;
}
