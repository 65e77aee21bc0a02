/*
 * Holds the catalogue of slide designs and looks them up by id. Each entry of the table gives its
 * colours as one compact list, which is spread over the roles by position when the module loads.
 * The entries then become an array with their ids filled in, and the lookup searches that array.
 * Template choice builds on both: it suggests an id for a subject and recolours a copy with a
 * deck's palette. The designs themselves are shared objects, so whoever wants other colours has to
 * make a new object, as it does.
 */
import { words } from './deck';

/**
 * The order is part of the data: the fifth colour of a list is `bg`, the sixth `surface`, so
 * "F8FAFC FFFFFF" in `modern` gives an off-white background with white surfaces. A role inserted
 * in the middle shifts the colours behind it in every list. The cast in `colors` hides a wrong
 * length from the type checker: a list with 11 entries leaves `white` undefined, and a thirteenth
 * lands under the key "undefined".
 */
const ROLES = words('primary primaryDark secondary accent bg surface text muted success light footer white');

/** Six hexadecimal digits without "#" for each role. */
export type TemplateColors = Record<(typeof ROLES)[number], string>;

export interface DesignTemplate {
  /**
   * The key of its entry in the table. The subject list in template choice repeats these ids as
   * plain strings, so a renamed one has to change there too; otherwise the suggestion names a
   * template that no lookup finds.
   */
  id: string;
  name: string;
  description: string;
  /**
   * Suggestions don't read these; they have a list of their own. `chalkboard` names Mathematics
   * here, yet that subject is matched with `cyber_stem`.
   */
  subjects: string[];
  /** put in front of every image prompt */
  imageStyle: string;
  /**
   * Independent of the id and of the content layout: `candy` and `midnight` use the "chalkboard"
   * title as well. "split" occurs in both unions, but each field is chosen separately.
   */
  titleLayout: 'hero' | 'centered' | 'split' | 'banner' | 'chalkboard';
  contentLayout: 'rightImage' | 'leftImage' | 'bottomImage' | 'split' | 'background' | 'card';
  /**
   * One text colour serves both `bg` and `surface`, so the two should be light together or dark
   * together, as in `midnight`. A palette replaces `bg`, `light`, the two primaries, `secondary`
   * and `accent`. It changes `surface`, `text`, `muted` and `footer` only when the new background
   * needs the other ink, and leaves `success` and `white` as they are.
   */
  colors: TemplateColors;
  fonts: { heading: string; body: string };
  /** only on a template that a deck's palette has recoloured */
  topicMotif?: string;
}

/**
 * The suggestion for a subject that matches nothing. It also has a special role in recolouring: a
 * deck's palette applies to this template even when the teacher has picked it, whereas any other
 * pick keeps its own colours.
 */
export const DEFAULT_TEMPLATE = 'modern';
/**
 * A real entry with colours and fonts, not the absence of a template: looking it up succeeds, and
 * the id is a truthy string.
 */
export const PLAIN_TEMPLATE = 'none';

/** The colours in the order of `ROLES`. */
const colors = (list: string) =>
  Object.fromEntries(list.split(' ').map((color, index) => [ROLES[index], color])) as TemplateColors;

