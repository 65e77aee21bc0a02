/*
 * Appends the demo offer to the sign-in form. The button merely names loginAsDemo in its
 * data-action, so the demo itself is not imported here.
 */
import cap from 'icon:graduation-cap';
import { html } from 'lit-html';
import { block } from '../../ui/block';

export function addDemoAccessButton(): void {
  const form = document.querySelector('.login-form');
  // Without a login form, or with the button already there, nothing is added: repeated calls leave
  // one offer.
  if (!form || document.getElementById('demo-access-btn')) return;
  const offer = html`<p>🎓 Want to see how the student portal works?</p>
    <button id="demo-access-btn" class="btn btn-wide" type="button" data-action="loginAsDemo">
      ${cap} Try Demo Lesson (DEMO101)
    </button>
    <p class="hint">📝 No account needed • 🔒 No data saved • 🎯 Full access to demo lesson</p>`;
  form.append(block('demo-access-container', 'stack', offer));
}
