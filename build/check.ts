import { readdirSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { importProblems } from './import-rules.ts';

const problems = readdirSync('src', { recursive: true })
  .map(name => posix.join(...String(name).split(/[\\/]/)))
  .filter(file => file.endsWith('.ts') && !/(\.test|\.d|(^|\/)testing)\.ts$|^testing\//.test(file))
  .flatMap(file => importProblems(file, readFileSync(`src/${file}`, 'utf8')));

for (const problem of problems) console.error(`src/${problem}`);
process.exitCode = problems.length ? 1 : 0;
