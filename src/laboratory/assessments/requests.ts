import { type LabAssessment, readAssessment } from '../../domain/laboratory/assessment';
import type { Id } from '../../domain/laboratory/records';
import { api, withQuery } from '../api';

/** Null when the code has none, undefined after an error status. Rejects when the request itself fails. */
export async function fetchAssessment(labCodeId: Id): Promise<LabAssessment | null | undefined> {
  const { ok, data } = await api(withQuery('/lab-assessments', { lab_code_id: labCodeId }));
  return ok ? readAssessment(data.assessment) : undefined;
}
