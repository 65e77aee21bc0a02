/*
 * Shows the class list as a table with one group for each class. `loadStudentsTable` groups
 * `storage.students` by `classLabel`, and that label is key and title of the group as well as the
 * argument for deleting the class. The list is taken from memory at each draw, so a change shows
 * once `loadStudentsTable` has run again. Buttons go through `page`, while searching and folding
 * are left to the `GroupedTable`.
 */
import trash from 'icon:trash';
import users from 'icon:users';
import { html } from 'lit-html';
import { shownUsername } from '../../core/class-data/shown-username';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { groupBy } from '../../domain/basics/group-by';
import { byCharacters } from '../../domain/basics/order';
import { classLabel, type Student } from '../../domain/people/student';
import { GroupedTable } from '../../ui/tables/grouped-table';

const table = new GroupedTable<Student>({
  bodyId: 'students-table-body',
  searchId: 'student-search-input',
  prefix: 'student-group-',
  columns: [
    { heading: 'Username', place: 'lrn', width: 9, text: ({ lrn }) => shownUsername(lrn) },
    { heading: 'Name', place: 'name', width: 9, grow: 1.6, text: ({ name }) => name },
    { heading: 'Grade Level', width: 7, inTitle: true, text: ({ gradeLevel }) => gradeLevel },
    {
      heading: 'Section',
      width: 6,
      grow: 1,
      inTitle: true,
      text: ({ section }) => section,
    },
    {
      heading: 'Email',
      place: 'email',
      width: 12,
      grow: 1.4,
      text: ({ email }) => email,
    },
    {
      heading: 'Actions',
      place: 'actions',
      width: 5,
      buttons: true,
      // Hands over the stored username, not the shown one, because `deleteStudent` looks for it in
      // `lrn`.
      cell: ({ lrn, name }) => html`
        <button class="btn btn-quiet btn-icon delete" type="button" title="Delete student" aria-label="Delete student ${name}"
          @click=${() => page.deleteStudent(lrn)}>${trash}</button>
      `,
    },
  ],
  card: ['name actions', 'lrn actions', 'email actions'],
  empty: 'No students added yet',
  keyOf: student => student.lrn,
  // Says as plain text what `extras` draws: for 32 students, the title followed by "32 Delete
  // Section". A change to one belongs in the other too.
  headerText: ({ title, items }) => `${title} ${items.length} Delete Section`,
  extras({ title, items }) {
    function deleteSection(event: Event): void {
      // Keeps the click from reaching the elements around the button, which may react to clicks of
      // their own.
      event.stopPropagation();
      // The title must stay the plain class label, as `deleteStudentSection` selects its students
      // by comparing with it.
      void page.deleteStudentSection(title);
    }
    return html`
      <span class="badge" title="Students">${users} ${items.length}</span>
      <button class="btn btn-quiet delete" type="button" aria-label="Delete Section ${title}" @click=${deleteSection}>
        Delete Section
      </button>
    `;
  },
  // The group's id is the class of each of its rows, which ties them to their group.
  row: ({ lrn }, groupId, cells) => html`
    <tr class=${groupId} data-username=${lrn}>
      ${cells}
    </tr>
  `,
});

/** Draws the class list by grade and section. */
export function loadStudentsTable(): void {
  // Spread into a new array of pairs, so that the sorting below leaves `storage.students` in its
  // order.
  const classes = [...groupBy(storage.students, student => classLabel(student))];
  table.draw(
    classes
      .sort(([one], [other]) => byCharacters(one, other))
      .map(([title, items]) => ({ key: title, title, items })),
  );
}

export const filterStudents = (term: string): void => table.filter(term);
export const toggleStudentGroup = (groupId: string): void => table.toggle(groupId);
