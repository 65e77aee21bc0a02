/*
 * Checks that lesson exemplars, which arrive in many shapes, come out under one set of names, and
 * that edits and rewritten sections keep what was already there. Most cases pass a raw record
 * through `normalizeExemplarData` and match the result. The editing cases first change a held
 * exemplar with `writeField`, or build a new one with `withNewSection` or `withRequestedLesson`,
 * and then usually normalise it, because edits go into the held form and not into the normalised
 * one. The remaining cases cover the comparison of lesson titles, the Word file name and the
 * helpers for reference files. No state is shared between cases.
 */
import { expect, it } from 'vitest';
import {
  exemplarNames,
  hasSections,
  normalizeExemplarData,
  OBJECTIVES_PATH,
  withNewSection,
  withRequestedLesson,
  writeField,
} from './exemplar';
import { captionOf, extensionOf, imageTypeOf, truncateDocumentText } from './reference-files';
import { isSameButForTypos } from './typos';

// The number of differing letters can't decide this alone: "simillar" has one letter too many and
// still matches, while "World War II" and "1000" are also one character longer and must not. The
// rows that fail hold a change of meaning, a change in a very short word, or an empty text.
it.each([
  ['Desribe the part of a plant', 'Describe the parts of a plant.', true],
  ['Adds simillar fractoins', 'Adds similar fractions', true],
  ['Pang uri', 'Pang-uri', true],
  ['Adds similar fractions', 'Adds dissimilar fractions', false],
  ['Describes mitosis', 'Describes meiosis', false],
  ['World War I', 'World War II', false],
  ['Tunog ng a', 'Tunog ng i', false],
  ['Reads numbers up to 100', 'Reads numbers up to 1000', false],
  ['Plants', '', false],
])('tells whether "%s" and "%s" are one lesson', (text, other, isSame) => {
  // Both orders are compared, so the answer may not depend on which text comes first. The swap
  // also puts the empty text of the last row in first place.
  expect([isSameButForTypos(text, other), isSameButForTypos(other, text)]).toEqual([isSame, isSame]);
});

// An empty `meta` is still truthy, so it hides `cover` and the subject falls to the default,
// whereas an empty `subject` is passed over for `learningArea`. The badge keeps digits alone, so
// "Grades 7-8" gives "78", and "Kindergarten", having none, stays whole. For resources, the first
// list wins even when it is empty: `[]` under the canonical name hides `resources`, but the text
// "x" there does not.
it.each([
  [{ meta: {}, cover: { subject: 'Hidden' } }, { meta: { subject: 'Physical Education and Health' } }],
  [
    { cover: { subject: '', learningArea: 'Science', grade: 7 } },
    { meta: { subject: 'Science', gradeLevel: '7' } },
  ],
  [
    { meta: { gradeLevel: 'Kindergarten' } },
    { meta: { gradeLevelBadge: 'Kindergarten', timeAllotment: '60 minutes' } },
  ],
  [
    { meta: { gradeLevel: 'Grades 7-8', week: 'W' } },
    { meta: { gradeLevelBadge: '78', weeks: 'W', weekSpan: 'W' } },
  ],
  [
    { sectionI: { learningObjectives: 'one text' } },
    { section1_curriculum: { learningObjectives: ['one text'] } },
  ],
  [
    { curriculum: { learningObjectives: 'x', learning_objectives: ['a'], competency: 'c' } },
    {
      section1_curriculum: {
        learningObjectives: ['x'],
        integration: 'Learning objectives: a',
        learningCompetency: 'c',
      },
    },
  ],
  [{ section2_resources: [], resources: [{}] }, { section2_resources: [] }],
  [{ section2_resources: 'x', resources: [{}] }, { section2_resources: [{}] }],
  [
    { procedures: { activatingPriorKnowledge: { reviewItems: {}, directions: ['kept'] } } },
    {
      section3_procedures: {
        activatingPriorKnowledge: { reviewItems: [], directions: ['kept'], dayHeader: 'DAY 1' },
      },
    },
  ],
  [
    {
      cover: { grade_level: 'Grade 7' },
      section_3_procedures: {
        activating_prior_knowledge: {
          review_items: [{ prompt: 'It rains.' }],
          processing_questions: ['Why?'],
        },
      },
    },
    {
      meta: { gradeLevel: 'Grade 7' },
      section3_procedures: {
        activatingPriorKnowledge: { reviewItems: [{ prompt: 'It rains.' }], processingQuestions: ['Why?'] },
      },
    },
  ],
])('normalises %j', (raw, expected) => {
  // The copy has to be deep. A shallow one would share the nested records with `raw`, and a change
  // made inside them would go unnoticed by the last comparison.
  const before = structuredClone(raw);
  // `toMatchObject` leaves room for the defaults that the normaliser adds beside the listed
  // fields. Arrays must still agree in length, so `[]` here means that no item was made.
  expect(normalizeExemplarData(raw)).toMatchObject(expected);
  expect(raw).toEqual(before);
});

