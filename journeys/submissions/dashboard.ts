import type { BrowserContext, Page } from 'playwright-core';
import type { Row } from './classroom';
import { Line } from './line';
import type { Setting } from './phone';

interface TeacherPage {
  storage: { results: { studentLrn: string; status: string; submissionMode?: string }[] };
}

/** The teacher's computer, open beside an attempt. It ends attempts and sets scores right by itself. */
export class Dashboard {
  private constructor(
    readonly context: BrowserContext,
    private page: Page,
    private line: Line,
  ) {}

  static async open(setting: Setting, teacher: Row): Promise<Dashboard> {
    const context = await setting.browser.newContext({ serviceWorkers: 'block' });
    const time = () => Date.now() + setting.skippedMs;
    // Nothing goes wrong here, and a draw would change the student's story.
    const line = new Line(
      context,
      () => 1,
      () => {},
      time,
    );
    await line.open();
    await context.addInitScript(
      known => localStorage.setItem('ovrana_teacher_session', known),
      JSON.stringify({ id: teacher.id, email: teacher.email, name: teacher.full_name }),
    );
    const page = await context.newPage();
    await page.goto(`${setting.url}/teacher-dashboard`);
    await page.waitForSelector('#teacher-dashboard-page.active');
    return new Dashboard(context, page, line);
  }

  /** Until it shows the student's own result, and has no more to say to it. */
  async hasResultOf(lrn: string): Promise<void> {
    await this.page.waitForFunction(
      username =>
        (window as unknown as TeacherPage).storage.results.some(
          ({ studentLrn, status, submissionMode }) =>
            studentLrn === username && status === 'completed' && submissionMode !== 'timer',
        ),
      lrn,
    );
    await this.line.settled();
  }
}
