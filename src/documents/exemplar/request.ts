import { askAi } from '../../core/api/ai-request';
import type { Row } from '../../domain/basics/wire';
import { recordOf, textOf } from '../../domain/documents/values';

/** The reply of one of the three exemplar endpoints. `failure` words a refusal that gives no reason. */
export async function askForExemplar(endpoint: string, body: object, failure: string): Promise<Row> {
  const { ok, reply, parseError } = await askAi(endpoint, body);
  const { error } = recordOf(reply);
  if (parseError || error || !ok) throw new Error(parseError || textOf(error || failure));
  return recordOf(reply);
}
