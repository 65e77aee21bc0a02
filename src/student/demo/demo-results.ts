/*
 * Shows the outcome of a demo attempt on the results section, with a notice that nothing was
 * saved. `showDemoResultsPage` replaces the section's content with a score card, while
 * `showDemoLogoutButton` adds a closing notice below what is there. Both offer the same exit
 * button, which names its action in `data-action` and has no handler here.
 */
import exit from 'icon:right-from-bracket';
import { html, type TemplateResult } from 'lit-html';
import type { Lesson } from '../../domain/lessons/lesson';
import type { Result } from '../../domain/results/result-types';
import { block } from '../../ui/block';
import { focusHeading } from '../../ui/focus-heading';
import { isDemoSession } from '../demo-session';

type DemoScore = Pick<Result, 'score' | 'total'>;

/**
 * Below 50 is danger, 50 to 74 a warning, 75 and above fine.
 */
function statusOf(percent: number): [sign: string, tone: string] {
  if (percent < 50) return ['❌', 'danger'];
  return percent < 75 ? ['⚠️', 'warn'] : ['✅', 'ok'];
}

const exitButton = html`
  <button class="btn btn-primary btn-wide" type="button" data-action="logoutFromDemo">
    ${exit} Exit Demo &amp; Return to Login
  </button>
`;

function card({ score, total }: DemoScore, lesson: Pick<Lesson, 'title'>): TemplateResult {
  // An attempt without questions gives 0 instead of a division by zero. 5 of 6 gives 83. The tone
  // follows the rounded number, so 74.5 becomes 75 and counts as fine, in line with the figure on
  // screen.
  const percent = total > 0 ? Math.round((score / total) * 100) : 0;
  const [sign, tone] = statusOf(percent);
  const details = [
    ['Lesson:', lesson.title],
    ['Total Questions:', total],
    ['Correct:', html`<span class="ok">${score}</span>`],
    ['Incorrect:', html`<span class="danger">${total - score}</span>`],
  ];
  return html`
    <div class="card stack demo-results">
      <p class="demo-sign" aria-hidden="true">${sign}</p>
      <h1>Demo Assessment Complete!</h1>
      <p>This is a demonstration of the student assessment experience.</p>
      <dl class="demo-score ${tone}">
        <div><dt>Your Score</dt><dd>${percent}%</dd></div>
        <div><dt>Correct Answers</dt><dd>${score}/${total}</dd></div>
      </dl>
      <h2>📋 Assessment Details</h2>
      <dl class="demo-details">
        ${details.map(([name, value]) => html`<div><dt>${name}</dt><dd>${value}</dd></div>`)}
      </dl>
      <p class="notice info plain">
        <strong>📝 Note:</strong> This is a demo assessment. Your results have <strong>NOT</strong> been saved to
        the database. This demonstration allows you to experience the student portal interface.
      </p>
      ${exitButton}
    </div>
  `;
}

/** Takes the place of the results page, for good: the only way on is the exit, which reloads the page. */
export function showDemoResultsPage(result: DemoScore, lesson: Pick<Lesson, 'title'>): void {
  // A missing assessment section is no obstacle, but without a results section nothing more is
  // done.
  document.getElementById('assessment-section')?.toggleAttribute('hidden', true);
  const section = document.getElementById('results-section');
  if (!section) return;
  // Shown before the heading gets the focus, since a hidden element can't take it.
  section.hidden = false;
  section.replaceChildren(block('demo-results', '', card(result, lesson)));
  focusHeading(section);
  scrollTo(0, 0);
}

export function showDemoLogoutButton(): void {
  const section = document.getElementById('results-section');
  // Outside a demo session it does nothing, so a real student's results never get this notice.
  if (!section || !isDemoSession()) return;
  const closing = html`
    <strong>🎓 Demo Assessment Complete!</strong>
    <p>Thank you for trying the demo lesson. Your results were not saved as this is a demo session.</p>
    ${exitButton}
  `;
  section.append(block('demo-logout-container', 'notice info stack', closing));
}
