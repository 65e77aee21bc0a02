/*
 * Checks where a student's set comes from: an earlier row first, then the stored progress, and
 * last a hash of student and lesson.
 */
import { expect, test } from 'vitest';
import { readResult } from '../results/result';
import { getStudentAssignedSet } from './assigned-set';

const student = { lrn: '123456789012' };

test('a student’s set follows from username and code', () => {
  expect(getStudentAssignedSet(student, { code: 'abc123' })).toBe('SET 6');
  expect(getStudentAssignedSet({}, {})).toBe('SET 16');
  expect(getStudentAssignedSet(null, {})).toBe('SET 1');
});

// Each step spoils one source: "B" is no set name, so progress decides; a row of lesson 8 and
// broken JSON leave the hash, again SET 6.
test('the set of an earlier attempt stays', () => {
  const science = { id: 7, code: 'abc123' };
  const row = { student_lrn: '123456789012', lesson_id: '7', assigned_set: 'SET 3' };
  const after = (fields = {}) => [readResult({ ...row, ...fields })];
  const progress = () => '{"assigned_set":"SET 4"}';
  expect(getStudentAssignedSet(student, science, after(), progress)).toBe('SET 3');
  expect(getStudentAssignedSet(student, science, after({ assigned_set: 'B' }), progress)).toBe('SET 4');
  expect(getStudentAssignedSet(student, science, after({ lesson_id: 8 }), () => '{broken')).toBe('SET 6');
});
