/**
 * Logs by level to the matching console output, but only in development; `critical` skips that
 * test. The four short methods all pass through `log`, which looks at the address on each call.
 * `prefixConsole` replaces the console's own outputs with ones that put the level in front, and
 * `log` prints through those from then on.
 */
type Level = 'ERROR' | 'WARN' | 'INFO' | 'DEBUG';
type Output = (...items: unknown[]) => void;

const OUTPUTS: Record<Level, 'error' | 'warn' | 'info' | 'log'> = {
  ERROR: 'error',
  WARN: 'warn',
  INFO: 'info',
  DEBUG: 'log',
};

/** Prints in development only; `critical` prints everywhere. */
export const Logger = {
  levels: { ERROR: 'ERROR', WARN: 'WARN', INFO: 'INFO', DEBUG: 'DEBUG' } as const,
  /** the console's own outputs, once they have been prefixed */
  _origConsole: undefined as Record<'log' | 'info' | 'warn' | 'error', Output> | undefined,

  // Either a local host or `debug=true` somewhere in the query is enough.
  isDevelopment: (): boolean =>
    ['localhost', '127.0.0.1'].includes(location.hostname) || location.search.includes('debug=true'),

  timestamp: (): string => new Date().toISOString(),

  log(level: string, message: unknown, ...values: unknown[]): void {
    if (!Logger.isDevelopment()) return;
    // An unknown level still prints, through `log`.
    const output = OUTPUTS[level as Level] ?? 'log';
    console[output](`[${Logger.timestamp()}] [${level}]`, message, ...values);
  },

  error: (message: unknown, ...values: unknown[]): void => Logger.log('ERROR', message, ...values),
  warn: (message: unknown, ...values: unknown[]): void => Logger.log('WARN', message, ...values),
  info: (message: unknown, ...values: unknown[]): void => Logger.log('INFO', message, ...values),
  debug: (message: unknown, ...values: unknown[]): void => Logger.log('DEBUG', message, ...values),

  critical(message: unknown, ...values: unknown[]): void {
    console.error(`[${Logger.timestamp()}] [CRITICAL]`, message, ...values);
  },
};

/** In development every line of the console says its level. */
export function prefixConsole(): void {
  // Meant to run once: a second run would wrap the wrapped outputs and print the level twice.
  const isDevelopment = Logger.isDevelopment();
  if (isDevelopment) {
    // The originals are taken before any is replaced; a wrapper that looked up `console[output]`
    // when called would call itself without end.
    const { log, info, warn, error } = console;
    Logger._origConsole = { log, info, warn, error };
    for (const [level, output] of Object.entries(OUTPUTS)) {
      const original = Logger._origConsole[output];
      console[output] = (...items) => original(`[${level}]`, ...items);
    }
  }
  console.log('Logger initialized - Development mode:', isDevelopment);
}
