import { apiClient } from '../../core/api/client';
import { readStudent, type Student } from '../../domain/people/student';

/** The teacher's class list as it is now. */
export async function readRoster(): Promise<Student[]> {
  return (await apiClient.getStudents()).students.map(readStudent);
}

/**
 * Whether a username that is taken belongs to this very student. When a reply is lost, browsers may repeat the
 * request by themselves, and the platform refuses the second.
 */
export const isAddedAlready = async (lrn: string, name: string): Promise<boolean> =>
  (await readRoster()).find(student => student.lrn === lrn)?.name === name;
