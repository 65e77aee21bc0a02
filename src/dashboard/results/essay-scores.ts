import { apiClient } from '../../core/api/client';
import { page } from '../../core/page';
import { changed } from '../../core/store';
import { fromJson } from '../../domain/basics/wire';
import { calculateScoreFromAnswers, essayPoints, toTwoDecimals } from '../../domain/results/grading';
import { lessonIdOf } from '../../domain/results/result-row';
import type { GradedAnswer, GradedList, Result } from '../../domain/results/result-types';
import { hideDialog } from '../../ui/dialogs/dialog';
import { focusHeading } from '../../ui/focus-heading';
import { busyButton } from '../../ui/waiting/submit-button';
import { resultOf } from './loaded-results';
import { reloadResultsOfLesson } from './reload-results';
import { essayTexts, shownEssays, shownScores, unsavedScores } from './result-details';
import { summaryOf } from './summaries';

/** The dialog closes and comes back with the final score, so that a teacher sees what was saved. */
const OPEN_AGAIN_MS = 300;

const SAVED = "✅ Essay scores saved successfully! The student's final score has been updated.";
const REPLACED =
  '⚠️ No score was saved: this result has changed since you opened it.\n\nPlease read the essays as they are now and score them again.';

/** The choice in an essay's list: a score, nothing valid, or no list at all. */
function chosenScore(index: number, points: number): number | 'invalid' | 'absent' {
  const list = document.getElementById(`essay-score-${index}`) as HTMLSelectElement | null;
  if (!list) return 'absent';
  const score = Number(list.value);
  return list.value && Number.isInteger(score) && score >= 1 && score <= points ? score : 'invalid';
}

/** The scores chosen in the dialog, by essay; null when a choice is missing, which has been said. */
function chosenScores(answers: GradedList): (number | undefined)[] | null {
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

const SCORED_TWICE = (
  essays: string[],
) => `⚠️ This result has been scored on another device since you opened it.

${essays.join('\n')}

OK: save your score.
Cancel: keep the other one.`;

/** What was chosen here, over what stands now: another device may have scored the same essays meanwhile. */
function settledScores(answers: GradedList, chosen: (number | undefined)[]): (number | undefined)[] {
  const essays = answers
    .filter(answer => answer?.type === 'essay')
    .map((essay, index) => {
      const [own, other] = [chosen[index], Number(essay.essayScore) || undefined];
      const shown = Number(shownScores[index]) || undefined;
      const isScoredTwice = own !== shown && other && other !== shown && other !== own;
      const line = `Essay ${index + 1}: ${other} of ${essayPoints(essay)} points there, ${own} here`;
      return { own, other, isChanged: own !== shown, isScoredTwice, line };
    });
  const lines = essays.filter(({ isScoredTwice }) => isScoredTwice).map(({ line }) => line);
  const isOurs = !lines.length || confirm(SCORED_TWICE(lines));
  return essays.map(({ own, other, isChanged, isScoredTwice }) =>
    isChanged && (isOurs || !isScoredTwice) ? own : (other ?? own),
  );
}

function withScores(answers: GradedList, scores: (number | undefined)[]): GradedList {
  let essays = 0;
  return answers.map((answer): GradedAnswer => {
    const essayScore = answer?.type === 'essay' ? scores[essays++] : undefined;
    if (essayScore === undefined) return answer;
    return { ...answer, essayScore, essayPending: false, isCorrect: essayScore === essayPoints(answer) };
  });
}

/**
 * A result that the dashboard ended is replaced when the student's own arrives, so the row is read again.
 * Answers false, and writes nothing, when its essays are no longer those that the teacher has `read`.
 */
async function writeScores(id: Result['id'], read: string, scores: (number | undefined)[]): Promise<boolean> {
  await reloadResultsOfLesson(lessonIdOf(resultOf(id) ?? {}));
  const current = resultOf(id);
  if (!current || essayTexts(summaryOf(current).answers) !== read) return false;
  const { answers: stored } = summaryOf(current);
  const answers = withScores(stored, settledScores(stored, scores));
  const sum = calculateScoreFromAnswers(answers);
  const count = toTwoDecimals(sum.correct);
  await apiClient.updateResult(id, { score: Math.round(count), answers: JSON.stringify(answers) });
  // The poll may have read the result anew meanwhile.
  Object.assign(resultOf(id) ?? current, {
    answers,
    correct: count,
    score: count,
    essayPending: sum.essayPending,
  });
  changed();
  return true;
}

/** Saves the scores chosen in the open dialog. The choices stay until the platform has them. */
export async function saveEssayScores(resultId: Result['id'], _essayCount?: number): Promise<void> {
  const result = resultOf(resultId);
  if (!result) {
    alert('Result not found. Please refresh the page and try again.');
    return;
  }
  const stored = fromJson(result.answers) ?? [];
  if (!Array.isArray(stored)) {
    alert('Unable to parse answers. Please refresh and try again.');
    return;
  }
  const scores = chosenScores(stored);
  if (!scores) return;

  const dialog = document.getElementById('view-results-modal');
  const ready = busyButton(dialog?.querySelector<HTMLButtonElement>('.btn-primary') ?? null, 'Saving…');
  let isSaved: boolean;
  try {
    isSaved = await writeScores(resultId, shownEssays, scores);
  } catch (error) {
    console.error('❌ The essay scores could not be saved', error);
    alert('Failed to save essay scores. Please try again.');
    return;
  } finally {
    ready();
  }
  unsavedScores.delete(resultId);
  page.loadResultsTable();
  page.updateDashboardStats();
  alert(isSaved ? SAVED : REPLACED);
  hideDialog(dialog);
  // Under a search for pending essays, the row that opened the dialog has gone.
  const section = document.getElementById('results-section-teacher');
  if (!section?.contains(document.activeElement)) focusHeading(section);
  setTimeout(() => page.viewResultDetails(resultId), OPEN_AGAIN_MS);
}
