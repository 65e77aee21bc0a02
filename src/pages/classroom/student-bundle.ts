/** Everything from a student's sign-in to the result: during an attempt nothing more is fetched. */
import '../../student';
import '../../student/lesson';
import '../../assessment';
import '../../results';
import { AppSettings } from '../../admin/locks';

void AppSettings.init();
