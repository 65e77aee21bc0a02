/** Everything from a teacher's sign-in on. */
import '../core/class-data';
import '../accounts/accounts.css';
import '../accounts';
import '../dashboard';
import '../lessons';
