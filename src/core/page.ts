import { retryImport } from './retry-import';

/** The operations that folders call of each other. The index.ts that publishes them adds their types. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface PageOperations {}

type Name = keyof PageOperations & string;
type Operation = (...args: never[]) => unknown;
type Around = (next: (...args: unknown[]) => unknown, ...args: unknown[]) => unknown;

export const page = window as unknown as PageOperations;

const globals = window as unknown as Record<string, unknown>;
const published = new Map<string, Operation>();
const guards = new Map<string, Around[]>();
const loaders = new Map<string, Set<() => Promise<unknown>>>();

/** Puts a published operation on the page, inside the wrappers registered for it. */
function install(name: string, operation: Operation): void {
  published.set(name, operation);
  let outermost = operation as (...args: unknown[]) => unknown;
  for (const around of guards.get(name) ?? []) {
    const next = outermost;
    outermost = (...args) => around(next, ...args);
  }
  globals[name] = outermost;
}

export function publish(actions: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(actions)) {
    if (typeof value === 'function') install(name, value as Operation);
    else globals[name] = value;
  }
}

/** Whether an operation's folder is here; calling it would fetch the folder otherwise. */
export const isPublished = (name: Name): boolean => published.has(name);

/** Offers operations whose folder is fetched when the first of them is called. */
export function publishLater(load: () => Promise<unknown>, names: Name[]): void {
  for (const name of names) {
    if (published.has(name)) continue;
    const loads = loaders.get(name) ?? new Set();
    loaders.set(name, loads.add(load));
    globals[name] = async (...args: unknown[]) => {
      // What is fetched may in turn offer the operation, from a folder that few ever need.
      for (const load of loads) if (!published.has(name)) await retryImport(load);
      if (!published.has(name)) throw new Error(`Its folder doesn't publish "${name}"`);
      return (globals[name] as (...args: unknown[]) => unknown)(...args);
    };
  }
}

/**
 * Stands in front of an operation, for every caller that asks the page. Remembered by name: it holds
 * whichever came first, and an operation not fetched yet is guarded when it arrives.
 */
export function wrap(name: Name, around: Around): void {
  guards.set(name, [...(guards.get(name) ?? []), around]);
  const operation = published.get(name);
  if (operation) install(name, operation);
}
