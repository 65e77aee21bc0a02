import { page } from '../core/page';

/** Whether the address leads to the portal's Laboratory tab. */
export const isLaboratoryAsked = (): boolean =>
  new URLSearchParams(location.search).get('tab') === 'laboratory';

/** So that a reload in the laboratory comes back there, and one in a lesson to the lesson. */
export function nameLaboratoryInAddress(isOpen: boolean): void {
  if (isOpen === isLaboratoryAsked()) return;
  const address = new URL(location.href);
  if (isOpen) address.searchParams.set('tab', 'laboratory');
  else address.searchParams.delete('tab');
  history.replaceState(history.state, '', address);
}

/** The student portal's two tabs: a lesson code, or the laboratory. */
export function showStudentPortalTab(tab: string): void {
  const lessonForm = document.getElementById('student-portal-lesson-form');
  const laboratoryForm = document.getElementById('student-portal-mapeh-form');
  if (!lessonForm || !laboratoryForm) return;
  const laboratory = tab === 'mapeh';
  lessonForm.hidden = laboratory;
  laboratoryForm.hidden = !laboratory;
  document.getElementById('student-login-page')?.classList.toggle('in-laboratory', laboratory);
  document.querySelector('.sign-in-words')?.classList.toggle('visually-hidden', laboratory);
  const tabs = { 'tab-portal-lesson': !laboratory, 'tab-portal-mapeh': laboratory };
  for (const [id, selected] of Object.entries(tabs)) {
    const button = document.getElementById(id);
    button?.classList.toggle('btn-primary', selected);
    button?.classList.toggle('btn-secondary', !selected);
    button?.setAttribute('aria-selected', String(selected));
  }
  nameLaboratoryInAddress(laboratory);
  if (laboratory) void page.MAPEH_LAB.init('mapeh-lab-portal-root');
}
