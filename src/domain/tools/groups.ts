import { csvField } from '../basics/csv';

/** Deals the names like cards, so that the sizes of the groups differ by one at most. */
export function dealGroups(names: string[], wanted: number) {
  const count = Math.min(wanted, names.length);
  const groups = Array.from({ length: count }, (_, group) => names.filter((_, k) => k % count === group));
  return { mode: 'groups' as const, groups };
}

export type Groups = ReturnType<typeof dealGroups>;

/** From the front row back; an empty seat is an empty text. */
export function fillSeats(names: string[], rows: number, cols: number) {
  const grid = Array.from({ length: rows }, (_, row) =>
    Array.from({ length: cols }, (_, col) => names[row * cols + col] ?? ''),
  );
  return { mode: 'seats' as const, rows, cols, grid };
}

export type SeatPlan = ReturnType<typeof fillSeats>;
export type Arrangement = Groups | SeatPlan;

/** Names stay bare, unless a spreadsheet would run or misread them. */
const csvName = (name: string) => (/^[=+\-@]|[",]/.test(name) ? csvField(name) : name);

const asLines = (lines: string[]) => lines.map(line => `${line}\n`).join('');

export function arrangementCsv(result: Arrangement): string {
  if (result.mode === 'groups') {
    const members = result.groups.flatMap((names, i) => names.map(name => `Group ${i + 1},${csvName(name)}`));
    return asLines(['Group,Student', ...members]);
  }
  const seats = result.grid.flatMap((names, row) =>
    names.flatMap((name, col) => (name ? `${row + 1},${col + 1},${csvName(name)}` : [])),
  );
  return asLines(['Row,Col,Student', ...seats]);
}

export function arrangementText(result: Arrangement): string {
  if (result.mode === 'groups') {
    return asLines(
      result.groups.flatMap((names, i) => [
        `Group ${i + 1}:`,
        ...names.map((name, k) => `  ${k + 1}. ${name}`),
        '',
      ]),
    );
  }
  const rows = result.grid.map(names => names.map(name => name || '---').join('\t'));
  return asLines(['FRONT OF CLASSROOM', '', ...rows]);
}
