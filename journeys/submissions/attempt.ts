import { setTimeout as wait } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import { enterLesson, startAssessment } from '../student';
import { MINUTES, type Row } from './classroom';
import { Phone, type Setting } from './phone';
import { answer, draft, questionCount, type Sheet } from './questions';

/** An answer given this long before a kill must be on the disk. */
export const SAFE_AFTER_MS = 1000;

/** One student on the way through the questions, from tab to tab and from device to device. */
export class Attempt {
  readonly sheet: Sheet = new Map();

  constructor(
    private setting: Setting,
    /** every phone that was used, for the report and to be put away */
    private phones: Phone[],
    readonly lesson: {
      code: string;
      lrn: string;
      rows(): Promise<Row[]>;
      removeRow(): Promise<void>;
      /** The teacher changes the questions while the attempt runs. Once is enough. */
      mend?(): Promise<unknown>;
    },
  ) {}

  async mendLesson(): Promise<void> {
    const { mend } = this.lesson;
    delete this.lesson.mend;
    if (mend) this.setting.story.push('the teacher mends the lesson');
    await mend?.();
  }

  /** From `least` up to all questions. */
  someCount(least = 0): number {
    return least + Math.floor(this.setting.random() * (questionCount + 1 - least));
  }

  /** Answers until so many are set. Whatever happens to the page in between, none of them may be gone. */
  async answerUpTo(phone: Phone, count: number, chance = 0.2): Promise<void> {
    for (let set = await phone.answersSet(); set < count; set = await phone.answersSet()) {
      await answer(phone.page, this.sheet, `${this.lesson.lrn} ${phone.name}`).catch(async error => {
        // The row may bring back, under the student's finger, the answer that a kill had just cost.
        if ((await phone.answersSet()) <= set) throw error;
      });
      await phone.noteStore();
      const pause = this.setting.random() < 0.15 ? SAFE_AFTER_MS : 0;
      await wait(pause);
      const isKilled = await phone.disturb(chance);
      await phone.page.waitForSelector('#quiz-questions input');
      await this.expectSet(phone, isKilled && !pause ? set : set + 1);
    }
  }

  private async expectSet(phone: Phone, count: number): Promise<void> {
    const set = await phone.answersSet();
    if (set < count) throw new Error(`${phone.name} had ${count} answers set, and now has ${set}`);
  }

  /** The attempt begins in a second tab; that one is closed, and Start is pressed in the first. */
  async startInTwoTabs(phone: Phone, count: number): Promise<void> {
    const older = phone.page;
    await older.getByRole('button', { name: 'Take Assessment' }).waitFor();
    await phone.openTab();
    await startAssessment(phone.page);
    await this.answerUpTo(phone, count, 0);
    await phone.page.close();
    await this.mendLesson();
    phone.note(`Start in the older tab after ${count}`);
    phone.page = older;
    // A browser without a window never tells a tab that it is in front again.
    await older.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await startAssessment(older);
    await this.expectSet(phone, count);
  }

  /** The phone loses its line, perhaps with answers unsent, and the student signs in on another one. */
  async moveOn(phone: Phone): Promise<Phone> {
    await phone.line.cut({ isNoticed: false });
    await phone.line.settled();
    await this.answerUpTo(phone, Math.min(questionCount, (await phone.answersSet()) + 1), 0);
    await this.mendLesson();
    const next = await Phone.take('B', this.setting);
    this.phones.push(next);
    next.note(`signs in, A has ${await phone.answersSet()}`);
    const isBegun = (await this.lesson.rows()).length > 0;
    await enterLesson(next.page, this.lesson.code, this.lesson.lrn);
    if (isBegun) await next.page.waitForSelector('#quiz-questions input');
    else await startAssessment(next.page);
    next.line.trouble = this.setting.random() * 0.5;
    return next;
  }

  /**
   * An open answer is changed while the phone has no line, and the attempt then only looked at on another one. That
   * one finds the old answer, still open; the phone must find its own.
   */
  async lookAtAnother(phone: Phone, isKilled: boolean): Promise<void> {
    await draft(phone.page, this.sheet, false);
    await this.waitUntilSent(phone);
    await wait(SAFE_AFTER_MS);
    await phone.line.cut({ isNoticed: false });
    if (isKilled) await phone.kill();
    await phone.page.waitForSelector('#quiz-questions input');
    await draft(phone.page, this.sheet, true);
    await wait(SAFE_AFTER_MS);
    const [{ currentAnswers }, set] = [await phone.session(), await phone.answersSet()];
    await phone.page.close();

    const other = await Phone.take('B', this.setting);
    this.phones.push(other);
    await enterLesson(other.page, this.lesson.code, this.lesson.lrn);
    await other.page.waitForSelector('#quiz-questions input');
    if ((await other.answersSet()) !== set) throw new Error('B has set an answer that was open');
    await this.leave(other);
    await this.comeBack(phone);
    await this.waitUntilSent(phone);
    const now = (await phone.session()).currentAnswers;
    if (!isDeepStrictEqual(now, currentAnswers)) {
      throw new Error(`A had ${JSON.stringify(currentAnswers)}, and now has ${JSON.stringify(now)}`);
    }
  }

  /** Until the platform has all that the phone holds. */
  private async waitUntilSent(phone: Phone): Promise<void> {
    await phone.line.restore();
    await phone.line.settled();
    const device = await phone.page.evaluate(() => localStorage.ovrana_device_id);
    const isSent = async () => {
      const { currentAnswers } = await phone.session();
      const [row] = await this.lesson.rows();
      return (
        row?.active_device_id === device && isDeepStrictEqual(JSON.parse(String(row.answers)), currentAnswers)
      );
    };
    if (!(await phone.until(isSent))) throw new Error(`${phone.name} never sent its answers`);
  }

  /** The teacher takes the attempt back while the page is closed. What was answered so far is void. */
  async reset(phone: Phone, isLate: boolean): Promise<void> {
    await this.leave(phone);
    phone.note('reset by the teacher');
    await this.lesson.removeRow();
    this.sheet.clear();
    if (isLate) await phone.skip(MINUTES * 60_000);
    await this.comeBack(phone);
    const again = phone.page.getByRole('button', { name: 'Take Assessment' });
    if (!(await phone.until(() => again.isVisible()))) throw new Error('The attempt goes on after its reset');
    await startAssessment(phone.page);
  }

  /** The student puts the phone away. */
  async leave(phone: Phone): Promise<void> {
    await this.waitUntilSent(phone);
    phone.note(`closed with ${await phone.answersSet()}`);
    await phone.page.close();
    await phone.line.settled();
  }

  /** The page is opened again on a line whose first reads fail. */
  async comeBack(phone: Phone): Promise<void> {
    phone.note('comes back');
    await phone.page.close();
    await phone.line.restore();
    phone.line.failingReads = 1 + Math.floor(this.setting.random() * 2);
    await phone.openTab();
  }
}
