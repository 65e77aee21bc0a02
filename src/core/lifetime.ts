/** Why the waits of an ended session fail. It is no fault, so nobody is told. */
class Ended extends Error {
  override name = 'AbortError';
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
    this.controller.abort(new Ended('Its session has ended'));
    this.controller = new AbortController();
  }

  /** What `work` brings; fails if this has ended meanwhile, whatever became of the work. */
  async during<T>(work: Promise<T>): Promise<T> {
    const { signal } = this;
    try {
      return await work;
    } finally {
      signal.throwIfAborted();
    }
  }
}

addEventListener('unhandledrejection', event => {
  if (event.reason instanceof Ended) event.preventDefault();
});
