/*
 * Builds a Word document from the rows of a weekly plan: one table on a landscape page, returned
 * as a Blob. weeklyWordFile makes a table row from each matrix row, and cells chooses the builder
 * by the row's kind. The builders share small helpers that turn text into runs, runs into
 * paragraphs and paragraphs into cells. The grid has six columns, so a new kind of row needs cells
 * whose spans add up to six.
 */
import {
  Document,
  type IParagraphOptions,
  type IRunOptions,
  Packer,
  Paragraph,
  Table,
  TableCell,
  TableRow,
  TextRun,
} from 'docx';
import { xmlSafe } from '../../domain/basics/text';
import { type FlowStep, flowSteps } from '../../domain/documents/weekly-plan';
import {
  AFTER_THE_LESSON,
  isShort,
  type Labelled,
  type MatrixRow,
  type SessionForm,
  type Signature,
} from './rows';

const INDIGO = '3730A3';
const GREY = 'F3F4F6';
const HINT = '555555';

/** In twips. The table fills an A4 page on its side, between these margins. */
const PAGE_MARGIN = { top: 1440, right: 720, bottom: 720, left: 1440 };
/**
 * The long side of A4 less the side margins, shared by six columns: (16838 - 1440 - 720) / 6 gives
 * 2446 twips. Rounding down keeps the six from growing wider than the space.
 */
const COLUMN = Math.floor((16838 - PAGE_MARGIN.left - PAGE_MARGIN.right) / 6);
const CELL_MARGINS = { top: 113, right: 113, bottom: 113, left: 113 };

const linesIn = (text: string) => xmlSafe(text, ' ').split('\n');

type Look = Pick<IRunOptions, 'bold' | 'italics' | 'color'> & { points?: number };
type Layout = Pick<IParagraphOptions, 'alignment' | 'spacing' | 'keepNext'>;

/**
 * Word counts font sizes in half-points, so 11 points are written as 22. `position && 1` is 0 for
 * the first line and 1 for the later ones, so "a\nb" becomes two runs with a line break between
 * them, inside one paragraph. An empty line is written as a space.
 */
const runs = (text: string, { points = 11, ...look }: Look = {}): TextRun[] =>
  linesIn(text).map(
    (line, position) => new TextRun({ text: line || ' ', size: points * 2, break: position && 1, ...look }),
  );

const paragraph = (text: string, look?: Look, layout?: Layout) =>
  new Paragraph({ children: runs(text, look), ...layout });

/**
 * Here a line of the text becomes a paragraph of its own, where `paragraph` keeps the lines
 * together with breaks. Blank text still gives one paragraph, because a table cell in Word must
 * hold at least one.
 */
const paragraphs = (text: string, look?: Look, layout?: Layout) =>
  linesIn(text.trim() ? text : '').map(line => paragraph(line, look, layout));

/**
 * Without a columnSpan the cell takes one column, and without a fill it has no shading.
 */
const cell = (children: Paragraph[], columnSpan?: number, fill?: string) =>
  new TableCell({
    children,
    columnSpan,
    shading: fill ? { type: 'clear', color: 'auto', fill } : undefined,
    verticalAlign: 'top',
    margins: CELL_MARGINS,
  });

const labelCell = ({ label, hint }: Labelled) =>
  cell(
    [
      paragraph(label.toUpperCase(), { bold: true, color: INDIGO, points: 10 }),
      paragraph(hint, { color: HINT, points: 8 }),
    ],
    undefined,
    'F0F4FF',
  );

/**
 * Number, title and time share one header paragraph, and a missing part leaves no trace: 2,
 * "Explore" and "10 min" read "2. Explore  (10 min)". A step with none of the four parts yields no
 * paragraph at all.
 */
function stepParagraphs({ number, title, time, description }: FlowStep): Paragraph[] {
  const header = [
    ...(number ? runs(`${number}. `, { bold: true, color: INDIGO }) : []),
    ...(title ? runs(title, { bold: true, color: INDIGO }) : []),
    ...(time ? runs(`  (${time})`, { italics: true, color: '6366F1', points: 10 }) : []),
  ];
  return [
    ...(header.length ? [new Paragraph({ children: header })] : []),
    ...(description ? [paragraph(description, {}, { spacing: { after: 120 } })] : []),
  ];
}

/**
 * A flow is laid out as steps when flowSteps finds at least two. With one or none, the entry is
 * printed line by line as it was written, like the forms without steps.
 */
