import type { Browser, BrowserContext, Page } from 'playwright-core';
import { translatePage } from '../../src/testing/translator';
import type { Dashboard } from './dashboard';
import { Line, type Random, TROUBLES } from './line';

/** What the runs ask of the application itself. */
export interface StudentPage {
  __ovrRestoreDone: boolean;
  currentSession: {
    assessmentStarted: boolean;
    showingResults: boolean;
    lesson: { questionPages: { questions: { question: string }[] }[] };
    currentAnswers: Record<string, string>;
    lockedAnswers: Record<string, boolean>;
    completedResult?: { violationReport?: unknown };
  };
  antiCheat: { triggerAutoSubmit(): void; getViolationReport(): unknown };
  submitQuiz(): void;
}

/** What the devices of one run share. */
export interface Setting {
  browser: Browser;
  url: string;
  random: Random;
  number: number;
  /** how far the run has let the time go on by itself */
  skippedMs: number;
  /** what has happened so far */
  story: string[];
  dashboard?: Dashboard;
}

const MOST_WRONG_MS = 30 * 3_600_000;

/** Translates whatever the page shows, as some browsers do without being asked. */
const TRANSLATOR = `
  const translate = ${translatePage};
  new MutationObserver(() => document.body && translate(document.body))
    .observe(document, { childList: true, subtree: true, characterData: true });
`;

/** A student's phone on a bad connection. */
export class Phone {
  page!: Page;
  readonly line: Line;
  private isClockWrong = false;
  /** What the key-value storage held at earlier moments: a killed browser may come back with any of them. */
  private earlierStores: Record<string, string>[] = [{}];

  private constructor(
    readonly context: BrowserContext,
    readonly name: string,
    private setting: Setting,
  ) {
    const { random, number } = setting;
    // So that few runs meet every trouble where it hurts most.
    const atHandIn = TROUBLES[number % TROUBLES.length];
    const time = () => Date.now() + setting.skippedMs;
    this.line = new Line(context, random, event => this.note(event), time, atHandIn);
  }

  static async take(name: string, setting: Setting): Promise<Phone> {
    const viewport = { width: 360, height: 740 };
    const context = await setting.browser.newContext({
      viewport,
      timezoneId: 'Asia/Manila',
      serviceWorkers: 'block',
    });
    context.setDefaultTimeout(20_000);
    context.on('page', page => page.on('dialog', dialog => dialog.accept()));
    const { random } = setting;
    const wrongBy = random() < 0.5 ? Math.round((random() * 2 - 1) * MOST_WRONG_MS) : 0;
    await context.clock.install({ time: Date.now() + setting.skippedMs + wrongBy });
    const isTranslated = random() < 0.25;
    if (isTranslated) await context.addInitScript(TRANSLATOR);
    const phone = new Phone(context, name, setting);
    phone.isClockWrong = wrongBy !== 0;
    if (wrongBy) phone.note(`clock wrong by ${Math.round(wrongBy / 3_600_000)} h`);
    if (isTranslated) phone.note('page translated');
    await phone.line.open();
    await phone.openTab();
    return phone;
  }

  /** Now and then a phone with a line learns the time while its browser is closed. */
  private async correctClock(): Promise<void> {
    const { random, skippedMs } = this.setting;
    if (!this.isClockWrong || !this.line.up || random() < 0.5) return;
    this.isClockWrong = false;
    this.note('clock corrected');
    await this.context.clock.setSystemTime(Date.now() + skippedMs);
  }

  async openTab(): Promise<void> {
    this.page = await this.context.newPage();
    await this.page.goto(`${this.setting.url}/student-portal`);
  }

  note(event: string): void {
    this.setting.story.push(`${this.name}: ${event}`);
  }

  /** The session as the page holds it, once the page has started. */
  async session(): Promise<Omit<StudentPage['currentSession'], 'lesson'>> {
    await this.page.waitForFunction(() => (window as unknown as StudentPage).__ovrRestoreDone);
    return this.page.evaluate(() => {
      const { currentSession } = window as unknown as StudentPage;
      const { assessmentStarted, showingResults, currentAnswers, lockedAnswers } = currentSession;
      return { assessmentStarted, showingResults, currentAnswers, lockedAnswers };
    });
  }

  /** What the page holds for each of its questions. */
  async given(): Promise<Map<string, string | undefined>> {
    await this.session();
    return new Map(
      await this.page.evaluate(() => {
        const { lesson, currentAnswers } = (window as unknown as StudentPage).currentSession;
        const questions = lesson.questionPages.flatMap(page => page.questions);
        return questions.map(
          ({ question }, index) => [question, currentAnswers[`question-${index}`]] as const,
        );
      }),
    );
  }

  async answersSet(): Promise<number> {
    const { lockedAnswers } = await this.session();
    return Object.keys(lockedAnswers).filter(key => key.startsWith('question-')).length;
  }

  async noteStore(): Promise<void> {
    this.earlierStores.push(await this.page.evaluate(() => ({ ...localStorage })));
  }

  /** As a killed browser comes back: without tabs, the indexed store as it was, the key-value storage older. */
  async kill(): Promise<void> {
    const { random, url } = this.setting;
    await Promise.all(this.context.pages().map(page => page.close()));
    await this.correctClock();
    const age = Math.floor(random() * this.earlierStores.length);
    this.earlierStores.length -= age;
    this.note(`killed, ${age} saves back`);
    const bare = await this.context.newPage();
    await bare.goto(`${url}/favicon.svg`);
    await bare.evaluate(store => {
      localStorage.clear();
      Object.assign(localStorage, store);
    }, this.earlierStores.at(-1));
    await this.openTab();
    await bare.close();
  }

  /** By `chance`, reloads the page, opens it anew, or kills the browser. Answers whether it was killed. */
  async disturb(chance: number): Promise<boolean> {
    const draw = this.setting.random() / chance;
    if (draw < 0.4) await this.kill();
    else if (draw < 0.7) {
      this.note('restart');
      await this.page.close();
      await this.correctClock();
      await this.openTab();
    } else if (draw < 1) {
      this.note('reload');
      await this.page.reload();
    }
    return draw < 0.4;
  }

  /** Lets the time run on, here and on the platform. */
  async skip(ms: number): Promise<void> {
    this.setting.skippedMs += ms;
    await this.context.clock.fastForward(ms);
  }

  /** Lets the time run on, by half a minute every few seconds, until it is as it should be. */
  async until(isSo: () => Promise<boolean>): Promise<boolean> {
    for (let looks = 1; looks <= 40; looks++) {
      if (await isSo()) return true;
      await new Promise(done => setTimeout(done, 500));
      if (looks % 8 === 0) await this.skip(30_000);
    }
    return false;
  }

  /** What the student saw last, and what the monitor held against the attempt. */
  async lastSight(): Promise<string> {
    const screen = await this.page.innerText('body').catch(() => '');
    const report = await this.page
      .evaluate(() => {
        const { currentSession, antiCheat } = window as unknown as StudentPage;
        return JSON.stringify(
          currentSession.completedResult?.violationReport ?? antiCheat.getViolationReport(),
        );
      })
      .catch(() => '');
    return `${this.name}'s screen: ${screen.replace(/\s+/g, ' ').slice(0, 300)}\n  Monitor: ${report}`;
  }
}
