import { isWorkersEngine } from '../../src/domain/ai';
import type { Records } from '../records';

/** The local platform has no model. Every answer says so in its own text. */
export const SAMPLE_NOTICE = 'Sample made without a language model.';

/** What Workers AI charges. */
const NEURONS = { inputToken: 26_700 / 1e6, outputToken: 204_800 / 1e6, picture: 43.2 };

export interface Usage {
  /** the endpoint */
  tool: string;
  provider: string;
  /** the texts are measured, never kept */
  input: string;
  output: string;
  isPicture?: boolean;
  /** why the request was refused */
  error?: string;
}

const tokensOf = (text: string) => Math.ceil(text.length / 4);

/** Notes one AI request for the administrator's report, and answers the neurons that it cost. */
export function recordUsage(
  records: Records,
  { tool, provider, input, output, isPicture, error }: Usage,
): number {
  const tokens = { input_tokens: tokensOf(input), output_tokens: tokensOf(output) };
  const cost = isPicture
    ? NEURONS.picture
    : tokens.input_tokens * NEURONS.inputToken + tokens.output_tokens * NEURONS.outputToken;
  const neurons = isWorkersEngine(provider) && !error ? cost : 0;
  const created_at = new Date().toISOString();
  records.insert('ai_usage', {
    created_at,
    tool,
    provider,
    model: 'sample',
    ...tokens,
    neurons,
    error: error ?? null,
  });
  return neurons;
}
