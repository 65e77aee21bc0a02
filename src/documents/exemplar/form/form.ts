/*
 * Runs the main form of the exemplar page: it fills in the teacher's details, keeps the subject
 * list in step with the grade, checks the input and builds the request. The subject comes from a
 * list or, for a custom one, from a text field beside it. A separate field holds a copy of the
 * list's choice, because the options are made by script and the choice would otherwise be lost.
 * Validation comes before building, since the builder puts defaults in place of some blank fields
 * and reports nothing.
 */
import { readKey, writeKey } from '../../../core/device/browser-storage';
import { nameOfTeacher } from '../../../core/device/owners';
import { TEACHER_KEYS } from '../../../core/device/teacher-keys';
import { MATATAG_SUBJECTS } from '../../../domain/documents/matatag-subjects';
import { byId, field } from '../../../ui/elements';
import { state } from '../state';
import { engineFields } from './engine';

/**
 * This is the option's value, by which `isCustomSubject` knows it. The label shown in the list is
 * a different text.
 */
const CUSTOM_SUBJECT = 'Other / Custom Subject';

const TEACHER_FIELDS = Object.entries({
  'school-name': TEACHER_KEYS.exemplarSchool,
  'teacher-name': TEACHER_KEYS.exemplarTeacher,
  'section-name': TEACHER_KEYS.exemplarSection,
});

const isCustomSubject = () => field('learning-area').value === CUSTOM_SUBJECT;
const customSubject = () => field('learning-area-other').value.trim();

/**
 * If the custom field is blank, this gives the list's own value, which is then the text of
 * `CUSTOM_SUBJECT` and not an empty string.
 */
export const getSubjectValue = (): string =>
  (isCustomSubject() && customSubject()) || field('learning-area').value;

function keepChoice(): void {
  field('learning-area-kept').value = field('learning-area').value;
}

/** After Back, browsers fill in the texts and the grade, but make no choice in a list that a script has filled. */
export function updateSubjectDropdown(): void {
  const list = byId<HTMLSelectElement>('learning-area');
  const subjects = MATATAG_SUBJECTS[field('grade-level').value];
  const options = subjects
    ? [
        ...subjects.map(name => new Option(name, name)),
        new Option('+ Other / Custom Subject...', CUSTOM_SUBJECT),
      ]
    : [new Option('Select Grade Level First', '')];
  list.replaceChildren(...options);
  list.disabled = !subjects;
  // A value without a matching option leaves the list with no selection and an empty value. That
  // happens when the new grade lacks the earlier subject, and the next line then takes the first
  // option.
  list.value = field('learning-area-kept').value;
  if (!list.value) list.selectedIndex = 0;
  field('learning-area-other').hidden = !isCustomSubject();
  keepChoice();
}

/** An area outside the grade's list goes into the custom field, or the next request would lose it. */
export function chooseSubject(subject: string): void {
  const subjects = MATATAG_SUBJECTS[field('grade-level').value];
  if (!subjects) return;
  const isListed = subjects.includes(subject);
  // The options of the current grade must already be in the list, so after a change of grade
  // `updateSubjectDropdown` has to run first. Setting a value by script fires no `change` event,
  // so the lines below do that listener's work.
  field('learning-area').value = isListed ? subject : CUSTOM_SUBJECT;
  field('learning-area-other').hidden = isListed;
  if (!isListed) field('learning-area-other').value = subject;
  keepChoice();
}

function saveTeacherInfo(): void {
  for (const [id, key] of TEACHER_FIELDS) writeKey('localStorage', key, field(id).value);
}

/** They go into the next exemplar too, so they stand in view. */
export function showClassAndDates(): void {
  if (field('section-name').value || field('teaching-dates').value)
    field('section-name').closest('details')!.open = true;
}

function autoPopulateTeacherInfo(): void {
  // The stored value replaces whatever is in the field, and one that was never stored empties it.
  for (const [id, key] of TEACHER_FIELDS) field(id).value = readKey('localStorage', key) ?? '';
  field('teacher-name').value ||= nameOfTeacher();
}

