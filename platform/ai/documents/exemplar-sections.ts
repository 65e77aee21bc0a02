/*
 * Writes the procedures and the evaluation of a lesson exemplar from fixed sentences, into which
 * the lesson's topic, competency, facts and terms are set. `procedures` and `evaluation` are the
 * ways in; both take a `Lesson` and one of the `WORDINGS`, so that the parts of a section agree on
 * the team and the product. Nothing is kept here between calls: a section reads differently only
 * when it is given another wording. Where the facts run out, stock sentences take their place.
 */
import type { Row } from '../../records';
import { studyQuestions } from './study-questions';

/**
 * What the sentences are built from. The competency is set before a full stop, so it should come
 * without one, while each fact stands alone as a whole sentence.
 */
export interface Lesson {
  subject: string;
  topic: string;
  competency: string;
  /** sentences of the attached files */
  facts: string[];
  /**
   * Lower case is required: a term is sought in the lower-case form of each fact, so `Cone` would
   * never be found.
   */
  terms: string[];
}

/** Two ways to run the lesson, so that a renewed section reads differently. */
export const WORDINGS = [
  {
    round: 0,
    review: '1. Short Review: FACT OR BLUFF',
    signal: 'say FACT if it is true and BLUFF if it is not',
    purpose: '1. Lesson Purpose: DISCOVERY BOXES',
    team: 'groups of four',
    output: 'poster',
    assessment: '1. Formative Assessment: COACH YOUR PEER',
  },
  {
    round: 1,
    review: '1. Short Review: STAND UP FOR THE FACTS',
    signal: 'stand up for a FACT and stay seated for a BLUFF',
    purpose: '1. Lesson Purpose: CLUE STATIONS',
    team: 'pairs',
    output: 'two-minute talk',
    assessment: '1. Formative Assessment: TWO STARS AND A WISH',
  },
];
/**
 * Taken from the list, so that a field added to both entries reaches the builders without a second
 * declaration.
 */
type Wording = (typeof WORDINGS)[number];

function activatingPriorKnowledge({ subject, topic, competency, facts }: Lesson, wording: Wording): Row {
  // `round` moves the window of two facts: round 0 takes the first and second, round 1 the second
  // and third. With fewer facts `slice` returns what there is, even nothing, and the competency
  // still gives one statement.
  const statements = [
    ...facts.slice(wording.round, wording.round + 2),
    `This week’s competency is: ${competency}.`,
  ];
  // The facts and the competency are taken as true and answered FACT. The sentence after them is
  // the one BLUFF, without which the same answer would fit throughout. In round 0 two facts make
  // five items, and none makes three.
  const items = [
    ...statements.map(prompt => ({ prompt, label: 'Knowledge', answer: 'FACT' })),
    { prompt: `“${topic}” has no use outside the classroom.`, label: 'Application', answer: 'BLUFF' },
    { prompt: `“${topic}” is studied in ${subject}.`, label: 'Knowledge', answer: 'FACT' },
  ];
  // The numbers are given to the finished list, so they run from 1 without gaps however many facts
  // there were. `signal` completes the sentence in `directions` and has to read well after "The
  // learners".
  return {
    shortReviewTitle: wording.review,
    dayHeader: 'DAY 1',
    directions: `Read each statement aloud. The learners ${wording.signal}.`,
    reviewItems: items.map((item, position) => ({ number: position + 1, ...item })),
    processingQuestions: [
      'Which statement was hardest to judge, and why?',
      `What do you already know about ${topic}?`,
    ],
    notesToTeachers: 'Allow five minutes.\nNote the misconceptions and return to them on the last day.',
  };
}

/**
 * The terms serve twice, as clues in the first box and as the vocabulary. Each takes as its
 * example the first fact that contains it, even inside a longer word: `cone` finds "Mayon has a
 * nearly perfect cone." If no fact does, a stock sentence is used. With no terms both lists would
 * be empty, which documents.test.ts doesn't allow, so the caller has to supply at least one.
 */
const establishingLessonPurpose = ({ topic, facts, terms }: Lesson, wording: Wording): Row => ({
  lessonPurposeTitle: wording.purpose,
  mechanics: `In ${wording.team}, the learners read the clues and guess what the lesson is about.`,
  activityCluesOrBoxes: [
    { boxName: 'Words', items: terms },
    { boxName: 'Places', items: ['at home', 'in school', 'in the barangay'] },
    { boxName: 'Actions', items: ['observe', 'compare', 'explain'] },
    { boxName: 'Questions', items: ['What is it?', 'Why does it matter?'] },
  ],
  processingQuestions: ['What do the clues have in common?', `Why is ${topic} worth learning?`],
  unlockingVocabularyTitle: '2. Unlocking Content Vocabulary: WORD EXPLORER',
  unlockingMechanics: 'The learners look up each word and use it in a sentence of their own.',
  vocabularyTerms: terms.map(term => ({
    term,
    definition: 'A key word of this lesson. Agree on its meaning with the class.',
    sentenceExample:
      facts.find(fact => fact.toLowerCase().includes(term)) ?? `Today we use the word ${term}.`,
  })),
  notesToTeachers: 'Prepare the clues on cards. Accept every guess that comes with a reason.',
});

/**
 * The three steps take the first three facts whatever the wording, and each falls back by itself:
 * with one fact, Observe shows it while Compare and Explain keep their stock sentences. The pairs
 * are turned into numbered objects afterwards. Just `team` and `output` change with the wording
 * here. Later texts speak of "the three steps", so a step added or dropped has to be matched
 * there.
 */