it('makes nothing of what is no record, and finds sections under any name', () => {
  // Only a record gets the defaults. Anything else gives an object without members, not an
  // exemplar filled with default `meta`.
  expect([null, 'text', 7].map(value => normalizeExemplarData(value))).toEqual([{}, {}, {}]);
  const evaluatingLearning = { formativeAssessment: { criteria: ['Clear'] } };
  // A subject alone doesn't count, since `meta` is set aside before looking for content. The
  // default day headers don't count either, or `{}` would give true. The last record is found
  // through `evaluatingLearning`, one of the legacy names of Section IV.
  expect([{}, { meta: { subject: 'Art' } }, 'text', { evaluatingLearning }].map(hasSections)).toEqual([
    false,
    false,
    false,
    true,
  ]);
});

it('writes edits so that the next drawing shows them beside the rest', () => {
  // The second term is null on purpose: the edit of its definition below has to end in a record at
  // that index, with the first term untouched.
  const terms = [{ term: 'a', definition: 'old' }, null];
  const held = {
    sectionI: { contentStandards: 'kept' },
    procedures: { establishingLessonPurpose: { vocabularyTerms: terms } },
    section4_evaluation: { teacherRemarks: 'no record' },
  };
  // The objectives are held under the legacy name `sectionI`. `writeField` reads that whole
  // section and stores it under the canonical name, which is why `contentStandards` survives; a
  // new section with the objectives alone would hide it. The cell becomes a list, trimmed and
  // without its blank line.
  writeField(held, OBJECTIVES_PATH, ' one \n\ntwo\n');
  writeField(held, 'section3_procedures.establishingLessonPurpose.vocabularyTerms.1.definition', 'new');
  // The path runs through `teacherRemarks`, which is held as a text and has to become a record
  // before anything can be stored beneath it. `effectivePractices` is no list, so its line break
  // stays in the text.
  writeField(held, 'section4_evaluation.teacherRemarks.others.effectivePractices', 'a\nb');
  expect(normalizeExemplarData(held)).toMatchObject({
    section1_curriculum: { contentStandards: 'kept', learningObjectives: ['one', 'two'] },
    section3_procedures: {
      establishingLessonPurpose: { vocabularyTerms: [{ definition: 'old' }, { definition: 'new' }] },
    },
    section4_evaluation: { teacherRemarks: { others: { effectivePractices: 'a\nb' } } },
  });
});

