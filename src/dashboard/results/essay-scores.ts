import { apiClient } from '../../core/api/client';
import { page } from '../../core/page';
import { changed } from '../../core/store';
import { calculateScoreFromAnswers, essayPoints, toTwoDecimals } from '../../domain/results/grading';
import type { GradedAnswer, GradedList, Result } from '../../domain/results/result-types';
import { fromJson } from '../../domain/wire';
import { hideDialog } from '../../ui/dialog';
import { busyButton } from '../../ui/submit-button';
import { resultOf } from './loaded-results';

const OPEN_AGAIN_MS = 300;

/** The choice in an essay's list: a score, nothing valid, or no list at all. */
function chosenScore(index: number, points: number): number | 'invalid' | 'absent' {
  const list = document.getElementById(`essay-score-${index}`) as HTMLSelectElement | null;
  if (!list) return 'absent';
  const score = Number(list.value);
  return list.value && Number.isInteger(score) && score >= 1 && score <= points ? score : 'invalid';
}

/** The answers with the scores chosen in the dialog; null when a choice is missing, which has been said. */
function scored(answers: GradedList): GradedList | null {
  let essays = 0;
  let complete = true;
  const list = answers.map(answer => {
    if (answer.type !== 'essay') return answer;
    const points = essayPoints(answer);
    const score = chosenScore(essays++, points);
    if (score === 'invalid') {
      alert(`Please select a valid score from 1 to ${points} for Essay ${essays}.`);
      complete = false;
    }
    if (typeof score === 'string') return answer;
    return {
      ...answer,
      essayScore: score,
      essayPending: false,
      isCorrect: score === points,
    } satisfies GradedAnswer;
  });
  return complete ? list : null;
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
  const answers = scored(stored);
  if (!answers) return;
  const sum = calculateScoreFromAnswers(answers);
  const count = toTwoDecimals(sum.correct);
  const apply = (to?: Result) => {
    if (to) Object.assign(to, { answers, correct: count, score: count, essayPending: sum.essayPending });
    changed();
  };
  apply(result);

  const dialog = document.getElementById('view-results-modal');
  const giveBack = busyButton(dialog?.querySelector<HTMLButtonElement>('.btn-primary') ?? null, 'Saving…');
  try {
    await apiClient.updateResult(resultId, { score: Math.round(count), answers: JSON.stringify(answers) });
  } catch (error) {
    giveBack();
    console.error('❌ The essay scores could not be saved', error);
    alert('Failed to save essay scores. Please try again.');
    return;
  }
  giveBack();
  // The poll may have read the result anew meanwhile.
  apply(resultOf(resultId));
  page.loadResultsTable();
  page.updateDashboardStats();
  alert("✅ Essay scores saved successfully! The student's final score has been updated.");
  hideDialog(dialog);
  setTimeout(() => page.viewResultDetails(resultId), OPEN_AGAIN_MS);
}
