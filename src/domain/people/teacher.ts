/** The signed-in teacher. `id` is the integer id of the REST API, never that of the hosted auth service. */
export interface Teacher {
  id: number;
  email: string;
  name: string;
  firstName?: string;
  middleInitial?: string;
  lastName?: string;
  school?: string;
  schoolType?: string;
  /** the platform could not be asked for the real id yet, which takes its place later: the e-mail tells who it is */
  isTemporary?: boolean;
  /** of a temporary teacher: the hosted account, which the record made later names */
  supabaseId?: string | null;
}