it('leaves each section in its shape when it is edited or written anew', () => {
  const organizer = (rows: object[]) => ({ workedExample: { sampleOrganizer: { rows } } });
  const questions = (options: string[]) => ({
    formativeAssessment: {
      multipleChoiceQuestions: [{ question: 'Where?', options, answer: 'A', rationale: 'Map' }],
    },
  });
  const rows = [{ category: 'Strengths', content: 'Cheap' }];
  const section3_procedures = {
    activatingPriorKnowledge: { processingQuestions: ['Why?'] },
    developingUnderstanding: organizer(rows),
  };
  const held = { section3_procedures, section4_evaluation: questions(['A. Cebu', 'B. Iloilo']) };
  // Exact equality shows that the parts are copied from the reply's section and not from its
  // normalised form, which would add empty parts and day headers. The evaluation in the same reply
  // is left out because only `section3_procedures` was asked for.
  expect(withNewSection({}, held, 'section3_procedures')!.exemplar).toEqual({ section3_procedures });

  // A list cell can show bullets, so they are taken off before storing. Otherwise they would
  // become part of the questions.
  writeField(held, 'section3_procedures.activatingPriorKnowledge.processingQuestions', '• Why?\n• How?');
  const optionsPath = 'formativeAssessment.multipleChoiceQuestions.0.options';
  // Options are split into lines too, but their letters belong to the text and stay: "B. Davao" is
  // stored as typed.
  writeField(held, `section4_evaluation.${optionsPath}`, 'A. Cebu\nB. Davao');
  // `toEqual` also guards what was not edited: the organizer rows and the question's answer and
  // rationale must come back with no field added or lost.
  expect(held).toEqual({
    section3_procedures: {
      activatingPriorKnowledge: { processingQuestions: ['Why?', 'How?'] },
      developingUnderstanding: organizer(rows),
    },
    section4_evaluation: questions(['A. Cebu', 'B. Davao']),
  });

  // `example` is no column of its own here, so its text has to move into `content` as a labelled
  // line: "Cheap" becomes "Cheap\nExample: Rice".
  const developingUnderstanding = organizer([{ ...rows[0], example: 'Rice' }]);
  const { exemplar } = withNewSection(
    {},
    { section3_procedures: { developingUnderstanding } },
    'section3_procedures',
  )!;
  expect(exemplar.section3_procedures).toEqual({
    developingUnderstanding: organizer([{ ...rows[0], content: 'Cheap\nExample: Rice' }]),
  });
});

it.each([
  [{}, 'SY 2027-2028'],
  [{ sy: 'SY 2025-2026' }, 'SY 2025-2026'],
])('takes the school year of %j, or else that of the date', (meta, expected) => {
  // The year is taken from `schoolYear`, then `sy`, then the third argument with "SY " before it.
  // An empty request changes none of this.
  const exemplar = withRequestedLesson({ meta }, {}, '2027-2028');
  // Neither expected year equals the normaliser's own default, so a pass shows that the year was
  // set before normalising.
  expect(normalizeExemplarData(exemplar).meta!.schoolYear).toBe(expected);
});

it('keeps what a model wrote as plain text, or as JSON in a fence, and lets it be edited', () => {
  // Section III is one string here, a JSON record inside a fence, and several of its lists hold
  // plain texts where records are expected.
  const held = {
    section2_resources: ['DepEd (2024). Science 7.'],
    section3_procedures: `\`\`\`json\n${JSON.stringify({
      activatingPriorKnowledge: { reviewItems: ['Plants breathe.'], processingQuestions: '1. Why?\n2. How?' },
      establishingLessonPurpose: {
        activityCluesOrBoxes: ['Roots: hairs, tips'],
        vocabularyTerms: ['Osmosis: water moves', 'Turgor'],
      },
      developingUnderstanding: { workedExample: 'Look at an onion.' },
    })}\n\`\`\``,
    section4_evaluation: {
      formativeAssessment: {
        multipleChoiceQuestions: [
          'What moves?\nA. Water\nB. Salt\nAnswer: A',
          { options: { A: 'x', B: 'y' } },
        ],
      },
    },
  };
  // The edit reaches into a section that is held as a string. It is parsed first, and the parsed
  // record then replaces the string, so the other parts stay readable. "Turgor" has no colon and
  // thus no definition until this line gives it one.
  writeField(held, 'section3_procedures.establishingLessonPurpose.vocabularyTerms.1.definition', 'firmness');
  // A text with a colon is split there once: "Roots: hairs, tips" gives the box name and a single
  // item, with the comma left alone. In the written quiz question, the lettered lines become
  // options and the "Answer:" line becomes the answer.
  expect(normalizeExemplarData(held)).toMatchObject({
    section2_resources: [{ citation: 'DepEd (2024). Science 7.' }],
    section3_procedures: {
      activatingPriorKnowledge: {
        reviewItems: [{ prompt: 'Plants breathe.' }],
        processingQuestions: ['Why?', 'How?'],
      },
      establishingLessonPurpose: {
        activityCluesOrBoxes: [{ boxName: 'Roots', items: ['hairs, tips'] }],
        vocabularyTerms: [
          { term: 'Osmosis', definition: 'water moves' },
          { term: 'Turgor', definition: 'firmness' },
        ],
      },
      developingUnderstanding: { workedExample: { overview: 'Look at an onion.' } },
    },
    section4_evaluation: {
      formativeAssessment: {
        multipleChoiceQuestions: [
          { question: 'What moves?', options: ['A. Water', 'B. Salt'], answer: 'A' },
          { options: ['A. x', 'B. y'] },
        ],
      },
    },
  });
});

