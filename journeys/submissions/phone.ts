import type { Browser, BrowserContext, Page } from 'playwright-core';
import { Line, type Random, TROUBLES } from './line';

/** What the runs ask of the application itself. */
export interface StudentPage {
  currentSession: { completedResult?: { violationReport?: unknown } };
  antiCheat: { triggerAutoSubmit(): void; getViolationReport(): unknown };
  submitQuiz(): void;
}

/** A student's phone on a bad line. It keeps a story of what happened to it. */
export class Phone {
  page!: Page;
  readonly line: Line;
  readonly story: string[] = [];

  private constructor(
    readonly context: BrowserContext,
    private url: string,
    private random: Random,
    number: number,
  ) {
    // So that few runs meet every trouble where it hurts most.
    const atHandIn = TROUBLES[number % TROUBLES.length];
    this.line = new Line(context, random, event => this.story.push(event), atHandIn);
  }

  static async take(browser: Browser, url: string, random: Random, number: number): Promise<Phone> {
    const viewport = { width: 360, height: 740 };
    const context = await browser.newContext({
      viewport,
      timezoneId: 'Asia/Manila',
      serviceWorkers: 'block',
    });
    context.setDefaultTimeout(20_000);
    context.on('page', page => page.on('dialog', dialog => dialog.accept()));
    await context.clock.install();
    const phone = new Phone(context, url, random, number);
    await phone.line.open();
    await phone.openTab();
    return phone;
  }

  async openTab(): Promise<void> {
    this.page = await this.context.newPage();
    await this.page.goto(`${this.url}/student-portal`);
  }

  /** Now and then a student reloads, or the browser is killed: its tabs forget, its store doesn't. */
  async disturb(often: number): Promise<void> {
    const draw = this.random();
    if (draw < often / 2) {
      this.story.push('restart');
      await this.page.close();
      await this.openTab();
    } else if (draw < often) {
      this.story.push('reload');
      await this.page.reload();
    }
  }

  /** Lets the time run on, by half a minute every few seconds, until it is as it should be. */
  async until(isSo: () => Promise<boolean>): Promise<boolean> {
    for (let looks = 1; looks <= 40; looks++) {
      if (await isSo()) return true;
      await new Promise(done => setTimeout(done, 500));
      if (looks % 8 === 0) await this.context.clock.fastForward(30_000);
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
    return `Screen: ${screen.replace(/\s+/g, ' ').slice(0, 300)}\n  Monitor: ${report}`;
  }
}
