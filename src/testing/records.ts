import { type Lesson, readLesson } from '../domain/lessons/lesson';
import { readStudent, type Student } from '../domain/people/student';
import { readResult } from '../domain/results/result';
import type { Result } from '../domain/results/result-types';

/**
 * Records for pages to draw. They have every field that those of the platform have: a page may draw its records at any
 * moment, and fails at one that is only part of one.
 */
export const aLesson = (fields: Partial<Lesson>): Lesson => ({ ...readLesson(fields), ...fields });
export const aStudent = (fields: Partial<Student>): Student => ({ ...readStudent(fields), ...fields });
export const aResult = (fields: Partial<Omit<Result, 'answers'>> & { answers?: unknown }): Result =>
  Object.assign(readResult(fields), fields);
