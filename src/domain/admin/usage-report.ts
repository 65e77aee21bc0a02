/*
 * Turns the server's usage report into complete figures for display. A figure that the report
 * lacks is worked out from the others and from PRICING, so the order of the steps matters: total
 * and allowance give the overage, that gives the cost, and dollars give pesos.
 */
import { formatHours } from '../basics/clock';
import { isMap, type Row, rowsIn, toNumber } from '../basics/wire';
import { overageOf, PRICING } from './pricing';

/** The server's report of AI usage. Any field may be missing, and a zero counts as missing. */

export function assistantFigures(report: Row) {
  const metrics: Row = isMap(report.assistantMetrics) ? report.assistantMetrics : {};
  const used = toNumber(metrics.geminiCallsToday);
  // The fallback also keeps a missing quota from becoming a division by zero in the percentage.
  const quota = toNumber(metrics.geminiQuotaToday) || PRICING.assistantRequestsPerDay;
  return {
    metrics,
    used,
    quota,
    left: toNumber(metrics.geminiRemainingToday) || Math.max(0, quota - used),
    percent: Math.min(100, (used / quota) * 100),
    recentLogs: rowsIn(metrics.recentLogs),
  };
}

export function computeFigures(report: Row) {
  const total = toNumber(report.totalNeurons);
  const allowance = toNumber(report.freeAllowance) || PRICING.freeNeuronsPerDay;
  const overage = toNumber(report.overageNeurons) || overageOf(total, allowance);
  // With 12000 neurons and no other field, the overage is 2000 and the cost 2000 × 0.000011 =
  // 0.022 USD.
  const costUsd = toNumber(report.costTodayUSD) || overage * PRICING.usdPerNeuron;
  const month: Row = report.monthSummary ?? {};
  const monthOverageUsd = toNumber(month.billableOverageUSD);
  // Without a projection from the server, the month's overage is added to the base price: 5 + 1
  // gives 6.
  const projectedUsd = toNumber(month.projectedMonthlyBillUSD) || PRICING.monthlyBaseUsd + monthOverageUsd;
  return {
    total,
    allowance,
    remaining: toNumber(report.remaining) || Math.max(0, allowance - total),
    percent: Math.min(100, (total / allowance) * 100),
    overage,
    costUsd,
    costPhp: toNumber(report.costTodayPHP) || costUsd * PRICING.phpPerUsd,
    monthOverageUsd,
    projectedUsd,
    projectedPhp: toNumber(month.projectedMonthlyBillPHP) || projectedUsd * PRICING.phpPerUsd,
    calls: toNumber(report.totalCalls),
    tokens: toNumber(report.totalInputTokens) + toNumber(report.totalOutputTokens),
  };
}

export function resetCountdown(msLeft: number): string {
  // Written as a negation so that NaN lands here too, along with zero and negative times.
  if (!(msLeft > 0)) return '00:00:00 (Resetting...)';
  // Hours don't roll over into days: 172799000 ms read "47:59:59 UTC".
  return `${formatHours(msLeft / 1000)} UTC`;
}