/** By their ids, in the order of the picker. */
const TEMPLATES: Record<string, Omit<DesignTemplate, 'id'>> = {
  none: {
    name: 'None (Plain)',
    description: 'No theme effect — plain white background, black text, default styling.',
    subjects: ['All Subjects'],
    imageStyle: '',
    titleLayout: 'centered',
    contentLayout: 'split',
    colors: colors('333333 222222 666666 888888 FFFFFF FFFFFF 1A1A1A 666666 10B981 F0F0F0 FAFAFA FFFFFF'),
    fonts: { heading: 'Arial', body: 'Arial' },
  },
  modern: {
    name: 'Modern SIVRA',
    description: 'Clean indigo & cyan theme best for any subject.',
    subjects: ['All Subjects'],
    imageStyle: 'premium, bright, friendly, primary school educational cartoon vector graphic',
    titleLayout: 'hero',
    contentLayout: 'rightImage',
    colors: colors('4F46E5 4338CA 06B6D4 8B5CF6 F8FAFC FFFFFF 1E293B 64748B 10B981 E0E7FF F1F5F9 FFFFFF'),
    fonts: { heading: 'Segoe UI', body: 'Arial' },
  },
  nature: {
    name: 'Green Nature',
    description: 'Earthy greens and leaf shapes ideal for Science and Environment.',
    subjects: ['Science', 'ESP', 'GMRC'],
    imageStyle: 'nature, eco-friendly, green environment, educational cartoon vector illustration',
    titleLayout: 'hero',
    contentLayout: 'leftImage',
    colors: colors('15803D 14532D 84CC16 22C55E F0FDF4 FFFFFF 14532D 4B7A56 22C55E DCFCE7 ECFDF5 FFFFFF'),
    fonts: { heading: 'Georgia', body: 'Arial' },
  },
  chalkboard: {
    name: 'Chalkboard',
    description: 'Dark chalkboard look with chalk-like colors great for Math and History.',
    subjects: ['Mathematics', 'History', 'Araling Panlipunan'],
    imageStyle: 'chalk drawing, chalkboard style, blackboard doodle, educational sketch',
    titleLayout: 'chalkboard',
    contentLayout: 'split',
    colors: colors('111827 0B1220 FDE047 F59E0B 1F2937 111827 F9FAFB D1D5DB 34D399 374151 111827 FFFFFF'),
    fonts: { heading: 'Comic Sans MS', body: 'Arial' },
  },
  sunshine: {
    name: 'Sunshine',
    description: 'Warm yellows and oranges for cheerful elementary lessons.',
    subjects: ['Kindergarten', 'Values', 'ESP', 'Music'],
    imageStyle: 'bright, sunny, warm, cheerful, elementary educational cartoon illustration',
    titleLayout: 'hero',
    contentLayout: 'bottomImage',
    colors: colors('D97706 B45309 FBBF24 F59E0B FFFBEB FFFFFF 78350F 92400E 10B981 FEF3C7 FEF9C3 FFFFFF'),
    fonts: { heading: 'Arial', body: 'Arial' },
  },
  ocean: {
    name: 'Ocean Blue',
    description: 'Cool blues and waves perfect for Science and Filipino coastal themes.',
    subjects: ['Science', 'Filipino', 'MAPEH'],
    imageStyle: 'ocean, sea, water, blue, educational cartoon vector illustration',
    titleLayout: 'centered',
    contentLayout: 'rightImage',
    colors: colors('0369A1 075985 38BDF8 0EA5E9 F0F9FF FFFFFF 0C4A6E 3A7CA5 10B981 E0F2FE E0F2FE FFFFFF'),
    fonts: { heading: 'Georgia', body: 'Arial' },
  },
  berry: {
    name: 'Berry Pop',
    description: 'Vibrant magenta and purple for Arts, Values and Music.',
    subjects: ['Arts', 'Values', 'Music', 'ESP'],
    imageStyle: 'vibrant, playful, magenta and purple, educational cartoon vector illustration',
    titleLayout: 'centered',
    contentLayout: 'leftImage',
    colors: colors('9333EA 7E22CE F0ABFC C026D3 FAF5FF FFFFFF 581C87 7C3AED 10B981 F5D0FE FAE8FF FFFFFF'),
    fonts: { heading: 'Arial', body: 'Arial' },
  },
  sunset: {
    name: 'Sunset Warmth',
    description: 'Coral and orange tones perfect for PE, Health and Values.',
    subjects: ['PE', 'Health', 'Values', 'ESP'],
    imageStyle: 'warm, sunset, coral and orange, educational cartoon vector illustration',
    titleLayout: 'split',
    contentLayout: 'bottomImage',
    colors: colors('EA580C C2410C FDBA74 FB923C FFF7ED FFFFFF 7C2D12 9A3412 10B981 FFEDD5 FFF7ED FFFFFF'),
    fonts: { heading: 'Comic Sans MS', body: 'Arial' },
  },
  forest: {
    name: 'Deep Forest',
    description: 'Deep greens and woodsy accents for Science and Araling Panlipunan.',
    subjects: ['Science', 'Araling Panlipunan', 'ESP'],
    imageStyle: 'forest, woodland, deep green nature, educational cartoon vector illustration',
    titleLayout: 'split',
    contentLayout: 'rightImage',
    colors: colors('3F6212 365314 A3E635 65A30D F7FEE7 FFFFFF 1A2E05 4D7C0F 22C55E ECFCCB F0FDF4 FFFFFF'),
    fonts: { heading: 'Arial', body: 'Arial' },
  },
  minimal: {
    name: 'Minimal Slate',
    description: 'Clean gray and white for high school and professional lessons.',
    subjects: ['High School', 'Mathematics', 'Science', 'TLE'],
    imageStyle: 'minimal, clean, flat vector, simple educational illustration',
    titleLayout: 'centered',
    contentLayout: 'split',
    colors: colors('1E293B 0F172A 94A3B8 475569 FFFFFF F8FAFC 0F172A 64748B 10B981 E2E8F0 F1F5F9 FFFFFF'),
    fonts: { heading: 'Segoe UI', body: 'Arial' },
  },
  cyber_stem: {
    name: 'Digital STEM & Cyber',
    description: 'Midnight navy and cobalt cyan precision theme for Math, Computer Science, and Physics.',
    subjects: ['Mathematics', 'Physics', 'Computer Science', 'TLE'],
    imageStyle: 'modern tech, digital STEM, cyber blue vector diagrams, educational illustration',
    titleLayout: 'hero',
    contentLayout: 'split',
    colors: colors('0F172A 020617 2563EB 06B6D4 F8FAFC FFFFFF 0F172A 475569 10B981 DBEAFE F1F5F9 FFFFFF'),
    fonts: { heading: 'Segoe UI', body: 'Arial' },
  },
  heritage: {
    name: 'Heritage & Narrative',
    description: 'Warm terracotta, gold, and parchment tones for History, Social Studies, and Literature.',
    subjects: ['History', 'Araling Panlipunan', 'Filipino', 'Literature'],
    imageStyle: 'warm parchment, historical narrative, cultural heritage, educational illustration',
    titleLayout: 'banner',
    contentLayout: 'rightImage',
    colors: colors('C2410C 9A3412 D97706 F59E0B FFFBEB FFFFFF 451A03 78350F 15803D FEF3C7 FEF9C3 FFFFFF'),
    fonts: { heading: 'Georgia', body: 'Arial' },
  },
  playful: {
    name: 'Playful Kids',
    description: 'Bright rainbow colors and bottom image layout for Kindergarten.',
    subjects: ['Kindergarten', 'ESP', 'Music'],
    imageStyle: 'colorful, playful, rainbow, kindergarten cartoon illustration',
    titleLayout: 'split',
    contentLayout: 'background',
    colors: colors('DB2777 BE185D FDE047 F59E0B FDF2F8 FFFFFF 831843 BE185D 22C55E FCE7F3 FDF2F8 FFFFFF'),
    fonts: { heading: 'Verdana', body: 'Arial' },
  },
  galaxy: {
    name: 'Galaxy Night',
    description: 'Dark purple and neon pink for Science and MAPEH.',
    subjects: ['Science', 'MAPEH', 'ESP'],
    imageStyle: 'galaxy, stars, space, neon purple, educational cartoon illustration',
    titleLayout: 'banner',
    contentLayout: 'leftImage',
    colors: colors('581C87 3B0764 E879F9 A855F7 2E1065 3B0764 FAE8FF C084FC 34D399 4C1D95 2E1065 FFFFFF'),
    fonts: { heading: 'Verdana', body: 'Arial' },
  },
  paper: {
    name: 'Warm Paper',
    description: 'Cream and brown paper tones for Filipino and Araling Panlipunan.',
    subjects: ['Filipino', 'Araling Panlipunan', 'ESP'],
    imageStyle: 'paper texture, warm, earth tones, educational cartoon illustration',
    titleLayout: 'banner',
    contentLayout: 'bottomImage',
    colors: colors('92400E 78350F D6D3D1 A8A29E FAF9F6 FFFFFF 451A03 78350F 65A30D F5F5F4 F5F5F4 FFFFFF'),
    fonts: { heading: 'Segoe UI', body: 'Arial' },
  },
  autumn: {
    name: 'Autumn Leaves',
    description: 'Orange and brown fall colors for Values and Araling Panlipunan.',
    subjects: ['Values', 'Araling Panlipunan', 'ESP'],
    imageStyle: 'autumn, fall leaves, orange and brown, educational cartoon illustration',
    titleLayout: 'banner',
    contentLayout: 'card',
    colors: colors('9A3412 7C2D12 FCD34D EA580C FFF7ED FFFFFF 431407 7C2D12 65A30D FFEDD5 FFF7ED FFFFFF'),
    fonts: { heading: 'Georgia', body: 'Arial' },
  },
  candy: {
    name: 'Candy Pastel',
    description: 'Soft pink and mint pastels with bottom image layout for early learners.',
    subjects: ['Kindergarten', 'ESP', 'Music'],
    imageStyle: 'pastel, candy colors, soft, kindergarten cartoon illustration',
    titleLayout: 'chalkboard',
    contentLayout: 'background',
    colors: colors('EC4899 BE123C A7F3D0 F472B6 FFF1F2 FFFFFF 881337 BE123C 34D399 FCE7F3 FFF1F2 FFFFFF'),
    fonts: { heading: 'Georgia', body: 'Arial' },
  },
  midnight: {
    name: 'Midnight Blue',
    description: 'Dark blue and gold for Mathematics and Science.',
    subjects: ['Mathematics', 'Science', 'TLE'],
    imageStyle: 'dark blue, midnight, gold accents, educational cartoon illustration',
    titleLayout: 'chalkboard',
    contentLayout: 'card',
    colors: colors('1E3A8A 172554 FDE68A F59E0B 172554 1E3A8A FEF3C7 93C5FD 34D399 1E40AF 172554 FFFFFF'),
    fonts: { heading: 'Verdana', body: 'Arial' },
  },
};

/**
 * Object keys keep the order in which they are written, unless they look like whole numbers, which
 * would move to the front. The first place matters beyond display: `effectiveTemplate` falls back
 * to index 0 for an unknown id, which makes that the plain template and not the default one. The
 * copy is shallow, so `colors` and `fonts` are the table's own objects.
 */
export const PPTX_TEMPLATES: DesignTemplate[] = Object.entries(TEMPLATES).map(([id, template]) => ({
  id,
  ...template,
}));

/**
 * Accepts any value, so a palette's recommendation can be passed in unchecked, even if there is
 * none. The match is exact: "ocean" is found, "Ocean" and the name "Ocean Blue" are not. Callers
 * choose their own fallback for undefined: `suggestTemplate` goes on to the subject,
 * `effectiveTemplate` to the first entry.
 */
export const findTemplate = (id: unknown): DesignTemplate | undefined =>
  PPTX_TEMPLATES.find(template => template.id === id);
