/** One slide of each content type, as the server would send them. */
const SLIDES: [part: string, contentType: string, title: string, points: string[]][] = [
  [
    'Objectives',
    'numbered',
    'What We Will Learn',
    ['1. Name the stages', '2) Explain rain', '3.14 m of rain'],
  ],
  ['Motivation', 'interactiveCheckpoint', 'Where Do Puddles Go?', ['Why do clothes dry?', 'Tell a partner.']],
  [
    'Discussion',
    'bullets',
    'The Water Cycle',
    ['Water never leaves Earth.', 'The sun drives the cycle.', 'Ulan & <hamog>'],
  ],
  ['Discussion', 'conceptBreakdown', 'Evaporation', ['Heat turns water into vapour.', 'Wind speeds it up.']],
  ['Discussion', 'table', 'Three States', ['State | Example', 'Solid | Ice', 'Liquid | Rain', 'Gas']],
  [
    'Discussion',
    'twoColumn',
    'Up and Down',
    ['Evaporation', 'Needs heat', 'Rises', 'Condensation', 'Needs cold'],
  ],
  ['Discussion', 'callout', 'Remember', ['The same water falls again and again.']],
  ['Discussion', 'quote', 'A Saying', ['Kapag may isinuksok,', 'may madudukot.']],
  ['Discussion', 'equation', 'Water Balance', ['P = E + R + ΔS']],
  ['Discussion', 'misconceptionAlert', 'Myth or Fact?', ['Myth: clouds are smoke.', 'They are droplets.']],
  ['Activity', 'imageGrid', 'Four Stations', ['Kettle', 'Cold glass', 'Wet cloth', 'Rain gauge']],
  [
    'Activity',
    'stepByStep',
    'Make Rain',
    ['Heat the water.', 'Hold a cold lid over it.', 'Watch the drops.'],
  ],
  ['Discussion', 'caseStudy', 'Angat Dam', ['It ran low in summer.', 'Rain filled it again.']],
  ['Assessment', 'bullets', 'Which Stage Makes Clouds?', ['A. Evaporation', 'B. Condensation', 'C. Runoff']],
];

/**
 * Each call builds a new deck and copies every points array, so a test may change its slides
 * without altering SLIDES or a deck from another call. Numbers follow the order of the rows:
 * position 0 becomes slide 1 and the assessment at position 13 becomes slide 14, so a row put in
 * between renumbers those after it. The answer and rationale hang on the part alone. They fit the
 * one assessment row, whose second point is the same text as the answer; another row with that
 * part would get them too. Other slides carry empty strings there, so the fields are present on
 * all.
 */
export const sampleDeck = () => ({
  topic: 'The Water Cycle',
  subject: 'Science',
  gradeLevel: 'Grade 4',
  melcCode: 'S4ES-IVb-2',
  originalWriters: 'Maria Peña',
  slides: SLIDES.map(([part, contentType, title, points], position) => ({
    slideNumber: position + 1,
    part,
    contentType,
    title,
    contentPoints: [...points],
    speakerNotes: `Say: ${title}\nTime: 2 min`,
    visualDescription: `A drawing of ${title}`,
    answer: part === 'Assessment' ? 'B. Condensation' : '',
    rationale: part === 'Assessment' ? 'Vapour cools into droplets.' : '',
  })),
});
