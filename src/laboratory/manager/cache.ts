import { teacherId } from '../../core/api/client';
import { rowsIn } from '../../domain/basics/wire';
import type { LabAssessment } from '../../domain/laboratory/assessment';
import { findTopic } from '../../domain/laboratory/catalogue';
import type { LabCode } from '../../domain/laboratory/records';
import type { ResultLists } from '../../domain/laboratory/results';
import { api, withQuery } from '../api';
import type { FormDraft } from '../assessments/form-editor';
import { signedInTeacher } from '../state';

interface TeacherLabCache extends ResultLists {
  teacher: string | null;
  /** false until a list of codes has come: an empty `codes` says nothing before that */
  hasCodes: boolean;
  assessments: LabAssessment[];
  /** grades that are typed and not saved, for which link, by access id: every load draws the rows anew */
  drafts: Map<string, { score?: string; notes?: string; link?: string }>;
  /** what is typed or ticked on the lab codes' cards and not saved, by the field's id */
  fields: Map<string, Pick<HTMLInputElement, 'value' | 'checked'>>;
  /** the assessments' forms that the teacher has opened, by lab code id: they outlast a look at another tab */
  forms: Map<string, FormDraft>;
}

const emptyCache = (teacher: string | null): TeacherLabCache => ({
  teacher,
  hasCodes: false,
  codes: [],
  access: [],
  submissions: [],
  assessmentResults: [],
  assessments: [],
  drafts: new Map(),
  fields: new Map(),
  forms: new Map(),
});

let cache = emptyCache(null);

/**
 * What the manager last loaded for the signed-in teacher. A load keeps the record that it began with, so that
 * a late reply never reaches the next teacher's.
 */
export function teacherLabCache(): TeacherLabCache {
  if (cache.teacher !== signedInTeacher()) cache = emptyCache(signedInTeacher());
  return cache;
}

/** One of the teacher's lists; null after an error status. Rejects when the request itself fails. */
export async function fetchList<Item>(path: string, field: string, query = {}): Promise<Item[] | null> {
  const { ok, data } = await api(withQuery(path, { ...query, teacher_id: await teacherId() }));
  return ok ? (rowsIn(data[field]) as Item[]) : null;
}

/** Answers whether they came; otherwise the cache keeps its codes. */
export async function fetchCodes(): Promise<boolean> {
  const target = teacherLabCache();
  const codes = await fetchList<LabCode>('/lab-codes', 'codes').catch(() => null);
  if (codes) Object.assign(target, { codes, hasCodes: true });
  return Boolean(codes);
}

export const codeOfTopic = (topicId: string): LabCode | undefined =>
  teacherLabCache().codes.find(code => code.topic_id === topicId);

export const codeLabel = ({ code, topic_id }: LabCode): string =>
  `${code} — ${findTopic(topic_id)?.title ?? topic_id}`;
