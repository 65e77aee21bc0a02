import { saveQuickly } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { noteChange } from '../attempt/save-state';
import { updateStatusBadge } from './status-badge';

type Field = HTMLInputElement | HTMLTextAreaElement;

const area = () => document.getElementById('quiz-questions');

/** The boxes of one question, joined in their order. */
function joinedBoxes(key: string): string {
  const boxes = area()?.querySelectorAll<Field>(`[name^="${key}-pair-"]`) ?? [];
  return Array.from(boxes, box => box.value).join('|');
}

function keepAnswer(event: Event): void {
  const field = event.target as Field;
  if (!field.name || (field.type === 'radio') !== (event.type === 'change')) return;
  const [key, box] = field.name.split('-pair-');
  currentSession.currentAnswers ??= {};
  currentSession.currentAnswers[key] = box === undefined ? field.value : joinedBoxes(key);
  saveQuickly();
  noteChange();
  updateStatusBadge(key.replace('question-', ''));
}

/**
 * In a text box Enter would submit the whole assessment, half done. It goes on to "Set Answer" instead,
 * which also puts a phone's keyboard away.
 */
function keepEnterInside(event: KeyboardEvent): void {
  const field = event.target as HTMLElement;
  if (event.key !== 'Enter' || !(field instanceof HTMLInputElement)) return;
  event.preventDefault();
  field.closest('.question-card')?.querySelector<HTMLElement>('[id^="btn-set-answer-"]')?.focus();
}

/** The area hears for all inputs that are ever drawn in it; a second call adds nothing. */
export function addAnswerEventListeners(): void {
  area()?.addEventListener('input', keepAnswer);
  area()?.addEventListener('change', keepAnswer);
  area()?.addEventListener('keydown', keepEnterInside);
}
