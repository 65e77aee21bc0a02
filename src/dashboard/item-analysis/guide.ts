import { html } from 'lit-html';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { dialogHeader } from '../../ui/dialogs/dialog-header';
import { drawDialog } from '../../ui/dialogs/draw-dialog';
import { levelBadge } from './view';

const close = () => hideDialog(document.getElementById('item-analysis-guide'));

const guide = html`
  ${dialogHeader('item-analysis-guide', '📖 How to Interpret Item Analysis', close)}
  <div class="modal-body stack">
    <section>
      <h3>Difficulty Index (p)</h3>
      <p>Proportion of students who answered correctly.</p>
      <ul class="levels">
        <li>${levelBadge('Very Easy', 'Very Easy:')} p > 0.80</li>
        <li>${levelBadge('Average', 'Average:')} 0.26 - 0.80</li>
        <li>${levelBadge('Difficult', 'Difficult:')} p &lt; 0.26</li>
      </ul>
    </section>
    <section>
      <h3>Discrimination Index (D)</h3>
      <p>How well the item distinguishes strong from weak students (top 27% vs bottom 27%).</p>
      <ul class="levels">
        <li>${levelBadge('Excellent', 'Excellent:')} D ≥ 0.40</li>
        <li>${levelBadge('Good', 'Good:')} 0.30 - 0.39</li>
        <li>${levelBadge('Fair', 'Fair:')} 0.20 - 0.29</li>
        <li>${levelBadge('Poor', 'Poor:')} D &lt; 0.20</li>
      </ul>
    </section>
    <section>
      <h3>Correct Response Column</h3>
      <p>Shows how many students got the correct answer out of total responses</p>
      <p class="soft">15/20 means that 15 out of 20 students answered correctly.</p>
    </section>
    <section>
      <h3>Remedial Teaching</h3>
      <p>
        Items marked 🔧 Remedial have success rates below 60% or poor discrimination. These topics need
        re-teaching and additional practice.
      </p>
    </section>
  </div>
`;

export const showItemAnalysisGuide = (): void => showDialog(drawDialog('item-analysis-guide', guide));
