import type { TemplateResult } from 'lit-html';
import { lendStyles } from '../print/lend-styles';

/** Without a text it says that the value is missing. A number has to be made one, or 0 would be missing too. */
type Content = TemplateResult | string | undefined;

/** All of a column: the table finds its room, and leaves it out where there is none. */
export type Column<Item> = {
  heading: string;
  /** what its cells need, in rem; its heading always fits */
  width: number;
  /** its share of the room that is left */
  grow?: number;
  /**
   * Its place among those of the card, which is also the class of its cells. A column without one stands below the
   * others there, after its heading, and is left out where a row has no room for it.
   */
  place?: string;
  /** The title of its group says it too. These are the first to be left out, together, and stand on no card or paper. */
  inTitle?: boolean;
  /** It is there to be pressed, so not on paper. */
  buttons?: boolean;
} & (
  | { text: (item: Item) => string | undefined; cell?: (item: Item) => Content }
  /** not searched */
  | { text?: undefined; cell: (item: Item) => Content }
);

type Layout = Omit<Column<never>, 'text' | 'cell'>;

/** The class of each column's cells. The first column that names a place has it. */
export function classesOf(columns: Layout[], card: string[]): string[] {
  const free = new Set(card.join(' ').split(' '));
  return columns.map(({ place = '', inTitle }) => (inTitle ? 'in-title' : free.delete(place) ? place : ''));
}

/** How far a column that grows can shrink where no other can be left out */
const NARROWEST = 0.75;

/** A heading that needs more, in rem, takes a second line. */
const LONG_HEADING = 9;

/** px between the margins of an A4 page, as the dashboard prints it; a Letter one has some more. */
const PAPER = 685;

/** How wide each column has to be, in rem, so that its heading fits too. */
function neededWidths(columns: Layout[], head: HTMLTableRowElement, rem: number): number[] {
  const pen = document.createElement('canvas').getContext('2d');
  return columns.map(({ width, heading }, i) => {
    if (!pen) return width;
    const { fontWeight, fontSize, fontFamily, paddingLeft, paddingRight } = getComputedStyle(head.cells[i]);
    pen.font = `${fontWeight} ${fontSize} ${fontFamily}`;
    const padding = Number.parseFloat(paddingLeft) + Number.parseFloat(paddingRight);
    const widthOf = (text: string) => Math.ceil(pen.measureText(text).width + padding) / rem;
    return Math.max(width, Math.min(widthOf(heading), LONG_HEADING), ...heading.split(' ').map(widthOf));
  });
}

/** Gives the columns their widths and places, and hides those that a row has no room for. */
export function layOutColumns(table: HTMLTableElement, columns: Layout[], card: string[]): void {
  const rem = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  const widths = neededWidths(columns, table.tHead!.rows[0], rem);
  const classes = classesOf(columns, card);
  const all = columns.map((column, i) => ({ ...column, width: widths[i], place: classes[i], nth: i + 1 }));
  type Placed = (typeof all)[number];
  const rows = `#${table.id} tr:not(.group-header, .group-note)`;
  const rule = ({ nth }: Placed, style: string, part = '') =>
    `${rows} > :nth-child(${nth})${part} { ${style} }`;
  const hide = (column: Placed) => rule(column, 'display: none');

  /** The columns that a narrow table hides, in this order, and the width in rem below which it does. */
  function columnsToHide(shown: Placed[]): { column: Placed; below: number }[] {
    const titled = shown.filter(({ inTitle }) => inTitle);
    const others = shown.filter(({ place }) => !place).reverse();
    const widthOf = (group: Placed[]) => group.reduce((sum, { width }) => sum + width, 0);
    let room = widthOf(shown);
    return [titled, ...others.map(column => [column])].flatMap(group => {
      const below = room;
      room -= widthOf(group);
      return group.map(column => ({ column, below }));
    });
  }

  const rowRules = all.map(column => {
    const { width, grow } = column;
    const style = grow
      ? `flex: ${grow} 0 0; min-width: ${width * NARROWEST}rem`
      : `flex: none; width: ${width}rem`;
    return rule(column, style);
  });
  const narrowTableRules = columnsToHide(all).map(
    ({ column, below }) => `@container (width < ${below}rem) { ${hide(column)} }`,
  );
  const isForScreens = ({ inTitle, buttons }: Placed) => inTitle || buttons;
  // Firefox knows the width of a container too late when it prints.
  const notPrinted = [
    ...all.filter(isForScreens),
    ...columnsToHide(all.filter(column => !isForScreens(column)))
      .filter(({ below }) => below * rem > PAPER)
      .map(({ column }) => column),
  ];
  const cardRules = all.map(column => {
    if (column.inTitle) return hide(column);
    if (column.place) return rule(column, `grid-area: ${column.place}`);
    const label = JSON.stringify(`${column.heading}: `);
    return rule(column, 'grid-column: 1 / -1') + rule(column, `content: ${label}`, '::before');
  });
  const areas = card.map(line => `"${line}"`).join(' ');
  const rules = [
    `@media print, (min-width: 1021px) { ${rowRules.join(' ')} }`,
    `@media screen and (min-width: 1021px) { ${narrowTableRules.join(' ')} }`,
    `@media print { ${notPrinted.map(hide).join(' ')} }`,
    `@media screen and (max-width: 1020px) { ${rows} { grid-template-areas: ${areas} } ${cardRules.join(' ')} }`,
  ];
  if ('replaceSync' in CSSStyleSheet.prototype) lendStyles(document, rules.join(' '));
  // Safari before 16.4 has no constructed sheets.
  else for (const rule of rules) document.styleSheets[0].insertRule(rule);
}