/**
 * The stored section is filled in before `showClassAndDates` looks at it. The subject list is
 * built at once too, because the grade may already have a value when the page starts.
 */
export function startForm(): void {
  autoPopulateTeacherInfo();
  // Not at `change`: browsers are told to restore none of these, and a page can go while one still has the focus.
  for (const [id] of TEACHER_FIELDS) field(id).addEventListener('input', saveTeacherInfo);
  showClassAndDates();
  field('teaching-dates').addEventListener('input', showClassAndDates);
  updateSubjectDropdown();
  field('grade-level').addEventListener('change', updateSubjectDropdown);
  field('learning-area').addEventListener('change', () => {
    keepChoice();
    field('learning-area-other').hidden = !isCustomSubject();
    if (isCustomSubject()) field('learning-area-other').focus();
  });
}

/** Says what is missing and puts the cursor there. */
export function askFor(id: string, message: string): false {
  alert(message);
  field(id).focus();
  return false;
}

/**
 * Stops at the first thing that is missing, so the teacher sees one message at a time.
 */
export function validateForm(): boolean {
  if (!field('grade-level').value) {
    return askFor('grade-level', 'Please select a Grade Level (Kindergarten to Grade 12).');
  }
  // A custom subject is checked by its own field, because `getSubjectValue` would answer with the
  // option's value and a blank one would pass.
  if (!(isCustomSubject() ? customSubject() : getSubjectValue())) {
    const id = isCustomSubject() ? 'learning-area-other' : 'learning-area';
    return askFor(id, 'Please select or enter a Learning Area / Subject.');
  }
  // Either of the two is enough.
  if (!field('topic').value.trim() && !field('melc').value.trim()) {
    return askFor('topic', 'Please provide a Content / Topic or a Learning Competency.');
  }
  return true;
}

export type ExemplarRequest = ReturnType<typeof buildExemplarPayload>;
export function buildExemplarPayload() {
  // The same value goes out under two names, `term` and `quarter`.
  const term = field('term').value || 'Quarter 1';
  // Only documents that are ready go in, and `unreadNotice` names the others. Images lose their
  // `sizeMb`, which serves the list and the size check. The lists are read at the moment of the
  // call, so an image that is still being prepared is not in them.
  return {
    gradeLevel: field('grade-level').value || 'Grade 10',
    subject: getSubjectValue() || 'Music and Arts',
    term,
    quarter: term,
    week: field('week').value || 'Week 5',
    topic: field('topic').value,
    competency: field('melc').value,
    unpackCompetency: field('unpack-competency').checked,
    school: field('school-name').value,
    teacher: field('teacher-name').value,
    section: field('section-name').value,
    teachingDates: field('teaching-dates').value,
    timeAllotment: field('time-allotment').value || '60 minutes',
    contentStandards: field('content-standard').value.trim(),
    performanceStandards: field('performance-standard').value.trim(),
    additionalNotes: field('additional-notes').value.trim(),
    attachedFiles: state.attachedReferenceFiles
      .filter(({ status }) => status === 'ready')
      .map(({ name, sizeMb, ext, content }) => ({ name, size: `${sizeMb} MB`, type: ext, content })),
    images: state.attachedImages.map(({ sizeMb: _size, ...image }) => image),
    ...engineFields(),
  };
}

/** Names the documents that a request made now has to do without; empty for none. */
export function unreadNotice(): string {
  // Covers documents that failed as well as those still being read. With a.pdf failed and b.docx
  // in progress, the notice ends in "a.pdf", "b.docx".
  const unreadFiles = state.attachedReferenceFiles.filter(({ status }) => status !== 'ready');
  return unreadFiles.length
    ? `Made without the text of ${unreadFiles.map(({ name }) => `"${name}"`).join(', ')}.`
    : '';
}
