const MAX_SESSION_ERRORS = 3;

let sessionErrorCount = 0;

export function resetSessionErrorCount(): void {
  sessionErrorCount = 0;
}

/** Counts a list that was refused because no teacher was signed in; true when the session should be ended. */
export function handleSessionError(context: string): boolean {
  sessionErrorCount += 1;
  console.warn(`⚠️ No teacher session in ${context} (${sessionErrorCount} of ${MAX_SESSION_ERRORS})`);
  if (sessionErrorCount < MAX_SESSION_ERRORS) return false;
  resetSessionErrorCount();
  return true;
}
