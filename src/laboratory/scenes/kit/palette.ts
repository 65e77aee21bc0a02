/*
 * Holds the scenes' colors and derives others from them, so that drawings need not work out
 * contrast themselves. Ink for a filled shape is white where contrast allows and near-black
 * otherwise. Color for text on a slate card is lightened in small steps, through repeated calls,
 * until its contrast reaches 4.5.
 */
import { blendOver, contrastRatio } from '../../../domain/basics/colors';
import { type StepKey, ZERIN_STEPS } from '../../../domain/laboratory/cycle';

export const BACKDROP = '#0f172a';
export const PANEL = '#1e293b';
export const SLATE = '#334155';
export const STEEL = '#475569';
export const GREY = '#94a3b8';
export const SILVER = '#cbd5e1';
export const WHITE = '#ffffff';
export const BLACK = '#020617';

export const RED = '#dc2626';
export const CORAL = '#ef4444';
export const ORANGE = '#ea580c';
export const AMBER = '#f59e0b';
export const GOLD = '#fbbf24';
export const GREEN = '#22c55e';
export const EMERALD = '#10b981';
export const TEAL = '#14b8a6';
export const CYAN = '#0891b2';
export const BLUE = '#3b82f6';
export const VIOLET = '#7c3aed';
export const PINK = '#db2777';

/**
 * `share` is the part of `other`, from 0 to 1. The result has its # again, so it can be mixed
 * further.
 */
export const mix = (color: string, other: string, share: number): string =>
  `#${blendOver(other, color, share)}`;

export const tint = (color: string, share = 0.45): string => mix(color, WHITE, share);
/**
 * Darkens towards the palette's bluish near-black, not pure black.
 */
export const shade = (color: string, share = 0.35): string => mix(color, BLACK, share);

/** The text color for a filled shape. */
export const inkOn = (fill: string): string => (contrastRatio(WHITE, fill) >= 4.5 ? WHITE : BLACK);

/** The color itself, or a lighter shade where it is too dark for text on a slate card. */
export const legible = (color: string): string =>
  contrastRatio(color, SLATE) >= 4.5 ? color : legible(tint(color, 0.08));

export const stepColor = (key: StepKey): string => ZERIN_STEPS.find(step => step.key === key)!.color;
