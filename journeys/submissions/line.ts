import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserContext, Request, Route } from 'playwright-core';

export type Random = () => number;

export const TROUBLES = [
  /** takes its time; whoever hangs up meanwhile doesn't stop it */
  'slow',
  'cut',
  /** done, but the reply never arrives */
  'lost',
  /** the page hears of a failure, and the platform does it a moment later */
  'late',
  /** the page hears that all went well, and nothing was done */
  'forgotten',
  'unavailable',
  'error page',
  'sign-in of the school network',
] as const;

type Trouble = (typeof TROUBLES)[number];

/** The line between one device and the platform's results. Everything else gets through as long as it is up. */
export class Line {
  /** how many of the requests go wrong, from 0 to 1 */
  trouble = 0;
  /** so many of the next reads fail, while writes get through */
  failingReads = 0;
  up = true;
  private underWay = new Set<Promise<unknown>>();

  constructor(
    private context: BrowserContext,
    private random: Random,
    private note: (text: string) => void,
    /** the platform's clock, in milliseconds */
    private time: () => number,
    /** what happens to the first result that is handed in */
    private atHandIn?: Trouble,
  ) {}

  async open(): Promise<void> {
    const isTold = ({ pathname }: URL) => pathname === '/' || /^\/api\/(?!results)/.test(pathname);
    await this.context.route(isTold, route => this.tellTime(route).catch(() => {}));
    await this.context.route('**/api/results*', route => this.pass(route).catch(() => {}));
  }

  private get date(): Record<string, string> {
    return { Date: new Date(this.time()).toUTCString() };
  }

  private async tellTime(route: Route): Promise<void> {
    if (!this.up) return route.abort('internetdisconnected');
    const isLesson = route.request().url().includes('/api/lessons');
    if (isLesson && this.random() < this.trouble) {
      this.note('no lesson');
      return this.random() < 0.5 ? route.abort() : route.fulfill({ status: 401, json: { error: 'Sign in' } });
    }
    const response = await route.fetch();
    return route.fulfill({ response, headers: { ...response.headers(), ...this.date } });
  }

  async cut({ isNoticed }: { isNoticed: boolean }): Promise<void> {
    this.up = false;
    await this.context.setOffline(isNoticed);
  }

  async restore(): Promise<void> {
    this.up = true;
    this.trouble = 0;
    // The browser tells its pages only of a change.
    await this.context.setOffline(true);
    await this.context.setOffline(false);
  }

  /** Resolves when no request is under way any more. */
  async settled(): Promise<void> {
    while (this.underWay.size) await Promise.allSettled(this.underWay);
  }

  private send(request: Request, afterMs = 0): Promise<Response> {
    const sent = wait(afterMs).then(() =>
      fetch(request.url(), {
        method: request.method(),
        headers: { 'Content-Type': 'application/json' },
        body: request.postData() ?? undefined,
      }),
    );
    this.underWay.add(sent);
    const done = () => this.underWay.delete(sent);
    sent.then(done, done);
    return sent;
  }

  private troubleOf(request: Request): Trouble | undefined {
    if (this.atHandIn && request.postData()?.includes('"status":"completed"')) {
      const trouble = this.atHandIn;
      this.atHandIn = undefined;
      return trouble;
    }
    if (this.failingReads && request.method() === 'GET') {
      this.failingReads -= 1;
      return 'unavailable';
    }
    if (this.random() >= this.trouble) return undefined;
    return TROUBLES[Math.floor(this.random() * TROUBLES.length)];
  }

  private async pass(route: Route): Promise<void> {
    if (!this.up) return route.abort('internetdisconnected');
    const request = route.request();
    const isWrite = request.method() !== 'GET';
    const answer = async (reply: Response) =>
      route.fulfill({
        status: reply.status,
        contentType: 'application/json',
        body: await reply.text(),
        headers: this.date,
      });
    const trouble = this.troubleOf(request);
    if (!trouble) return answer(await this.send(request));

    const delay = Math.round(this.random() * 3000);
    this.note(`${request.method()} ${trouble}`);
    switch (trouble) {
      case 'slow':
        return answer(await this.send(request, delay));
      case 'cut':
        return route.abort();
      case 'lost':
        await this.send(request);
        return route.abort();
      case 'late':
        if (isWrite) this.send(request, delay).catch(() => {});
        return route.abort();
      case 'forgotten':
        return isWrite ? route.fulfill({ json: { success: true, id: 1 } }) : answer(await this.send(request));
      case 'unavailable':
        return route.fulfill({ status: 503, json: { error: 'Service unavailable' } });
      case 'error page':
        return route.fulfill({ status: 502, contentType: 'text/html', body: '<!DOCTYPE html><h1>Oh</h1>' });
      default:
        return route.fulfill({ status: 401, json: { error: 'Please sign in to the network' } });
    }
  }
}
