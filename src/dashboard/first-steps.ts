import { html, nothing, render } from 'lit-html';
import { teacherClass } from '../core/class-data/teacher-class';
import { storage } from '../core/store';

function nextStep() {
  const { lessons, students, results } = storage;
  if (!teacherClass.readAt || results.length) return nothing;
  if (!lessons.length) {
    return html`
      <p>Welcome! Start with a lesson: your questions, and videos or documents if you like.</p>
      <button class="btn btn-primary" type="button" data-action="showAddLessonModal">Create your first lesson</button>
    `;
  }
  if (!students.length) {
    return html`
      <p>Your lesson is here. Now add the students who will take it, one by one or from a class list.</p>
      <button class="btn btn-primary" type="button" data-action="showDashboardSection" data-arg="students">Add your students</button>
    `;
  }
  if (lessons.every(({ status }) => status === 'draft')) {
    return html`
      <p>Your lesson is still a draft. Publish it, so that your students can enter it.</p>
      <button class="btn btn-primary" type="button" data-action="showDashboardSection" data-arg="lessons">See your lessons</button>
    `;
  }
  return html`
    <p>All is ready. Give your students the code of a lesson; they sign in with it and their username.</p>
    <button class="btn btn-primary" type="button" data-action="showDashboardSection" data-arg="lessons">See the codes</button>
  `;
}

/** Until the first student has begun, the overview says what comes next. */
export function showNextStep(): void {
  const place = document.getElementById('next-step');
  if (place) render(nextStep(), place);
}
