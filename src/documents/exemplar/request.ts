import { askAi } from '../../core/api/ai-request';
import { refusedRequest, UNREADABLE_REPLY } from '../../domain/ai-advice';
import { type Fields, recordOf, textOf } from '../../domain/documents/values';

/** The reply of one of the three exemplar endpoints. `failure` words a refusal that gives no reason. */
export async function askForExemplar(endpoint: string, body: object, failure: string): Promise<Fields> {
  const { ok, status, reply } = await askAi(endpoint, body);
  const { error } = recordOf(reply);
  if (error || !ok) throw refusedRequest(textOf(error), status, `${failure} Server error (${status})`);
  if (reply === null) throw new Error(UNREADABLE_REPLY);
  return recordOf(reply);
}