const developingUnderstanding = ({ topic, competency, facts }: Lesson, { team, output }: Wording): Row => ({
  subTopicTitle: `Sub-topic 1: Key ideas of ${topic}`,
  explicitation: {
    inquiryPrompts: [
      `What is meant by ${topic}?`,
      'Where have you met it before?',
      'How could you show it to a younger learner?',
    ],
    summaryRoadmap: 'We move from the key ideas to a worked example, and then to a task of our own.',
    notesToTeachers: 'Give the learners time to think before you call on them.',
  },
  workedExample: {
    title: `1. Worked Example: ${topic}, step by step`,
    overview: `Model the competency while thinking aloud: ${competency}.`,
    breakdownItems: [
      ['Observe', facts[0] ?? `Show one clear example of ${topic} and describe it together.`],
      ['Compare', facts[1] ?? 'Set a second example beside it and list what is alike and what differs.'],
      ['Explain', facts[2] ?? 'State the main idea in one sentence and test it on both examples.'],
    ].map(([title, dutiesOrPrinciples], position) => ({ number: position + 1, title, dutiesOrPrinciples })),
    sampleOrganizer: {
      title: 'Sample SWOT analysis',
      description: `How ready is our class for ${topic}?`,
      rows: [
        { category: 'Strengths', content: 'What we already know and can do.' },
        { category: 'Weaknesses', content: 'The terms and steps that still confuse us.' },
        { category: 'Opportunities', content: 'People and materials that can help us.' },
        { category: 'Threats', content: 'Habits and wrong ideas that hold us back.' },
      ],
    },
    notesToTeachers: 'Leave the steps on the board during the activity.',
  },
  lessonActivity: {
    title: '2. Lesson Activity 1: Guided Application Task',
    instructions: `In ${team}, follow the three steps with a new example and complete your own organizer.`,
    notesToTeachers: 'Visit first the learners who hesitated during the review.',
  },
  day2Progression: {
    subTopicTitle: `Sub-topic 2: ${topic} in practice`,
    explicitationGuide: 'Recall the three steps, then ask where they could help at home or in the community.',
    workedExampleModel: 'Choose a situation, set a goal, list the steps, and decide how to check the result.',
    processingQuestions: ['Which step needs the most care?', 'How will you know that your plan worked?'],
    day2Activity: `In ${team}, prepare a ${output} that applies ${topic} to a situation in your community.`,
    notesToTeachers: 'Show the assessment criteria before the learners begin.',
  },
  notesToTeachers: 'Spread the two sub-topics over two days.',
});

/**
 * Puts the parts in the order of teaching, from DAY 1 to the last day, and gives them one wording,
 * so that the class is told to work in the same teams throughout.
 */
export const procedures = (lesson: Lesson, wording: Wording): Row => ({
  activatingPriorKnowledge: activatingPriorKnowledge(lesson, wording),
  establishingLessonPurpose: establishingLessonPurpose(lesson, wording),
  developingUnderstanding: developingUnderstanding(lesson, wording),
  makingGeneralizations: {
    dayHeader: 'DAY 4 / LAST DAY',
    learnersTakeaways: `In ${wording.team}, the learners sum up ${lesson.topic} in three sentences.`,
    reflectionOnLearning: ['I learned that …', 'I am still unsure about …', 'I will use this when …'],
    notesToTeachers: 'Collect the reflections before the class ends.',
  },
});

/**
 * Prompts for the teacher to answer after the lesson. `area` has to be a plural noun, as in "Note
 * which strategies worked well."
 */
const remark = (area: string) => ({
  effectivePractices: `Note which ${area} worked well.`,
  problemsEncountered: `Note which ${area} to change.`,
});

/**
 * The learners rate the `output` that `day2Activity` asks for, which fits when both sections are
 * given the same wording. `round` goes on to `studyQuestions`, so the questions can change along
 * with the titles. Options and answer take their letters from the same string: an `answer` of 2
 * becomes C, and the third option begins with "C.", so the key points to the right one. The string
 * has four letters, so a question may have four options at most.
 */
export const evaluation = ({ topic }: Lesson, { assessment, team, output, round }: Wording): Row => ({
  formativeAssessment: {
    title: assessment,
    instructions: `In ${team}, the learners rate each other’s ${output} by the criteria and then answer the questions alone.`,
    criteria: [
      `Explains ${topic} accurately`,
      'Uses the key words correctly',
      'Gives an example from daily life',
    ],
    multipleChoiceQuestions: studyQuestions(topic, round).map(({ question, options, answer, rationale }) => ({
      question,
      options: options.map((option, position) => `${'ABCD'[position]}. ${option}`),
      answer: 'ABCD'[answer],
      rationale,
    })),
    notesToTeachers: 'Teach again what fewer than three quarters of the class answered correctly.',
  },
  teacherRemarks: {
    strategiesExplored: remark('strategies'),
    materialsUsed: remark('materials'),
    learnerEngagement: remark('groupings'),
    others: remark('routines'),
    notesToTeachers: 'Complete this table after the lesson.',
  },
  teacherReflection: {
    principlesBehindTeaching:
      'The lesson moves from what the learners know to guided and then independent work.',
    students: `The learners work in ${team} and assess one another.`,
    waysForward: `Use the results to choose what to review about ${topic}.`,
    notesToTeachers: 'Bring these notes to the next LAC session.',
  },
});
