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
  type ShownEssays,
  shownEssays,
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
function settleScores(
  id: Result['id'],
  shown: ShownEssays,
  chosen: Scores,
  answers: GradedList,
  isOurs: boolean,
) {
  const scoredTwice: string[] = [];
  const essays = answers.filter(answer => answer?.type === 'essay');
  const settled = essays.map((essay, index) => {
    const [scoreHere, scoreThere] = [chosen[index], Number(essay.essayScore) || undefined];
    const scoreShown = shown.scores[index] ? Number(shown.scores[index]) : undefined;
    const scoreBefore = isSentFromHere(id, index, scoreThere) ? scoreThere : scoreShown;
    if (scoreHere === scoreBefore) return scoreThere ?? scoreHere;
    if (!scoreThere || scoreThere === scoreBefore || scoreThere === scoreHere) return scoreHere;
    scoredTwice.push(
      `Essay ${index + 1}: ${scoreThere} of ${essayPoints(essay)} points there, ${scoreHere} here`,
    );
    return isOurs ? scoreHere : scoreThere;
  });
  return { settled, scoredTwice: scoredTwice.join('\n') };
}

/**
 * A result that the dashboard ended is replaced when the student's own arrives. Answers false, and writes nothing, when
 * its essays are no longer those that the teacher was `shown`. She is asked about scores from elsewhere, once for each.
 */
async function writeScores(
  id: Result['id'],
  shown: ShownEssays,
  chosen: Scores,
  askedAbout = '',
  isOurs = false,
): Promise<boolean> {
  let toAskAbout = askedAbout;
  const isAsShown = (row?: Result) => Boolean(row) && essayTexts(summaryOf(row!).answers) === shown.essays;
  const row = await changeResult(id, row => {
    if (!row || !isAsShown(row)) return;
    const { answers } = summaryOf(row);
    const { settled, scoredTwice } = settleScores(id, shown, chosen, answers, isOurs);
    toAskAbout = scoredTwice;
    if (scoredTwice && scoredTwice !== askedAbout) return;
    const unsaved = unsavedScoresOf(id);
    if (unsaved) storeUnsavedScores(id, { ...unsaved, sent: [...(unsaved.sent ?? []), settled] });
    const scored = scoreEssays(answers, settled);
    return { score: scored.score, answers: JSON.stringify(scored.answers) };
  });
  if (!toAskAbout || toAskAbout === askedAbout) return isAsShown(row);
  const question = `⚠️ The result of ${row!.studentName} has been scored elsewhere since you opened it.

${toAskAbout}

OK: save your score.
Cancel: keep the other one.`;
  return writeScores(id, shown, chosen, toAskAbout, confirm(question));
}

/** Saves the scores chosen in the open dialog. The choices stay until the platform has them. */
export async function saveEssayScores(resultId: Result['id'], _essayCount?: number): Promise<void> {
  const result = resultOf(resultId);
  if (!result) {
    alert('Result not found. Please refresh the page and try again.');
    return;
  }
  const { answers } = result;
  if (!Array.isArray(answers)) {
    alert('Unable to parse answers. Please refresh and try again.');
    return;
  }
  const scores = chosenScores(answers);
  if (!scores) return;

  const dialog = document.getElementById('view-results-modal');
  const ready = busyButton(dialog?.querySelector<HTMLButtonElement>('.btn-primary') ?? null, 'Saving…');
  const shown = shownEssays;
  const isOpen = () => shownEssays === shown && dialog?.classList.contains('active');
  // The next student's essays may be open by now, so the message names the student that it is about.
  const say = (text: string) => alert(isOpen() ? text : `${result.studentName}\n\n${text}`);
  let isSaved: boolean;
  try {
    isSaved = await writeScores(resultId, shown, scores);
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
  // The row that opened the dialog may be gone, as when the table was searched for pending essays.
  const section = document.getElementById('results-section-teacher');
  if (!section?.contains(document.activeElement)) focusHeading(section);
  setTimeout(
    () => shownEssays === shown && resultOf(resultId) && page.viewResultDetails(resultId),
    OPEN_AGAIN_MS,
  );
}
