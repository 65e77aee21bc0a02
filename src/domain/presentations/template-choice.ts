import { blendOver, readableTextColor, toHexColor } from '../basics/colors';
import { type Presentation, type ThemePalette, toText } from './deck';
import {
  DEFAULT_TEMPLATE,
  type DesignTemplate,
  findTemplate,
  PLAIN_TEMPLATE,
  PPTX_TEMPLATES,
  type TemplateColors,
} from './templates';

/** The order counts: the first key that matches in part wins. */
const SUBJECT_TEMPLATES = Object.entries({
  science: 'nature',
  biology: 'nature',
  chemistry: 'ocean',
  physics: 'cyber_stem',
  'earth science': 'ocean',
  math: 'cyber_stem',
  english: 'paper',
  reading: 'paper',
  language: 'paper',
  filipino: 'heritage',
  'social studies': 'heritage',
  history: 'heritage',
  'araling panlipunan': 'heritage',
  values: 'sunshine',
  'values education': 'sunshine',
  esp: 'sunshine',
  music: 'berry',
  art: 'playful',
  pe: 'playful',
  'physical education': 'playful',
  health: 'sunshine',
  tle: 'cyber_stem',
  technology: 'cyber_stem',
  computer: 'cyber_stem',
  ict: 'cyber_stem',
  'home economics': 'candy',
  agriculture: 'forest',
});

export function suggestTemplateForSubject(subject: string): string {
  const name = subject.toLowerCase();
  const match =
    SUBJECT_TEMPLATES.find(([key]) => key === name) ??
    SUBJECT_TEMPLATES.find(([key]) => name.includes(key) || key.includes(name));
  return match?.[1] ?? DEFAULT_TEMPLATE;
}

export const suggestTemplate = ({ themePalette, subject }: Presentation): string =>
  findTemplate(themePalette?.recommendedTemplate)?.id ?? suggestTemplateForSubject(subject);

/**
 * What lies on the background has to suit it. Models also ask for a light one with a dark template, and the other way
 * round.
 */
function colorsOn(bg: string, { colors }: DesignTemplate): Partial<TemplateColors> {
  const ink = readableTextColor(bg);
  if (ink === readableTextColor(colors.bg)) return {};
  return ink === '000000'
    ? { surface: 'FFFFFF', text: '1E293B', muted: '475569', footer: blendOver('000000', bg, 0.05) }
    : { surface: blendOver('FFFFFF', bg, 0.1), text: 'F8FAFC', muted: 'CBD5E1', footer: bg };
}

/**
 * The template as it is drawn: the AI's palette recolours it unless the teacher picked one other than the default. The
 * plain one has no colours of its own on the screen either.
 */
export function effectiveTemplate(id: string, isOwnChoice: boolean, palette?: ThemePalette): DesignTemplate {
  const base = findTemplate(id) ?? PPTX_TEMPLATES[0];
  if (!palette || base.id === PLAIN_TEMPLATE || (isOwnChoice && id !== DEFAULT_TEMPLATE)) return base;
  const primary = toHexColor(palette.primaryColor) ?? base.colors.primary;
  const accent = toHexColor(palette.accentColor) ?? base.colors.accent;
  const bg = toHexColor(palette.bgColor) ?? base.colors.bg;
  return {
    ...base,
    topicMotif: toText(palette.topicMotif),
    colors: {
      ...base.colors,
      ...colorsOn(bg, base),
      primary,
      primaryDark: primary,
      secondary: accent,
      accent,
      bg,
      light: bg,
    },
  };
}
