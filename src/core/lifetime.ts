/** Why the waits of an ended session fail. It is no fault, so nobody is told. */
class Ended extends Error {
  override name = 'AbortError';
  override message = 'Its session has ended';
}

/**
 * How long a student's session or a teacher's sign-in lasts. What is done for them waits by `during`, so that nothing
 * behind an ended one runs on in the next one's page.
 */
export class Lifetime {
  private controller = new AbortController();

  /** For listeners and requests that are to end with it. */
  get signal(): AbortSignal {
    return this.controller.signal;
  }

  end(): void {
    const { controller } = this;
    // Who listens may begin anew at once.
    this.controller = new AbortController();
    controller.abort(new Ended());
  }

  /** What `work` brings; fails if this has ended meanwhile, whatever became of the work. */
  during<T>(work: Promise<T>): Promise<T> {
    const { signal } = this;
    return work.finally(() => {
      // Phones of 2021 have no `throwIfAborted`.
      if (signal.aborted) throw new Ended();
    });
  }

  /** The items one after another, until this ends. */
  *each<T>(items: Iterable<T>): Generator<T> {
    const { signal } = this;
    for (const item of items) {
      if (signal.aborted) return;
      yield item;
    }
  }
}

addEventListener('unhandledrejection', event => {
  if (event.reason instanceof Ended) event.preventDefault();
});
