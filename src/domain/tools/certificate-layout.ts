/*
 * Turns a certificate page into boxes and styles: lines, texts, logos and a wreath, all in pixels
 * of the chosen paper. The paper's size and the template's look are read first, and then the
 * heights are chained from the top down, each from the one before, while the signatures are
 * measured from the bottom edge. What remains between the date and the signatures is the wreath's
 * room. Nothing is drawn or changed here; the result depends on the page alone.
 */
import { type CertificatePage, SIZES, type TextField, type TextStyle } from './certificate';
import { TPL_STYLES } from './certificate-templates';

/**
 * A name starts 5 px below the signature line and its title 22 px below. The title doesn't move
 * with this value, so a taller name reaches farther into it.
 */
export const SIGNATORY_HEIGHT = 18;

/** In pixels from the paper's top left corner. */
const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });

export type Box = ReturnType<typeof box>;

export function layOutCertificate(page: CertificatePage) {
  const { width, height } = SIZES[page.size];
  const look = TPL_STYLES[page.template];
  const centre = width / 2;
  const padX = 0.08 * width;
  const padY = 0.06 * height;
  const titleHeight = 0.1 * height;
  // The label above ends at `padY + 113 + titleHeight`, which leaves 4 px before the name. On
  // portrait letter paper this is 63.36 + 117 + 105.6 = 285.96.
  const nameY = padY + 117 + titleHeight;
  const ruleY = nameY + titleHeight + 2;
  // The description starts 13 px below the rule and is 0.12 of the height tall, so 10 px stay free
  // above the date.
  const dateY = ruleY + 23 + 0.12 * height;
  const signatureY = height - padY - 60;
  // The 75 is half of a signature's 150 px, which puts the middles 0.15 of the width to either
  // side of the centre. At a width of 816, the left edges are 210.6 and 455.4.
  const [left, right] = [-1, 1].map(side => centre + side * 0.15 * width - 75);

  const centred = (y: number, boxWidth: number, boxHeight: number) =>
    box(centre - boxWidth / 2, y, boxWidth, boxHeight);
  const row = (y: number, rowHeight: number) => box(padX, y, width - 2 * padX, rowHeight);
  const inset = (by: number) => box(by, by, width - 2 * by, height - 2 * by);
  // On A5, 0.04 of 559 px would be a name of 22.36 px, so the least size of 24 px applies.
  const scaled = (least: number, share: number) => `${Math.max(least, share * width)}px`;
  /** With the page's own style over the template's. The box of a long text may grow to the width `widest`. */
  const text = (key: TextField, place: Box, style: TextStyle, widest?: number) => ({
    key,
    box: place,
    style: { ...style, ...page.customStyles[key] },
    widest,
  });
  const signatory = (name: TextField, title: TextField, x: number) => {
    // The middles of the two signatories are 0.3 of the width apart, so names that grow evenly to
    // both sides up to this width still have 8 px between them.
    const widest = 0.3 * width - 8;
    const nameStyle = { fontSize: '11px', fontWeight: '600', color: look.body };
    return [
      text(name, box(x, signatureY + 5, 150, SIGNATORY_HEIGHT), nameStyle, widest),
      text(title, box(x, signatureY + 22, 150, 16), { fontSize: '9px', color: look.soft }, widest),
    ];
  };

  const room = signatureY - dateY - 20;
  // The height limits the wreath on landscape letter paper (131.6 px against 253.4), the width on
  // portrait letter paper (195.8 px against 206.8).
  const wreathSize = Math.min(0.56 * room, 0.24 * width);
  // A logo in the middle stands higher than those at the sides, or it would cover the school's name.
  const logoBox = (slot: number) =>
    slot < 2 ? box(slot ? width - padX - 80 : padX, padY - 5, 80, 80) : centred(padY - 26, 80, 80);

  // A line whose template value is undefined drops out, so a template without a frame yields no
  // empty box. Empty logo slots drop out too, but the others keep their slot number, as it decides
  // where they stand.
  return {
    /** borders, frames, stripes and rules */
    lines: [
      { box: inset(0), border: look.border },
      { box: inset(10), border: look.frame },
      { box: inset(14), border: look.extra },
      { box: box(0, 0, width, 8), background: look.stripes?.[0] },
      { box: box(0, height - 8, width, 8), background: look.stripes?.[1] },
      { box: centred(ruleY, Math.min(300, 0.4 * width), 1), background: look.rule },
      { box: box(left, signatureY, 150, 1), background: look.signatureLine },
      { box: box(right, signatureY, 150, 1), background: look.signatureLine },
    ].filter(line => line.border || line.background),
    /** in the order of reading */
    texts: [
      text('emoji', centred(padY, 60, 50), { fontSize: '36px' }),
      text('school', row(padY + 55, 25), {
        fontSize: scaled(11, 0.014),
        letterSpacing: '3px',
        fontWeight: '600',
        color: look.soft,
      }),
      text('type', row(padY + 85, titleHeight), {
        fontSize: scaled(22, 0.042),
        fontWeight: '700',
        color: look.title,
        fontFamily: look.titleFont,
        lineHeight: '1.1',
      }),
      text('label', row(padY + 93 + titleHeight, 20), {
        fontSize: scaled(9, 0.012),
        letterSpacing: '2px',
        color: look.soft,
      }),
      text('name', row(nameY, titleHeight), {
        fontSize: scaled(24, 0.04),
        fontWeight: '700',
        color: look.recipient,
        fontFamily: 'Dancing Script',
      }),
      text('desc', centred(ruleY + 13, 0.8 * width - 2 * padX, 0.12 * height), {
        fontSize: scaled(12, 0.015),
        color: look.body,
        lineHeight: '1.6',
      }),
      text('date', row(dateY, 20), { fontSize: scaled(11, 0.014), color: look.soft }),
      ...signatory('sig1', 'sig1t', left),
      ...signatory('sig2', 'sig2t', right),
    ],
    logos: page.logos.flatMap((picture, slot) => (picture ? { slot, picture, box: logoBox(slot) } : [])),
    /** in the room between the date and the signatures */
    wreath: centred(dateY + 20 + 0.36 * (room - wreathSize), wreathSize, wreathSize),
  };
}

export type LaidOutText = ReturnType<typeof layOutCertificate>['texts'][number];