function sessionContent(entry: string, form: SessionForm, session: number): Paragraph[] {
  if (form === 'objective') {
    return [paragraph(`SESSION ${session}`, { bold: true, color: INDIGO, points: 8 }), paragraph(entry)];
  }
  const steps = form === 'flow' ? flowSteps(entry) : [];
  return steps.length > 1 ? steps.flatMap(stepParagraphs) : paragraphs(entry);
}

/** A banner stays on the page of the row that it heads. */
function bannerCells(title: string, description: string): TableCell[] {
  // Just the first full stop is dropped, so "I. Aims" becomes "I AIMS".
  const name = title.replace('.', '').toUpperCase();
  const heading = paragraph(name, { bold: true, color: 'FFFFFF', points: 9 }, { keepNext: true });
  const children = [
    ...runs(`${title} `, { bold: true, color: INDIGO, points: 10 }),
    ...runs(description, { italics: true, color: '475569', points: 10 }),
  ];
  // One column for the name and five for the description fill the grid. Both paragraphs carry
  // keepNext, which ties the banner to the row below it.
  return [
    cell([heading], undefined, INDIGO),
    cell([new Paragraph({ children, alignment: 'both', keepNext: true })], 5, 'EEF2FF'),
  ];
}

const reflectionCell = (prompt: string) =>
  cell([
    paragraph(AFTER_THE_LESSON, { italics: true, color: '777777', points: 9 }),
    paragraph(''),
    new Paragraph({
      children: [...runs('Reflection Prompt: ', { bold: true, points: 9 }), ...runs(prompt, { points: 9 })],
    }),
  ]);

/**
 * The span of 3 lets two signatures fill the six columns. The two empty paragraphs leave room to
 * sign above the name.
 */
const signatureCell = ({ caption, name, role }: Signature) =>
  cell(
    [
      paragraph(caption, { bold: true }),
      paragraph(''),
      paragraph(''),
      paragraph(name, { bold: true }, { alignment: 'center' }),
      paragraph(role, {}, { alignment: 'center' }),
    ],
    3,
  );

/**
 * Full-width rows span 6, and labelled rows pair one column with 5. Session names, sessions and
 * reflections give one column to an entry, so their number of entries decides whether the row
 * fills the grid.
 */
function cells(row: MatrixRow): TableCell[] {
  switch (row.kind) {
    case 'heading':
      return [cell(paragraphs(row.text, { bold: true }), 6, GREY)];
    case 'detail':
      return [cell(paragraphs(row.label, { bold: true })), cell(paragraphs(row.text), 5)];
    case 'session-names':
      return row.names.map(name =>
        cell([paragraph(name, { bold: true }, { alignment: 'center' })], undefined, GREY),
      );
    case 'references':
      return [
        labelCell(row),
        cell(
          row.entries.map(entry => paragraph(entry)),
          5,
        ),
      ];
    case 'paragraph':
      return [
        labelCell(row),
        cell([paragraph(row.text, {}, row.look === 'declaration' ? { alignment: 'both' } : {})], 5),
      ];
    case 'banner':
      return bannerCells(row.title, row.description);
    // Sessions are numbered from 1, so the index goes up by one before sessionContent prints it.
    case 'sessions':
      return [
        labelCell(row),
        ...row.entries.map((entry, index) => cell(sessionContent(entry, row.form, index + 1))),
      ];
    case 'reflections':
      return [
        cell([paragraph(row.label, { bold: true }), paragraph(row.hint, { color: HINT, points: 8 })]),
        ...row.prompts.map(reflectionCell),
      ];
    case 'signatures':
      return row.signatures.map(signatureCell);
  }
}

export function weeklyWordFile(rows: MatrixRow[]): Promise<Blob> {
  const table = new Table({
    width: { size: 100, type: 'pct' },
    // Without a grid, LibreOffice and phone viewers squeeze the columns to a letter's width.
    columnWidths: Array(6).fill(COLUMN),
    layout: 'fixed',
    rows: rows.map(row => new TableRow({ children: cells(row), cantSplit: isShort(row) })),
  });
  // Just the orientation is set here. The page size is left to docx, whose default is A4, and
  // COLUMN counts on that.
  const page = { size: { orientation: 'landscape' as const }, margin: PAGE_MARGIN };
  return Packer.toBlob(new Document({ sections: [{ properties: { page }, children: [table] }] }));
}
