/** Timers that end together. */
export class Timers {
  #running = new Set<ReturnType<typeof setTimeout>>();

  every(ms: number, tick: () => void): void {
    this.#running.add(setInterval(tick, ms));
  }

  after(ms: number, run: () => void): void {
    const timer = setTimeout(() => {
      this.#running.delete(timer);
      run();
    }, ms);
    this.#running.add(timer);
  }

  stop(): void {
    // Time-outs and intervals share their ids, so either call clears both.
    for (const timer of this.#running) clearInterval(timer);
    this.#running.clear();
  }
}
