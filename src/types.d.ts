declare module 'icon:*' {
  const icon: import('lit-html').TemplateResult;
  export default icon;
}

declare module '*.html?markup*' {
  const markup: string;
  export default markup;
}
