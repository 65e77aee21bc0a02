/**
 * The device that holds an attempt reads its row and writes it in turn. After a takeover, the device that had it leaves
 * at its second reading, and a heartbeat that it had begun can still put its name back: the claim outlasts both.
 */
export const READING_MS = 3000;
export const HEARTBEAT_MS = 5000;
export const CLAIM_MS = 10_000;