it('loses no sub-topic, example or answer to the form that a model gives them', () => {
  // `developingUnderstanding` is normally one record. As a list, each sub-topic must become a
  // breakdown item, whichever field its text stood in.
  const subTopics = [
    { subTopicTitle: 'Parts', workedExample: 'Look at an onion.' },
    { subTopicTitle: 'Jobs', lessonActivity: 'Act them out.' },
  ];
  // Both answers are falsy. A plain `||` would turn them into empty text, so they have to become
  // "false" and "0" first.
  const reviewItems = [
    { prompt: 'Rocks live.', answer: false },
    { prompt: '5 - 5', correctAnswer: 0 },
  ];
  const written = {
    section3_procedures: {
      activatingPriorKnowledge: [{ directions: 'Judge.', reviewItems }],
      developingUnderstanding: subTopics,
    },
  };
  expect(normalizeExemplarData(written).section3_procedures).toMatchObject({
    activatingPriorKnowledge: { directions: 'Judge.', reviewItems: [{ answer: 'false' }, { answer: '0' }] },
    developingUnderstanding: {
      workedExample: {
        breakdownItems: [
          { title: 'Parts', dutiesOrPrinciples: 'Look at an onion.' },
          { title: 'Jobs', dutiesOrPrinciples: 'Act them out.' },
        ],
      },
    },
  });
});

it('keeps the cells of a table whose rows are lists', () => {
  // Cells in a list have no column names, so the row is joined with " | " into `category` instead
  // of being dropped.
  const workedExample = { sampleOrganizer: { rows: [['mataas', 'mas mataas']] } };
  const written = { section3_procedures: { developingUnderstanding: { workedExample } } };
  expect(normalizeExemplarData(written).section3_procedures).toMatchObject({
    developingUnderstanding: {
      workedExample: { sampleOrganizer: { rows: [{ category: 'mataas | mas mataas' }] } },
    },
  });
});

it('reads items under the other names that models give them, and numbers each once', () => {
  // Numbers at the start of objectives, prompts and questions are taken off, while option letters
  // stay because the answer "A" refers to them.
  const written = {
    section1_curriculum: { learningObjectives: ['1. Name it', '2. Use it'] },
    section3_procedures: {
      activatingPriorKnowledge: { reviewItems: [{ statement: '1. Rain is salty.', answer: 'BLUFF' }] },
      developingUnderstanding: { day2Progression: ['Recall', 'Report'] },
    },
    section4_evaluation: {
      formativeAssessment: {
        multipleChoiceQuestions: [
          { question: '1. Where?', choices: 'A. Cebu\nB. Manila', correctAnswer: 'A', explanation: 'Map' },
        ],
      },
      teacherRemarks: 'It went well.',
      teacherReflection: ['They were', 'lively.'],
    },
  };
  // A text or list standing where a record is expected goes into one chosen field of that record,
  // with list entries joined by line breaks.
  expect(normalizeExemplarData(written)).toMatchObject({
    section1_curriculum: { learningObjectives: ['Name it', 'Use it'] },
    section3_procedures: {
      activatingPriorKnowledge: { reviewItems: [{ prompt: 'Rain is salty.', answer: 'BLUFF' }] },
      developingUnderstanding: { day2Progression: { explicitationGuide: 'Recall\nReport' } },
    },
    section4_evaluation: {
      formativeAssessment: {
        multipleChoiceQuestions: [
          { question: 'Where?', options: ['A. Cebu', 'B. Manila'], answer: 'A', rationale: 'Map' },
        ],
      },
      teacherRemarks: { others: { effectivePractices: 'It went well.' } },
      teacherReflection: { principlesBehindTeaching: 'They were\nlively.' },
    },
  });
});

