import { changeResult } from '../../core/class-data/change-result';
import { page } from '../../core/page';
import { essayPoints, scoreEssays } from '../../domain/results/grading';
import type { GradedList, Result } from '../../domain/results/result-types';
import { hideDialog } from '../../ui/dialogs/dialog';
import { focusHeading } from '../../ui/focus-heading';
import { busyButton } from '../../ui/waiting/submit-button';
import { resultOf } from './loaded-results';
import {
  essayTexts,
  isSentFromHere,
  type Scores,
  type Shown,
  shown,
  storeUnsavedScores,
  unsavedScoresOf,
} from './result-details';
import { summaryOf } from './summaries';

/** The dialog closes and comes back with the final score, so that a teacher sees what was saved. */
const OPEN_AGAIN_MS = 300;

const SAVED = "✅ Essay scores saved successfully! The student's final score has been updated.";
const REPLACED =
  '⚠️ No score was saved: this result has changed since you opened it.\n\nPlease read the essays as they are now and score them again.';

const GONE =
  '⚠️ No score was saved: this result has been deleted since you opened it, perhaps on another device.';

/** The choice in an essay's list: a score, nothing valid, or no list at all. */
function chosenScore(index: number, points: number): number | 'invalid' | 'absent' {
  const list = document.getElementById(`essay-score-${index}`) as HTMLSelectElement | null;
  if (!list) return 'absent';
  const score = Number(list.value);
  return list.value && Number.isInteger(score) && score >= 0 && score <= points ? score : 'invalid';
}

/** The scores chosen in the dialog; null when a choice is missing, which has been said. */
function chosenScores(answers: GradedList): Scores | null {
  const essays = answers.filter(answer => answer?.type === 'essay');
  const scores = essays.map((essay, index) => chosenScore(index, essayPoints(essay)));
  for (const [index, score] of scores.entries()) {
    if (score !== 'invalid') continue;
    alert(`Please select a valid score from 1 to ${essayPoints(essays[index])} for Essay ${index + 1}.`);
  }
  return scores.includes('invalid')
    ? null
    : scores.map(score => (typeof score === 'number' ? score : undefined));
}

/** What was chosen here over what stands now, and which essays another device has scored otherwise meanwhile. */
function settleScores(id: Result['id'], read: Shown, chosen: Scores, answers: GradedList, isOurs: boolean) {
  const twice: string[] = [];
  const essays = answers.filter(answer => answer?.type === 'essay');
  const settled = essays.map((essay, index) => {
    const [own, other] = [chosen[index], Number(essay.essayScore) || undefined];
    const before = read.scores[index] ? Number(read.scores[index]) : undefined;
    const first = isSentFromHere(id, index, other) ? other : before;
    if (own === first) return other ?? own;
    if (!other || other === first || other === own) return own;
    twice.push(`Essay ${index + 1}: ${other} of ${essayPoints(essay)} points there, ${own} here`);
    return isOurs ? own : other;
  });
  return { settled, twice: twice.join('\n') };
}

/**
 * A result that the dashboard ended is replaced when the student's own arrives. Answers false, and writes nothing, when
 * its essays are no longer those that the teacher has `read`. She is asked about scores from elsewhere, once for each.
 */
async function writeScores(
  id: Result['id'],
  read: Shown,
  chosen: Scores,
  asked = '',
  isOurs = false,
): Promise<boolean> {
  let toAsk = asked;
  const isRead = (row?: Result) => Boolean(row) && essayTexts(summaryOf(row!).answers) === read.essays;
  const row = await changeResult(id, row => {
    if (!row || !isRead(row)) return;
    const { answers } = summaryOf(row);
    const { settled, twice } = settleScores(id, read, chosen, answers, isOurs);
    toAsk = twice;
    if (twice && twice !== asked) return;
    const kept = unsavedScoresOf(id);
    if (kept) storeUnsavedScores(id, { ...kept, sent: [...(kept.sent ?? []), settled] });
    const scored = scoreEssays(answers, settled);
    return { score: scored.score, answers: JSON.stringify(scored.answers) };
  });
  if (!toAsk || toAsk === asked) return isRead(row);
  const question = `⚠️ The result of ${row!.studentName} has been scored elsewhere since you opened it.

${toAsk}

OK: save your score.
Cancel: keep the other one.`;
  return writeScores(id, read, chosen, toAsk, confirm(question));
}

/** Saves the scores chosen in the open dialog. The choices stay until the platform has them. */
export async function saveEssayScores(resultId: Result['id'], _essayCount?: number): Promise<void> {
  const result = resultOf(resultId);
  if (!result) {
    alert('Result not found. Please refresh the page and try again.');
    return;
  }
  const { answers: stored } = result;
  if (!Array.isArray(stored)) {
    alert('Unable to parse answers. Please refresh and try again.');
    return;
  }
  const scores = chosenScores(stored);
  if (!scores) return;

  const dialog = document.getElementById('view-results-modal');
  const ready = busyButton(dialog?.querySelector<HTMLButtonElement>('.btn-primary') ?? null, 'Saving…');
  const read = shown;
  const isOpen = () => shown === read && dialog?.classList.contains('active');
  // On a slow line, the next student's essays may be open by now.
  const say = (text: string) => alert(isOpen() ? text : `${result.studentName}\n\n${text}`);
  let isSaved: boolean;
  try {
    isSaved = await writeScores(resultId, read, scores);
  } catch (error) {
    console.error('❌ The essay scores could not be saved', error);
    say('Failed to save essay scores. Please try again.');
    return;
  } finally {
    ready();
  }
  storeUnsavedScores(resultId);
  page.loadResultsTable();
  page.updateDashboardStats();
  const isThere = Boolean(resultOf(resultId));
  say(isSaved ? SAVED : isThere ? REPLACED : GONE);
  if (!isOpen()) return;
  hideDialog(dialog);
  // Under a search for pending essays, the row that opened the dialog has gone.
  const section = document.getElementById('results-section-teacher');
  if (!section?.contains(document.activeElement)) focusHeading(section);
  setTimeout(() => shown === read && resultOf(resultId) && page.viewResultDetails(resultId), OPEN_AGAIN_MS);
}
