import { blendOver, readableTextColor, toHexColor } from '../basics/colors';
import { type Presentation, type ThemePalette, toText } from './deck';
import {
  DEFAULT_TEMPLATE,
  type DesignTemplate,
  findTemplate,
  PPTX_TEMPLATES,
  type TemplateColors,
} from './templates';

/** Templates and their subjects. The order counts: the first subject that matches in part wins. */
const SUBJECT_TEMPLATES = [
  ['nature', 'science', 'biology'],
  ['ocean', 'chemistry'],
  ['cyber_stem', 'physics'],
  ['ocean', 'earth science'],
  ['cyber_stem', 'math'],
  ['paper', 'english', 'reading', 'language'],
  ['heritage', 'filipino', 'social studies', 'history', 'araling panlipunan'],
  ['sunshine', 'values', 'values education', 'esp'],
  ['berry', 'music'],
  ['playful', 'art', 'pe', 'physical education'],
  ['sunshine', 'health'],
  ['cyber_stem', 'tle', 'technology', 'computer', 'ict'],
  ['candy', 'home economics'],
  ['forest', 'agriculture'],
].flatMap(([template, ...subjects]) => subjects.map(subject => ({ subject, template })));

export function suggestTemplateForSubject(deckSubject: string): string {
  const name = deckSubject.toLowerCase();
  const match =
    SUBJECT_TEMPLATES.find(({ subject }) => subject === name) ??
    SUBJECT_TEMPLATES.find(({ subject }) => name.includes(subject) || subject.includes(name));
  return match?.template ?? DEFAULT_TEMPLATE;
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

/** The template as it is drawn: the AI's palette recolours it unless the teacher picked one other than the default. */
export function effectiveTemplate(id: string, isOwnChoice: boolean, palette?: ThemePalette): DesignTemplate {
  const base = findTemplate(id) ?? PPTX_TEMPLATES[0];
  if (!palette || (isOwnChoice && id !== DEFAULT_TEMPLATE)) return base;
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
