/*
 * Offers four loaders for code that is split off; each import is handed to `patiently` as a
 * function, still uncalled.
 */
import { patiently } from '../ui/patiently';

export const studentSide = patiently(() => import('./student-side'));
export const teacherSide = patiently(() => import('./teacher-side'));
export const problemReport = patiently(() => import('../shell/problem-report'));
export const support = patiently(() => import('../shell/support'));
