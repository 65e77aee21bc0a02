import { onTemporaryTeacher } from '../../core/api/client';
import { page, publishLater } from '../../core/page';
import { loadStudentBundle, loadTeacherBundle } from './bundles';
import studentOperations from './student-actions.json';
import teacherOperations from './teacher-actions.json';

type Names = Parameters<typeof publishLater>[1];

// Every page knows every operation by its name; a bundle is fetched when the first of its own is called.
publishLater(loadStudentBundle, studentOperations as Names);
publishLater(loadTeacherBundle, teacherOperations as Names);

// A restored teacher can make requests before the accounts folder is here.
onTemporaryTeacher(() => page.resolveTeacherId());