it('puts a quiz, steps and whatever else a model adds where the document shows them', () => {
  // Members without a field of their own are added to a neighbour under a label, as "Reason: Salt"
  // is to the prompt. Options without letters get them, so that the answer "A" still points at
  // one.
  const written = {
    section1_curriculum: { competency: 'Tell rain', integration: 'Art', values: 'Care' },
    section2_resources: [{ title: 'Science 5', author: 'DepEd', url: 'https://a.ph' }],
    section3_procedures: {
      activating_prior_knowledge: {
        questions: ['Why?'],
        reviewItems: [{ statement: 'So.', verdict: 'BLUFF', reason: 'Salt' }],
      },
      establishingLessonPurpose: {
        vocabulary: [{ id: 'v1', word: 'Mist', meaning: 'low cloud', root: 'Old' }],
      },
      developingUnderstanding: {
        lessonActivity: { title: 'Bag', instructions: 'Work in pairs.', steps: ['Pour.', 'Seal.'] },
        day2Progression: { day: 'DAY 3', activity: 'Present.' },
      },
      homework: 'Ask.',
    },
    section4_evaluation: {
      quiz: {
        title: 'Rain',
        items: [{ question: 'What falls?', options: ['Rain', 'Sun'], correctAnswer: 'A' }],
      },
    },
  };
  // The result is kept because it is normalised a second time below. That pass must change
  // nothing, or labels and option letters would pile up with each edit.
  const exemplar = normalizeExemplarData(written);
  expect(exemplar).toMatchObject({
    section1_curriculum: { learningCompetency: 'Tell rain', integration: 'Art\nValues: Care' },
    section2_resources: [{ citation: 'Science 5\nAuthor: DepEd', url: 'https://a.ph' }],
    section3_procedures: {
      activatingPriorKnowledge: {
        processingQuestions: ['Why?'],
        reviewItems: [{ prompt: 'So.\nReason: Salt', answer: 'BLUFF' }],
      },
      establishingLessonPurpose: { vocabularyTerms: [{ term: 'Mist', definition: 'low cloud\nRoot: Old' }] },
      developingUnderstanding: {
        lessonActivity: { title: 'Bag', instructions: 'Work in pairs.\nSteps:\nPour.\nSeal.' },
        day2Progression: { day2Activity: 'Present.' },
      },
      makingGeneralizations: { learnersTakeaways: 'Homework: Ask.' },
    },
    section4_evaluation: {
      formativeAssessment: {
        title: 'Rain',
        multipleChoiceQuestions: [{ question: 'What falls?', options: ['A) Rain', 'B) Sun'], answer: 'A' }],
      },
    },
  });
  // An edit stores the records as they were read.
  expect(normalizeExemplarData(exemplar)).toEqual(exemplar);
});

it('reads lists that were written as records', () => {
  // Two kinds of record stand in for a list. One has an entry per member, whose name becomes a
  // label or the term; the other, `reviewItems`, is itself a single item and gives a list of one.
  const written = {
    section1_curriculum: { learningObjectives: { knowledge: 'Name it', skills: 'Use it' } },
    section2_resources: { textbook: 'Science 8', video: 'Rain' },
    section3_procedures: {
      activatingPriorKnowledge: { reviewItems: { statement: 'Rain is salty.', answer: 'BLUFF' } },
      establishingLessonPurpose: { vocabularyTerms: { Osmosis: 'water moves', Turgor: 'firmness' } },
    },
  };
  expect(normalizeExemplarData(written)).toMatchObject({
    section1_curriculum: { learningObjectives: ['Knowledge: Name it', 'Skills: Use it'] },
    section2_resources: [{ citation: 'Textbook: Science 8' }, { citation: 'Video: Rain' }],
    section3_procedures: {
      activatingPriorKnowledge: { reviewItems: [{ prompt: 'Rain is salty.', answer: 'BLUFF' }] },
      establishingLessonPurpose: {
        vocabularyTerms: [
          { term: 'Osmosis', definition: 'water moves' },
          { term: 'Turgor', definition: 'firmness' },
        ],
      },
    },
  });
});

