/*
 * Tries the outbox once at the start, then every 30 seconds until stopped; a tick during a running
 * send joins it, since sendUnsent returns the same promise.
 */
import { sendUnsent } from './outbox';

const EVERY_MS = 30_000;

/** Sends again, every half minute, what has not reached the platform. */
export const cloudSyncManager = {
  syncInterval: undefined as ReturnType<typeof setInterval> | undefined,
  isRunning: false,

  start(): void {
    // A second interval would overwrite the first one's id, and `stop` could not clear it.
    if (this.isRunning) return;
    console.log('☁️ Starting background cloud sync manager...');
    this.isRunning = true;
    void this.checkAndSyncFailedSaves();
    this.syncInterval = setInterval(() => void this.checkAndSyncFailedSaves(), EVERY_MS);
  },

  stop(): void {
    clearInterval(this.syncInterval);
    this.syncInterval = undefined;
    this.isRunning = false;
    console.log('☁️ Background cloud sync manager stopped');
  },

  async checkAndSyncFailedSaves(): Promise<void> {
    await sendUnsent();
  },
};
