import type { Row } from '../../domain/basics/wire';
import type { RestError } from './http';

/** What the page and the worker that reads its lists tell each other. */

export interface ListRequest {
  id: number;
  url: string;
  /** the field of the reply that holds the list */
  name: string;
  /** whether the address asks for some of the rows only */
  isPart: boolean;
  /** whether a list of the same length will do for the same */
  isLengthEnough: boolean;
}

export type RowKey = number | string;

export const keyOf = (row: Row): RowKey => row.id ?? row.lrn ?? '';

export function addRows(known = new Map<RowKey, Row>(), rows: Row[]): Map<RowKey, Row> {
  for (const row of rows) known.set(keyOf(row), row);
  return known;
}

/** A row that the page knows already is sent as its key alone. */
export type SentRow = Row | RowKey;

export interface ListAnswer {
  /** 0 for what is said without a request */
  id: number;
  /** absent when the list is the same as last time */
  rows?: SentRow[];
  date?: number;
  /** what came over the line for it, headers aside */
  bytes?: number;
  /** whether the platform tells, by a stamp or the length, that a list is the same, so that it needn't be sent */
  isComparable?: boolean;
  /** whether only the length was looked at, and was the same */
  isLengthOnly?: boolean;
  error?: Pick<RestError, 'message' | 'status' | 'responseData' | 'reason'>;
}
