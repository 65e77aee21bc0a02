/**
 * Describes the looks of the certificates as CSS values, by template id, and lists the typefaces
 * with their fallbacks. Each template is put together from a base for light or dark paper, often a
 * frame with a matching rule, and its own values. Later entries win, so the spreads have to stand
 * before the values that replace theirs. `styles` keeps the exact ids for `TemplateId`, and
 * `TPL_STYLES` offers the same objects under the wider `TemplateStyle`, which is what the layout
 * reads.
 */
export interface TemplateStyle {
  /**
   * A plain colour or a gradient, so it fits the CSS property `background` but not
   * `background-color`.
   */
  background: string;
  /**
   * Runs along the very edge of the paper. Without it, as in `modern` and `creative`, the layout
   * leaves the line out.
   */
  border?: string;
  /** 10 px inside the edge */
  frame?: string;
  /** 14 px inside the edge */
  extra?: string;
  /** the backgrounds of a stripe along the top edge and one along the bottom */
  stripes?: [string, string];
  /**
   * The bases set `scrolls`, so a template without corners has to say `undefined` outright, as
   * `simple` does; leaving the key out would bring the scrolls back.
   */
  corners?: 'scrolls' | 'arcs';
  /**
   * Has to be a key of `TYPEFACES`, though the type allows any string. It applies to the
   * certificate's type only; the recipient's name has a fixed typeface in the layout.
   */
  titleFont: string;
  title: string;
  recipient: string;
  /** school, label, date and the signatories' titles */
  soft: string;
  /** description and the signatories' names */
  body: string;
  /**
   * Required even without a frame: `modern`, `creative` and `corporate` don't use `framed` and
   * therefore set it themselves.
   */
  rule: string;
  signatureLine: string;
  /**
   * Comes from the light or dark base alone; no template replaces it.
   */
  text: string;
}

/** What most templates have in common. */
const USUAL = { corners: 'scrolls', titleFont: 'Playfair Display' } as const;
/**
 * `corners` keeps its literal type through the `as const` of `USUAL`. As a mere string it would
 * fail the check against `TemplateStyle`.
 */
const ON_LIGHT = { ...USUAL, soft: '#666', body: '#333', signatureLine: '#999', text: '#1e293b' };
/**
 * The greys are lighter than those of `ON_LIGHT`, to be readable on dark paper. `creative`
 * replaces three of them with tints of its own.
 */
const ON_DARK = { ...USUAL, soft: '#94a3b8', body: '#cbd5e1', signatureLine: '#64748b', text: '#fff' };

/**
 * `gradient(90, '#0ea5e9', '#2563eb')` gives `linear-gradient(90deg, #0ea5e9, #2563eb)`. The
 * colours are spread evenly, since no stops are given.
 */
const gradient = (angle: number, ...colors: string[]) => `linear-gradient(${angle}deg, ${colors.join(', ')})`;

/** The rule below the name has the frame's colour. */
const framed = (width: number, color: string) => ({ frame: `${width}px solid ${color}`, rule: color });

/**
 * `satisfies` checks each template without widening the type of the whole. An annotation as a
 * `Record<string, TemplateStyle>` would turn `TemplateId` into any string.
 */