it('takes from a reply only the section that was asked for, and of that only what is written', () => {
  const held = {
    sectionIII: { activatingPriorKnowledge: 'Old start', makingGeneralizations: 'Old end' },
    evaluation: { formativeAssessment: 'Old test' },
  };
  // Each reply also carries an empty evaluation, which must not replace the held one.
  const renew = (section3_procedures: unknown) =>
    withNewSection(held, { section3_procedures, section4_evaluation: {} }, 'section3_procedures');
  // Titles count as no content, and neither does an empty list, so this part is as blank as `{}`.
  const titles = { activatingPriorKnowledge: { shortReviewTitle: 'Review', reviewItems: [] } };
  // Undefined tells the caller that there is nothing to store. An error message or JSON that was
  // cut off must not pass for a new section.
  for (const blank of [undefined, {}, { error: 'Busy' }, 'cut {"off', titles])
    expect(renew(blank)).toBeUndefined();

  const renewed = renew({ activatingPriorKnowledge: 'New start', makingGeneralizations: { error: 'Busy' } });
  // `makingGeneralizations` came back with an error only, while the held exemplar has text for it.
  // Both conditions are needed: a part that is empty on both sides doesn't make the result
  // partial.
  expect(renewed?.isPartial).toBe(true);
  // The new section is stored under the canonical name, which is looked up before `sectionIII`, so
  // the new start wins while the old end is carried over.
  expect(normalizeExemplarData(renewed!.exemplar)).toMatchObject({
    section3_procedures: {
      activatingPriorKnowledge: { directions: 'New start' },
      makingGeneralizations: { learnersTakeaways: 'Old end' },
    },
    section4_evaluation: { formativeAssessment: { instructions: 'Old test' } },
  });
});

it.each([
  [
    { meta: { subject: 'GMRC / Values', gradeLevel: 'Kindergarten', quarter: 'Term 2' } },
    'GMRC_/_Values_GradeKindergarten_Term_2',
  ],
  [{ cover: { subject: 'Science' } }, 'Subject_Grade10_Quarter_1'],
])('names the Word file of %j', (exemplar, name) => {
  // Names come from `meta` as held. The subject in `cover` is therefore not used, and the
  // fallbacks "Subject", 10 and "Quarter 1" apply instead of the normaliser's defaults.
  expect(exemplarNames(exemplar).fileName).toBe(`DepEd_MATATAG_Exemplar_${name}.docx`);
});

it('cuts the middle of a document beyond 12,000 characters', () => {
  // The limit is inclusive: exactly 12,000 characters stay whole.
  expect(truncateDocumentText('a'.repeat(12_000))).toHaveLength(12_000);
  // This text has 8400 + 1 + 3600 = 12,001 characters, one too many. The first 8400 and the last
  // 3600 survive on lines of their own, and the dash between them is lost.
  const [head, , tail] = truncateDocumentText(`${'a'.repeat(8400)}-${'b'.repeat(3600)}`).split('\n');
  expect([head, tail]).toEqual(['a'.repeat(8400), 'b'.repeat(3600)]);
});

it('tells images from documents', () => {
  // With an empty type the extension decides, in either case of letters. Below, "image/jpg" is
  // turned into the standard "image/jpeg".
  expect(imageTypeOf('a.JPG', '')).toBe('image/jpeg');
  expect(imageTypeOf('photo', 'image/jpg')).toBe('image/jpeg');
  expect(imageTypeOf('a.gif', 'image/gif')).toBeUndefined();
  // Without a dot, the whole name in lower case serves as the extension.
  expect(extensionOf('Notes')).toBe('.notes');
  expect(captionOf('cell_division--diagram.png')).toBe('cell division diagram');
});
