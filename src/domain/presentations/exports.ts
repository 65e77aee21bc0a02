import { fileNamePart } from '../basics/text';
import { DEFAULTS, type Presentation, type Slide } from './deck';
import { printedPoints } from './points';

const withUnderscores = (text: string) => text.replace(/\s+/g, '_');

export function pptxFileName({ topic }: Presentation, session: string): string {
  const name = `${fileNamePart(topic)}_${withUnderscores(session || DEFAULTS.session)}`;
  return `${name.toLowerCase()}_SIVRA.pptx`;
}

export const outlineFileName = ({ topic }: Presentation, session: string): string =>
  `${withUnderscores(topic)}_${withUnderscores(session)}_Outline.md`;

export function markdownOutline(deck: Presentation, session: string): string {
  const lines = [
    `# ${deck.topic} - ${session}`,
    `**Subject**: ${deck.subject}`,
    `**Original Lesson Plan Writers**: ${deck.originalWriters}`,
    '',
    ...deck.slides.flatMap(slide => [
      `## Slide ${slide.slideNumber} - ${slide.part}`,
      `### ${slide.title}`,
      ...printedPoints(slide).map(point => `- ${point}`),
      '',
      `*Suggested Visual:* ${slide.visualDescription}`,
      '',
      '---',
      '',
    ]),
  ];
  return `${lines.join('\n')}\n`;
}

/**
 * Where the dividers and sections of the file fall. A section is an unbroken run of slides and is found by its
 * title, so a part that comes back opens "<part> (2)". A divider tells the part's place among the deck's parts.
 */
export function planSections(slides: Slide[]) {
  const keys = slides.map(({ part }) => part.toLowerCase());
  const parts = [...new Set(keys)].filter(Boolean);
  const titles = new Set<string>();
  let section = '';
  return slides.map(({ part }, position) => {
    if (part !== slides[position - 1]?.part) {
      const name = part || DEFAULTS.part;
      section = name;
      for (let turn = 2; titles.has(section); turn++) section = `${name} (${turn})`;
      titles.add(section);
    }
    const key = keys[position];
    const opensPart = position > 0 && key && key !== keys[position - 1];
    return { section, divider: opensPart ? { number: parts.indexOf(key) + 1, of: parts.length } : undefined };
  });
}
