import trash from 'icon:trash';
import users from 'icon:users';
import { html } from 'lit-html';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { byCharacters } from '../../domain/basics/order';
import { classLabel, type Student } from '../../domain/people/student';
import { GroupedTable } from '../../ui/tables/grouped-table';

const table = new GroupedTable<Student>({
  bodyId: 'students-table-body',
  searchId: 'student-search-input',
  prefix: 'student-group-',
  columns: [
    { heading: 'Username', place: 'lrn', width: 9, text: ({ lrn }) => lrn },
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
      cell: ({ lrn, name }) => html`
        <button class="btn btn-quiet btn-icon" type="button" title="Delete student" aria-label="Delete student ${name}"
          @click=${() => page.deleteStudent(lrn)}>${trash}</button>
      `,
    },
  ],
  card: ['name actions', 'lrn actions', 'email actions'],
  empty: 'No students added yet',
  keyOf: student => student.lrn,
  headerText: ({ title, items }) => `${title} ${items.length} Delete Section`,
  extras({ title, items }) {
    function deleteSection(event: Event): void {
      event.stopPropagation();
      void page.deleteStudentSection(title);
    }
    return html`
      <span class="badge" title="Students">${users} ${items.length}</span>
      <button class="btn btn-quiet delete" type="button" aria-label="Delete Section ${title}" @click=${deleteSection}>
        Delete Section
      </button>
    `;
  },
  row: ({ lrn }, groupId, cells) => html`
    <tr class=${groupId} data-username=${lrn}>
      ${cells}
    </tr>
  `,
});

/** Draws the class list by grade and section. */
export function loadStudentsTable(): void {
  const classes = new Map<string, Student[]>();
  for (const student of storage.students) {
    const label = classLabel(student);
    const members = classes.get(label);
    if (members) members.push(student);
    else classes.set(label, [student]);
  }
  const labels = [...classes.keys()].sort(byCharacters);
  table.draw(labels.map(label => ({ key: label, title: label, items: classes.get(label)! })));
}

export const filterStudents = (term: string): void => table.filter(term);
export const toggleStudentGroup = (groupId: string): void => table.toggle(groupId);
