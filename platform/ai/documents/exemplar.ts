/*
 * Turns a teacher's request into a lesson exemplar by filling fixed sentences. The request is
 * first reduced to a `Lesson` of subject, topic, competency, facts and terms, and the procedures
 * and the evaluation are then written from it in one of two wordings. A full exemplar takes the
 * first wording, and renewing a section switches between the two. The standards and objectives
 * come from the same templates for a full exemplar and for an unpacked competency.
 */
import type { SectionKey } from '../../../src/domain/documents/exemplar';
import { recordOf, textOf } from '../../../src/domain/documents/values';
import { text } from '../../body';
import type { Row } from '../../records';
import { SAMPLE_NOTICE } from '../usage';
import { evaluation, type Lesson, procedures, WORDINGS } from './exemplar-sections';
import { filesOf, keyWords, phrase, shortName } from './source';

/**
 * Each value falls back to the next best: without a topic the competency names the lesson, and
 * without both the subject does. With two files of six sentences each, `facts` gets eight, but the
 * terms are drawn from the topic and the first four facts only. Words under five letters don't
 * count as terms, so the topic "Ions" without files gives `["Ions"]` through the last fallback.
 */
function lessonOf(request: Row): Lesson {
  const subject = text(request.subject) || 'the learning area';
  const topic = shortName(text(request.topic) || text(request.competency) || subject);
  const competency = phrase(request.competency) || `Explain and apply ${topic}`;
  const facts = filesOf(request.attachedFiles).flatMap(({ sentences }) => sentences.slice(0, 4));
  const terms = keyWords([topic, ...facts.slice(0, 4)], 4);
  return { subject, topic, competency, facts, terms: terms.length ? terms : [topic] };
}

const standardsOf = (aim: string) => ({
  contentStandards: `The learners demonstrate understanding of the key ideas behind “${aim}”.`,
  performanceStandards: `The learners apply “${aim}” in a task drawn from their own community.`,
});

const objectivesOf = (aim: string) => [
  `Explain “${aim}” in their own words, using at least three key terms.`,
  `Apply “${aim}” correctly in four of five practice items.`,
  `Share one way in which “${aim}” matters at home or in the community.`,
];

export function unpackCompetency(request: Row) {
  // There is no default after the topic. With both fields blank the sentences would quote nothing,
  // so the handler in index.ts refuses such a request first.
  const aim = phrase(request.competency) || phrase(request.topic);
  return {
    ...standardsOf(aim),
    unpackedTargets: [
      `Knowledge: name the terms and facts behind “${aim}”.`,
      `Skill: use them to solve a practical problem.`,
      `Transfer: judge a new case and give reasons. ${SAMPLE_NOTICE}`,
    ],
    suggestedObjectives: objectivesOf(aim),
  };
}

export function sampleExemplar(request: Row): Row {
  const lesson = lessonOf(request);
  const { subject, topic, competency } = lesson;
  const standards = standardsOf(topic);
  // The lesson number is the first number in the week: "Weeks 3-4" gives "Lesson 3", and a week
  // without digits gives "Lesson 1".
  const week = text(request.week) || 'Week 1';
  const files = filesOf(request.attachedFiles);
  return {
    meta: {
      gradeLevel: text(request.gradeLevel),
      subject,
      quarter: text(request.quarter),
      lessonNumber: `Lesson ${/\d+/.exec(week)?.[0] ?? 1}`,
      weeks: week,
      writer: SAMPLE_NOTICE,
      writerSchool: text(request.school) || 'Not named',
      validator: 'Not validated',
      validatorSchool: 'Not named',
      managementTeam: 'Not named',
      school: text(request.school),
      teacher: text(request.teacher),
      section: text(request.section),
      teachingDates: text(request.teachingDates),
      timeAllotment: text(request.timeAllotment),
      additionalNotes: text(request.additionalNotes),
    },
    section1_curriculum: {
      contentStandards: text(request.contentStandards) || standards.contentStandards,
      performanceStandards: text(request.performanceStandards) || standards.performanceStandards,
      learningCompetency: `${competency}.`,
      learningObjectives: objectivesOf(topic),
      content: {
        theme: `${subject} in everyday life`,
        topic,
        subTopics: [`Key ideas of ${topic}`, `${topic} in practice`],
        domainBehaviors: 'Domain Behaviors: knowing, applying and valuing',
        processes: 'Processes: observing, comparing, explaining and creating',
      },
      integration:
        'Language: explaining ideas in complete sentences.\nValues Education: cooperating in a group.',
    },
    section2_resources: files.length
      ? files.map(({ name }) => ({ citation: `${name} (attached by the teacher)` }))
      : [{ citation: 'No reference file was attached. List the materials that you use here.' }],
    section3_procedures: procedures(lesson, WORDINGS[0]),
    section4_evaluation: evaluation(lesson, WORDINGS[0]),
  };
}

/** The exemplar that was sent, with one section in the wording that it doesn't have. */
export function renewSection(request: Row, section: SectionKey): Row {
  const exemplar = recordOf(request.exemplar);
  const present = textOf(exemplar[section]);
  const [first, second] = WORDINGS;
  // A section that contains the review or the assessment of the second wording goes back to the
  // first. Everything else, including an empty section, gets the second, so repeated requests can
  // alternate.
  const wording = present.includes(second.review) || present.includes(second.assessment) ? first : second;
  const write = section === 'section3_procedures' ? procedures : evaluation;
  // The lesson is read from the request's own fields and not from the exemplar's `meta`, so
  // subject, topic and files must be sent along again. The spread leaves the exemplar that was
  // sent unchanged.
  return { ...exemplar, [section]: write(lessonOf(request), wording) };
}
