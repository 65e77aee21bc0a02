/*
 * Files 5,000 students through the platform's API, signs in as the administrator on a slowed page
 * and takes how long the main thread is busy with each key typed in the student search. The median
 * of those times is the area's single figure.
 */
import { median, slowPage } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';

const STUDENTS = 5000;

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  const { url, admin } = platform;
  for (let n = 0; n < STUDENTS; n++) {
    const student = {
      username: String(136_500_000_000 + n),
      fullName: `Dela Cruz, Juan ${n}`,
      gradeLevel: 'Grade 7',
      section: 'Rizal',
      teacher_id: 1,
    };
    await fetch(`${url}/api/students`, { method: 'POST', body: JSON.stringify(student) });
  }
  const { page, busyMs } = await slowPage(browser, { viewport: { width: 1280, height: 800 } });
  await page.goto(`${url}/admin`);
  await page.getByLabel('Email').fill(admin.email);
  await page.getByLabel('Password').fill(admin.password!);
  await page.getByRole('button', { name: 'Sign In' }).click();
  await page.getByRole('link', { name: 'Users' }).click();
  // The pattern takes totals from 5,000 to 5,099, which leaves room for students that the platform
  // already holds. Another value of STUDENTS needs another pattern.
  await page.getByText(/of 5,0\d\d found/).waitFor();
  await page.getByLabel('Search students').focus();

  // Each key brings other rows.
  const times: number[] = [];
  // The field goes through 4, 42, 4, empty, 1, 17, 1, empty and 9: nine times, so the median is
  // the fifth.
  for (const key of ['4', '2', 'Backspace', 'Backspace', '1', '7', 'Backspace', 'Backspace', '9']) {
    const typing = async () => {
      await page.keyboard.press(key);
      // A timer set within a frame callback fires after that callback's frame work, so the
      // redrawing of the rows falls into the measured time.
      await page.evaluate('new Promise(done => requestAnimationFrame(() => setTimeout(done)))');
    };
    times.push(await busyMs(typing));
  }
  return [['ms for one key in the administrator’s search of 5,000 students', median(times), 100, 40]];
}
