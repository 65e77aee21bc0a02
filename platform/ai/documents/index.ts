/*
 * Maps the name of each document tool to a function that checks the request and builds the answer,
 * and mounts one route per name. The checks run inside the answer function, so a refusal passes
 * through `aiEndpoint`, which records it as a failed use.
 */
import { Hono } from 'hono';
import { isMap } from '../../../src/domain/basics/wire';
import { SECTION_LABELS, type SectionKey } from '../../../src/domain/documents/exemplar';
import { refuse, text } from '../../body';
import type { Records, Row } from '../../records';
import { aiEndpoint } from '../endpoint';
import { SAMPLE_NOTICE } from '../usage';
import { renewSection, sampleExemplar, unpackCompetency } from './exemplar';
import { sampleLessonPlan } from './lesson-plan';
import { sampleWeeklyPlan } from './weekly-plan';

const ANSWERS: Record<string, (request: Row) => Row> = {
  'unpack-competency': request => {
    if (!text(request.competency) && !text(request.topic)) refuse(400, 'A competency or a topic is required');
    return { unpacked: unpackCompetency(request) };
  },
  'lesson-exemplar-generate': request => ({ exemplar: sampleExemplar(request) }),
  'lesson-exemplar-regenerate-section': request => {
    const section = text(request.section);
    // `Object.hasOwn` keeps inherited names such as "toString" from passing as sections. The cast
    // to `SectionKey` below relies on this check.
    if (!Object.hasOwn(SECTION_LABELS, section)) refuse(400, 'This section cannot be regenerated');
    if (!isMap(request.exemplar)) refuse(400, 'The exemplar is missing');
    return { exemplar: renewSection(request, section as SectionKey) };
  },
  'lesson-plan-generate': request => {
    if (!text(request.subject) || !text(request.topic)) refuse(400, 'A subject and a topic are required');
    return { success: true, lessonPlan: sampleLessonPlan(request) };
  },
  'sivra-weekly-generate': request => ({ success: true, data: sampleWeeklyPlan(request) }),
};

/** The lesson document generators, answered by plain rules from the teacher's own input. */
export function lessonDocuments(records: Records): Hono {
  const app = new Hono();
  for (const [tool, answer] of Object.entries(ANSWERS)) {
    // The key serves as both the path and the name in the usage records, so renaming one changes
    // both. `warning` comes after the spread and would replace a field of that name in the answer.
    app.route(
      `/${tool}`,
      aiEndpoint(records, tool, request => ({ ...answer(request), warning: SAMPLE_NOTICE })),
    );
  }
  return app;
}
