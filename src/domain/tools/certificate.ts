import { dateFieldValue } from '../basics/clock';
import { schoolYearOf } from '../basics/dates';
import type { TemplateId } from './certificate-templates';

export const MAX_PAGES = 100;

/** In pixels, 96 to the inch. */
export const SIZES = {
  'letter-landscape': { width: 1056, height: 816, label: '8.5″ × 11″ Landscape' },
  'letter-portrait': { width: 816, height: 1056, label: '8.5″ × 11″ Portrait' },
  'a4-landscape': { width: 1122, height: 794, label: 'A4 Landscape' },
  'a4-portrait': { width: 794, height: 1122, label: 'A4 Portrait' },
  legal: { width: 816, height: 1344, label: 'Legal 8.5″ × 14″' },
  a5: { width: 559, height: 794, label: 'A5' },
};

export type SizeId = keyof typeof SIZES;

export const FIELD_LABELS = {
  school: 'School Name',
  type: 'Certificate Type',
  name: 'Recipient Name',
  desc: 'Description',
  date: 'Date',
  emoji: 'Emoji',
  sig1: 'Signatory 1',
  sig1t: 'Signatory 1 Title',
  sig2: 'Signatory 2',
  sig2t: 'Signatory 2 Title',
  label: 'Presentation Label',
};

export type TextField = keyof typeof FIELD_LABELS;
export const TEXT_FIELDS = Object.keys(FIELD_LABELS) as TextField[];

export interface TextStyle {
  /** one name of `TYPEFACES` */
  fontFamily?: string;
  fontSize?: string;
  fontWeight?: string;
  fontStyle?: string;
  textDecoration?: string;
  color?: string;
  textAlign?: string;
  letterSpacing?: string;
  lineHeight?: string;
}

export interface CertificatePage extends Record<TextField, string> {
  template: TemplateId;
  size: SizeId;
  /** a data URL for each slot, or null */
  logos: (string | null)[];
  maxLogoSlots: number;
  customStyles: Partial<Record<TextField, TextStyle>>;
}

export const DEFAULT_LABEL = 'IS PROUDLY PRESENTED TO';

/** The description of a new certificate with this date. */
export const defaultDescription = (date: string): string =>
  `For demonstrating outstanding academic performance and exemplary conduct during the school year ${schoolYearOf(date)}.`;

/** A new page, with a default for each value that is missing. */
export function createPage(values: Partial<CertificatePage> = {}): CertificatePage {
  const { date = dateFieldValue(new Date()) } = values;
  return {
    template: 'classic',
    size: 'letter-portrait',
    school: '',
    type: 'Certificate of Achievement',
    name: '',
    desc: defaultDescription(date),
    date,
    emoji: '🏆',
    sig1: '',
    sig1t: '',
    sig2: '',
    sig2t: '',
    maxLogoSlots: 3,
    label: DEFAULT_LABEL,
    ...values,
    logos: [...(values.logos ?? [null, null, null])],
    customStyles: structuredClone(values.customStyles ?? {}),
  };
}

const dayOf = (iso: string) => new Date(`${iso}T00:00`);

/** "June 5, 2026" for 2026-06-05; empty for no date. */
export const fmtDate = (iso: string): string =>
  iso && dayOf(iso).toLocaleDateString('en-US', { dateStyle: 'long' });

/** The ISO date of a text in the long or the ISO form; undefined for anything else, and for days that don't exist. */
export function parseCertificateDate(text: string): string | undefined {
  const day = /^\d{4}-/.test(text) ? dayOf(text) : new Date(text);
  if (Number.isNaN(day.getTime())) return undefined;
  const iso = dateFieldValue(day);
  const simplified = (date: string) => date.toLowerCase().replace(/[,\s]+0?/g, ' ');
  // Browsers read "February 30" as a day in March.
  return [iso, fmtDate(iso)].some(date => simplified(date) === simplified(text)) ? iso : undefined;
}

/** What a field reads on the certificate. */
export function shownText(page: CertificatePage, field: TextField): string {
  // A name pasted from a spreadsheet brings tabs and blanks, which would push it out of the middle.
  const text = page[field].replaceAll('\t', ' ').trim();
  if (field === 'school') return text.toUpperCase() || 'SCHOOL NAME';
  if (field === 'label') return text.toUpperCase() || DEFAULT_LABEL;
  if (field === 'name') return text || 'Student Name';
  return field === 'date' ? fmtDate(text) : text;
}

/**
 * The page list as text. Logos are named by their place in `pictures`, which gains those it lacks: fifty
 * snapshots of a class set that each held them in full would pass a gigabyte.
 */
export function serializeState(pages: CertificatePage[], pictures: string[]): string {
  const idOf = (logo: string) => (pictures.includes(logo) ? pictures.indexOf(logo) : pictures.push(logo) - 1);
  return JSON.stringify(pages.map(page => ({ ...page, logos: page.logos.map(logo => logo && idOf(logo)) })));
}

/** The pages exactly as they were, emptied texts included. */
export function deserializeState(text: string, pictures: string[]): CertificatePage[] {
  const pages: (Omit<CertificatePage, 'logos'> & { logos: (number | null)[] })[] = JSON.parse(text);
  return pages.map(page => ({ ...page, logos: page.logos.map(id => (id === null ? null : pictures[id])) }));
}
