import { render, type TemplateResult } from 'lit-html';

/** Covers the whole page while something must finish first. There is one overlay and no count of who showed it. */
export function showLoading(text: string | TemplateResult = 'Loading...'): void {
  const overlay = document.getElementById('loading-overlay');
  const label = document.getElementById('loading-text');
  if (!overlay || !label) return;
  render(text, label);
  overlay.classList.add('active');
}

export function hideLoading(): void {
  document.getElementById('loading-overlay')?.classList.remove('active');
}

export function hideGlobalLoader(): void {
  delete document.documentElement.dataset.restoring;
  document.getElementById('global-loader')?.classList.remove('active');
}

export function showGlobalLoader(text = 'Loading Ovrana Online...'): void {
  const loader = document.getElementById('global-loader');
  if (!loader) return;
  document.documentElement.dataset.restoring = '';
  const label = loader.querySelector('.loader-text');
  if (label) label.textContent = text;
  loader.classList.add('active');
}
