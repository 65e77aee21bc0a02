/*
 * Reports the use of the AI tools from the table `ai_usage`, in which a row without an error is an
 * answered request and any other a failed one. The SQL pieces at the top are joined into the
 * queries, so that the figures share one meaning of answered and of today. `usageReport` groups
 * the rows by tool, model and day, and adds up its totals from those groups instead of asking
 * again.
 */
import { Hono } from 'hono';
import { overageOf, PRICING } from '../../src/domain/admin/pricing';
import { isWorkersEngine } from '../../src/domain/ai';
import { DAY_MS } from '../../src/domain/basics/dates';
import type { Records, Row } from '../records';

const ANSWERED = 'FROM ai_usage WHERE error IS NULL';
/**
 * Both pieces end inside a WHERE clause, so a query can go on with AND or with what follows the
 * conditions.
 */
const ASSISTANT = `${ANSWERED} AND tool = 'ai-assistant-chat'`;
const TODAY = "date(created_at) = date('now')";
/**
 * `total` gives 0 where no row matches, while `sum` would give null.
 */
const SUMS = `count(*) AS calls, total(input_tokens) AS input_tokens, total(output_tokens) AS output_tokens,
  total(neurons) AS neurons`;

const sum = (rows: Row[], name: string) => rows.reduce((total, row) => total + Number(row[name]), 0);

function assistantMetrics(records: Records) {
  // One row for each provider. A provider that is neither of the two kinds counted below still
  // adds to `callsToday`.
  const today = records.all(`SELECT provider, ${SUMS} ${ASSISTANT} AND ${TODAY} GROUP BY provider`);
  const always = records.all(`SELECT ${SUMS} ${ASSISTANT}`);
  const callsOf = (rows: Row[]) => sum(rows, 'calls');
  return {
    geminiCallsToday: callsOf(today.filter(({ provider }) => provider === 'google-default')),
    workersCallsToday: callsOf(today.filter(({ provider }) => isWorkersEngine(provider))),
    callsToday: callsOf(today),
    inputTokensToday: sum(today, 'input_tokens'),
    outputTokensToday: sum(today, 'output_tokens'),
    callsAllTime: callsOf(always),
    totalTokensAllTime: sum(always, 'input_tokens') + sum(always, 'output_tokens'),
    recentLogs: records.all(
      `SELECT created_at, model, input_tokens, output_tokens ${ASSISTANT} ORDER BY id DESC LIMIT 20`,
    ),
  };
}

/** Quotas, what is left and the bill follow from these figures, and the page works them out. */
function usageReport(records: Records) {
  // The column goes into the SQL as text, so its type admits two fixed names.
  const todayBy = (column: 'tool' | 'model') =>
    records.all(
      `SELECT ${column}, ${SUMS} ${ANSWERED} AND ${TODAY} GROUP BY ${column} ORDER BY neurons DESC, calls DESC`,
    );
  const tools = todayBy('tool');
  // The comparison is strict, so the span is today and the 29 days before it. A day without calls
  // has no entry.
  const daily30Days = records
    .all(
      `SELECT date(created_at) AS date, ${SUMS} ${ANSWERED} AND date > date('now', '-30 days') GROUP BY date ORDER BY date`,
    )
    .map(day => {
      // The overage is taken from each day's own sum, before the bill is added up.
      const overage_neurons = overageOf(Number(day.neurons));
      return { ...day, overage_neurons, cost_usd: overage_neurons * PRICING.usdPerNeuron };
    });
  // The totals are today's, as `tools` is, while the bill spans `daily30Days`. Whole days since
  // 1970 plus one give the next UTC midnight: at 10:00 on 5 March that is 6 March, 00:00.
  return {
    totalNeurons: sum(tools, 'neurons'),
    totalCalls: sum(tools, 'calls'),
    totalInputTokens: sum(tools, 'input_tokens'),
    totalOutputTokens: sum(tools, 'output_tokens'),
    nextResetUTC: new Date((Math.floor(Date.now() / DAY_MS) + 1) * DAY_MS).toISOString(),
    monthSummary: { billableOverageUSD: sum(daily30Days, 'cost_usd') },
    tools,
    models: todayBy('model'),
    daily30Days,
    assistantMetrics: assistantMetrics(records),
  };
}

/** Sums by UTC day, as the AI services count their quotas. */
export function aiUsage(records: Records): Hono {
  const failed = `FROM ai_usage WHERE error IS NOT NULL AND ${TODAY}`;
  return new Hono()
    .get('/ai-usage', c => c.json(usageReport(records)))
    .get('/ai-errors', c =>
      c.json({
        errorsByTool: records.all(`SELECT tool, count(*) AS errors ${failed} GROUP BY tool`),
        recent: records.all(`SELECT created_at, tool, model, error ${failed} ORDER BY id DESC LIMIT 50`),
      }),
    );
}
