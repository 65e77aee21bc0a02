import { posix } from 'node:path';

/** Every other folder of `src/` is a feature. */
const LAYERS: Record<string, number> = { domain: 0, core: 1, ui: 2, pages: 4, testing: 5, '..': 5 };
const FEATURE = 3;

const folderOf = (file: string) => file.split('/')[0];

/** What is wrong with the imports of one file, named from `src/`. */
export function importProblems(file: string, source: string): string[] {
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
  return problems;
}
