import { posix } from 'node:path';

/** Every other folder of `src/` is a feature. */
const LAYERS: Record<string, number> = { domain: 0, core: 1, ui: 2, pages: 4, testing: 5, '..': 5 };
const FEATURE = 3;

const folderOf = (file: string) => file.split('/')[0];

/** The first holds the browser's stores, and the second runs before any module. */
const OPENS_STORES = ['core/device/stores.ts', 'pages/kit/head-script.ts'];

/** What is wrong in one file, named from `src/`. */
export function sourceProblems(file: string, source: string): string[] {
  const code = source.replace(/^\s*(\/\/|\/?\*).*$/gm, '');
  const problems: string[] = [];
  const from = folderOf(file);
  for (const [, path] of code.matchAll(/(?:from|import)\s*\(?\s*'(\.[^']*)'/g)) {
    const to = folderOf(posix.join(posix.dirname(file), path));
    if (to !== from && (LAYERS[to] ?? FEATURE) >= (LAYERS[from] ?? FEATURE)) {
      problems.push(`${file}: "${path}" points up or sideways (pages → features → ui → core → domain)`);
    }
  }
  // A bare `await import()` or `import().then()` gives up at the first failed request.
  if (/(await|void) import\(|\bimport\('[^']*'\)\s*\.(then|catch)\(/.test(code)) {
    problems.push(`${file}: pass import() to retryImport or publishLater`);
  }
  for (const [, name] of code.matchAll(/[\s'"`](style|on[a-z]+)=["'$]/g)) {
    problems.push(`${file}: built pages drop ${name}="…"; use a class or data-action`);
  }
  // Both stores are shared by whoever uses the computer, and throw where site data is blocked.
  if (!OPENS_STORES.includes(file) && /(?<!')\b(local|session)Storage\b(?!')/.test(code)) {
    problems.push(`${file}: read and write the browser's stores by core/device/browser-storage.ts`);
  }
  return problems;
}