const styles = {
  classic: {
    ...ON_LIGHT,
    background: '#fff',
    border: '3px double #b8860b',
    ...framed(2, '#b8860b'),
    title: '#8b6914',
    recipient: '#1e293b',
  },
  modern: {
    ...ON_DARK,
    background: gradient(135, '#1e293b', '#334155'),
    corners: 'arcs',
    titleFont: 'Josefin Sans',
    title: '#fff',
    recipient: '#f59e0b',
    rule: '#475569',
  },
  gala: {
    ...ON_LIGHT,
    background: gradient(180, '#fefdf5', '#fdf8e8'),
    border: '3px solid #c0a060',
    ...framed(1, '#d4af37'),
    title: '#8b6914',
    recipient: '#1e293b',
  },
  creative: {
    ...ON_DARK,
    background: gradient(135, '#4f46e5', '#7c3aed', '#06b6d4'),
    corners: 'arcs',
    titleFont: 'Poppins',
    title: '#fff',
    recipient: '#fbbf24',
    soft: '#c7d2fe',
    body: '#e0e7ff',
    rule: '#818cf8',
    signatureLine: '#a5b4fc',
  },
  simple: {
    ...ON_LIGHT,
    background: '#fff',
    border: '1px solid #e2e8f0',
    ...framed(2, '#1e293b'),
    corners: undefined,
    titleFont: 'Poppins',
    title: '#1e293b',
    recipient: '#1e293b',
  },
  elegant: {
    ...ON_LIGHT,
    background: '#fefcf7',
    border: '2px solid #1a1a2e',
    ...framed(1, '#c9a96e'),
    extra: '1px solid #c9a96e',
    titleFont: 'Cinzel',
    title: '#1a1a2e',
    recipient: '#1a1a2e',
  },
  royal: {
    ...ON_DARK,
    background: gradient(180, '#0f1b2d', '#1a2d4a'),
    border: '3px solid #1e3a5f',
    ...framed(1, '#c9a84c'),
    titleFont: 'Cinzel',
    title: '#c9a84c',
    recipient: '#f59e0b',
  },
  nature: {
    ...ON_LIGHT,
    background: gradient(135, '#f0fdf4', '#ecfdf5', '#f0f9ff'),
    border: '3px solid #2d6a4f',
    ...framed(2, '#52b788'),
    title: '#2d6a4f',
    recipient: '#1b4332',
    soft: '#555',
  },
  corporate: {
    ...ON_LIGHT,
    background: '#fff',
    border: '1px solid #cbd5e1',
    stripes: [gradient(90, '#0ea5e9', '#2563eb'), gradient(90, '#2563eb', '#0ea5e9')],
    corners: 'arcs',
    titleFont: 'Josefin Sans',
    title: '#1e40af',
    recipient: '#1e293b',
    rule: '#2563eb',
  },
  graduate: {
    ...ON_LIGHT,
    background: gradient(180, '#faf5ff', '#f3e8ff'),
    border: '2px solid #581c87',
    ...framed(1, '#a855f7'),
    title: '#581c87',
    recipient: '#7e22ce',
  },
  trophy: {
    ...ON_LIGHT,
    background: gradient(180, '#fffbeb', '#fef3c7', '#fff7ed'),
    border: '3px solid #b45309',
    ...framed(2, '#f59e0b'),
    titleFont: 'Libre Baskerville',
    title: '#92400e',
    recipient: '#92400e',
  },
  floral: {
    ...ON_LIGHT,
    background: gradient(180, '#fff1f2', '#fef2f2', '#fdf2f8'),
    border: '2px solid #e11d48',
    ...framed(1, '#fb7185'),
    extra: '1px dashed #fda4af',
    titleFont: 'Great Vibes',
    title: '#be123c',
    recipient: '#be123c',
  },
  ocean: {
    ...ON_LIGHT,
    background: gradient(180, '#f0f9ff', '#e0f2fe', '#f0f9ff'),
    border: '3px solid #0369a1',
    ...framed(1, '#38bdf8'),
    title: '#0369a1',
    recipient: '#0c4a6e',
  },
} satisfies Record<string, TemplateStyle>;

/**
 * Pages store this id, also in their snapshots, so a page that holds a renamed key would find no
 * style and its layout would fail.
 */
export type TemplateId = keyof typeof styles;

/**
 * The wider type lets a reader ask any template for `stripes` or `extra`. On `styles` itself that
 * is a type error, as most templates lack these keys.
 */
export const TPL_STYLES: Record<TemplateId, TemplateStyle> = styles;

/** Every typeface on offer, with the generic family that stands in for it. */
export const TYPEFACES: Record<string, string> = {
  Poppins: 'sans-serif',
  'Great Vibes': 'cursive',
  'Playfair Display': 'serif',
  Cinzel: 'serif',
  'Dancing Script': 'cursive',
  'Libre Baskerville': 'serif',
  'Josefin Sans': 'sans-serif',
  Arial: 'sans-serif',
  Georgia: 'serif',
  'Times New Roman': 'serif',
  'Courier New': 'monospace',
  Verdana: 'sans-serif',
};
