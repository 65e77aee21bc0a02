/*
 * Turns certificate pages into a single Word document and returns it as a Blob. Each page becomes
 * a flat list of paragraphs, and all lists share one Letter portrait section, so certificates are
 * parted by a paragraph with `pageBreakBefore`, not by sections of their own. The form and the
 * canvas play no part: whatever the caller passes in is what gets written.
 */
import { AlignmentType, Document, type IRunOptions, Packer, Paragraph, TextRun } from 'docx';
import { xmlSafe } from '../../../domain/basics/text';
import { type CertificatePage, shownText } from '../../../domain/tools/certificate';

/** In twentieths of a point. */
const LETTER_PORTRAIT = { width: 12240, height: 15840 };

const SOFT = { color: '666666', font: 'Poppins' };

/**
 * Font sizes in `run` are half-points, so 48 prints at 24 pt, while `after` is in twentieths of a
 * point, so 200 leaves 10 pt. A newline becomes a break within the same paragraph: two lines give
 * two runs, the second with `break: 1`.
 */
const centred = (text: string, run: IRunOptions, after?: number) =>
  new Paragraph({
    alignment: AlignmentType.CENTER,
    spacing: after ? { after } : undefined,
    children: xmlSafe(text, ' ')
      .split('\n')
      .map((line, i) => new TextRun({ ...run, text: line.replaceAll('\t', ' '), break: i ? 1 : 0 })),
  });

const signatory = (name: string, title: string, after?: number) => [
  centred('_'.repeat(24), { color: '999999' }),
  centred(name, { bold: true, size: 18, font: 'Poppins' }),
  centred(title, { ...SOFT, size: 14 }, after),
];

/** The same classic text layout for every page, whatever its template, size and logos. */
const paragraphsOf = (page: CertificatePage, index: number) => [
  ...(index ? [new Paragraph({ pageBreakBefore: true })] : []),
  centred(shownText(page, 'school'), { ...SOFT, bold: true, size: 20 }, 200),
  centred(`${page.emoji} `, {}),
  centred(page.type, { bold: true, size: 48, color: '8B6914', font: 'Playfair Display' }, 100),
  centred(shownText(page, 'label'), { ...SOFT, size: 18 }, 200),
  centred(shownText(page, 'name'), { bold: true, size: 52, color: '1E293B', font: 'Dancing Script' }, 100),
  centred('—'.repeat(20), { color: 'B8860B' }, 200),
  centred(page.desc, { size: 22, color: '333333', font: 'Poppins' }, 200),
  centred(shownText(page, 'date'), { ...SOFT, size: 20 }, 600),
  new Paragraph({ spacing: { before: 400 } }),
  ...signatory(page.sig1, page.sig1t, 300),
  ...signatory(page.sig2, page.sig2t),
];

export function certificatesAsWord(pages: CertificatePage[]): Promise<Blob> {
  const section = { properties: { page: { size: LETTER_PORTRAIT } }, children: pages.flatMap(paragraphsOf) };
  return Packer.toBlob(new Document({ sections: [section] }));
}
