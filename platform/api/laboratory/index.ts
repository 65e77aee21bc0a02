/*
 * Joins the six laboratory routers into one app under their own paths. They all get the same
 * records, so what one of them writes, the others can read.
 */
import { Hono } from 'hono';
import type { Records } from '../../records';
import { labAccess, labProgress } from './access';
import { labAssessmentResults, labAssessments } from './assessments';
import { labCodes } from './codes';
import { labSubmissions } from './submissions';

export const laboratory = (records: Records): Hono =>
  new Hono()
    .route('/lab-codes', labCodes(records))
    .route('/lab-access', labAccess(records))
    .route('/lab-progress', labProgress(records))
    .route('/lab-submissions', labSubmissions(records))
    .route('/lab-assessments', labAssessments(records))
    .route('/lab-assessment-results', labAssessmentResults(records));
