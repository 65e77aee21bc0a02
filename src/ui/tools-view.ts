const VIEWS = ['ppt-tools-menu', 'ppt-generator-app', 'lp-generator-app'] as const;

/** The tools section shows one thing at a time: its cards, or one of the two embedded generators. */
export function showToolsView(view: (typeof VIEWS)[number]): void {
  for (const id of VIEWS) document.getElementById(id)?.toggleAttribute('hidden', id !== view);
}
