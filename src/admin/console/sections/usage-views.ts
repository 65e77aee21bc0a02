/*
 * Turns usage figures into the console's screens: the assistant's requests and tokens, the neurons
 * with their cost, and a cost simulator. Both monitors take the report they are given, have the
 * domain functions work out the figures, then write texts, a bar and table rows. The simulator
 * reads its input from sliders on the page instead. Nothing here fetches or keeps data between
 * calls, so a redraw depends only on the report or the sliders.
 */
import bolt from 'icon:bolt';
import google from 'icon:google';
import { html } from 'lit-html';
import { PRICING, rateNote, simulateCost } from '../../../domain/admin/pricing';
import { assistantFigures, computeFigures } from '../../../domain/admin/usage-report';
import { MANILA, parseStamp } from '../../../domain/basics/dates';
import { rowsIn, toNumber } from '../../../domain/basics/wire';
import { byId, field, updateElementText } from '../../../ui/elements';
import { fillTable } from '../table';

/**
 * Minimum and maximum decimals are equal, so the number of places never varies: in an English
 * locale grouped(1234.5, 1) gives 1,234.5. The separators follow the browser's locale.
 */
const grouped = (value: unknown, decimals = 0) =>
  toNumber(value).toLocaleString(undefined, {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  });
/**
 * Unlike grouped, this has no thousands separators and uses a point in every locale: fixed(1234.5,
 * 2) gives 1234.50.
 */
const fixed = (value: unknown, decimals: number) => toNumber(value).toFixed(decimals);

/**
 * The keys are element ids, so an id changed in the page must change in the callers' objects too.
 */
function writeTexts(texts: Record<string, string>): void {
  for (const [id, text] of Object.entries(texts)) updateElementText(id, text);
}

/**
 * The percentage becomes the width as it comes; any limit on it has to be set by the caller's
 * figures.
 */
function drawBar(id: string, percent: number, level: 'normal' | 'high' | 'over'): void {
  const bar = byId(id);
  bar.style.width = `${percent}%`;
  bar.dataset.level = level;
}

/**
 * The zone is fixed, so the log reads the same wherever the administrator's device is.
 */
const manilaTime = (time: number) =>
  new Date(time).toLocaleTimeString('en-US', {
    timeZone: MANILA,
    hour: '2-digit',
    minute: '2-digit',
    second: '2-digit',
  });

/**
 * Both token counts pass through toNumber before the addition, because two strings would be
 * joined: '12' and '30' would make 1230 instead of 42.
 */
function requestRow({ created_at, model, input_tokens, output_tokens }: Record<string, unknown>) {
  const time = parseStamp(created_at);
  // A missing model becomes the text 'undefined', which does not match, so it gets the bolt and
  // the label 'unknown'.
  const isGemini = String(model).includes('gemini');
  return html`
    <tr>
      <td>${time ? manilaTime(time) : '--:--:--'}</td>
      <td><span class="badge ${isGemini ? 'info' : 'indigo'}">${isGemini ? google : bolt} ${model || 'unknown'}</span></td>
      <td>${grouped(input_tokens)}</td>
      <td>${grouped(output_tokens)}</td>
      <td><strong>${grouped(toNumber(input_tokens) + toNumber(output_tokens))}</strong></td>
      <td><span class="badge ok">Success</span></td>
    </tr>
  `;
}

export function drawAssistantMonitor(report: Record<string, unknown>): void {
  const { metrics, used, quota, left, percent, recentLogs } = assistantFigures(report);
  writeTexts({
    'gemini-assistant-requests-text': `${grouped(used)} / ${grouped(quota)} requests`,
    'gemini-assistant-remaining-text': `${grouped(left)} free requests remaining today`,
    'assistant-chats-today': grouped(metrics.callsToday),
    'assistant-chats-breakdown': `Gemini Default: ${grouped(used)} | Workers: ${grouped(metrics.workersCallsToday)}`,
    'assistant-in-tokens-today': grouped(metrics.inputTokensToday),
    'assistant-out-tokens-today': grouped(metrics.outputTokensToday),
    'assistant-chats-alltime': `${grouped(metrics.callsAllTime)} chats`,
    'assistant-tokens-alltime': `${grouped(metrics.totalTokensAllTime)} tokens total`,
  });
  // Exactly 90 percent is still normal. This bar has no 'over' level.
  drawBar('gemini-assistant-bar', percent, percent > 90 ? 'high' : 'normal');
  fillTable('assistant-live-logs-tbody', recentLogs.map(requestRow), 'No AI Assistant activity recorded yet');
}

/**
 * The cost is charged on all neurons of the tool, without taking off the free allowance. A
 * negative count is raised to zero first, so it cannot show a negative cost.
 */
const toolRow = ({ tool, calls, input_tokens, output_tokens, neurons }: Record<string, unknown>) => html`
  <tr>
    <td><span class="badge info">${tool || 'unknown'}</span></td>
    <td>${grouped(calls)}</td>
    <td>${grouped(input_tokens)}</td>
    <td>${grouped(output_tokens)}</td>
    <td>${fixed(neurons, 2)}</td>
    <td>$${fixed(Math.max(0, toNumber(neurons)) * PRICING.usdPerNeuron, 4)}</td>
  </tr>
`;

const modelRow = ({ model, calls, neurons }: Record<string, unknown>) => html`
  <tr>
    <td><code>${model || 'unknown'}</code></td>
    <td>${grouped(calls)}</td>
    <td>${fixed(neurons, 2)}</td>
    <td class="soft">${rateNote(String(model))}</td>
  </tr>
`;

function dayRow({ date, calls, neurons, overage_neurons, cost_usd }: Record<string, unknown>) {
  // This one test decides the colours and both last cells, so a cost_usd that comes without
  // overage neurons is shown as $0.00.
  const isOver = toNumber(overage_neurons) > 0;
  return html`
    <tr>
      <td>${date}</td>
      <td>${grouped(calls)}</td>
      <td><strong>${fixed(neurons, 1)}</strong></td>
      <td>10,000</td>
      <td .style=${`color: var(--${isOver ? 'danger' : 'ok'})`}>${isOver ? `+${fixed(overage_neurons, 1)}` : '0'}</td>
      <td .style=${`color: var(--${isOver ? 'danger' : 'text-soft'})`}>${isOver ? `+$${fixed(cost_usd, 4)}` : '$0.00'}</td>
    </tr>
  `;
}

export function drawComputeMonitor(report: Record<string, unknown>): void {
  const figures = computeFigures(report);
  const { overage, costUsd, costPhp, percent } = figures;
  writeTexts({
    'usage-total': grouped(figures.total, 1),
    'usage-allowance': grouped(figures.allowance),
    'usage-remaining-text':
      overage > 0
        ? `${fixed(overage, 1)} neurons over free allowance (billable)`
        : `${fixed(figures.remaining, 1)} free neurons remaining today`,
    'usage-cost-today': costUsd > 0 ? `+$${fixed(costUsd, 4)}` : '$0.00',
    'usage-cost-php':
      costPhp > 0 ? `+₱${fixed(costPhp, 2)} billable today` : '₱0.00 (Covered by Free Allowance)',
    'usage-projected-bill': `$${fixed(figures.projectedUsd, 2)}`,
    'usage-projected-php': `₱${fixed(figures.projectedPhp, 2)} ($5 base + $${fixed(figures.monthOverageUsd, 2)} overage)`,
    'usage-total-calls': `${figures.calls} calls`,
    'usage-token-volume': `${grouped(figures.tokens)} tokens processed`,
  });
  // Overage is tested first, because a percentage above 75 would otherwise hide it behind 'high'.
  // Without overage, 75 is normal and 76 is high.
  drawBar('usage-bar', percent, overage > 0 ? 'over' : percent > 75 ? 'high' : 'normal');
  fillTable('ai-tools-tbody', rowsIn(report.tools).map(toolRow), 'No AI tool usage recorded today');
  fillTable('ai-models-tbody', rowsIn(report.models).map(modelRow), 'No AI model usage recorded today');
  // The rows come out in the reverse of the report's order. Reversing is done on the new array
  // from map, so the report itself stays as it was.
  fillTable(
    'ai-history-tbody',
    rowsIn(report.daily30Days).map(dayRow).reverse(),
    'No 30-day history available',
  );
}

export function runCostSimulation(): void {
  // The results are matched by position, so the names must stay in the order lessons, decks,
  // images; 'ppts' is the slider that supplies decks. Each value is also echoed beside its slider.
  const [lessons, decks, images] = ['lessons', 'ppts', 'images'].map(name => {
    const { valueAsNumber } = field(`sim-slider-${name}`);
    updateElementText(`sim-val-${name}`, valueAsNumber);
    return valueAsNumber;
  });
  const { neurons, coverage, dailyUsd, monthlyUsd, monthlyPhp } = simulateCost({ lessons, decks, images });
  writeTexts({
    'sim-res-daily-neurons': `${grouped(neurons)} neurons`,
    'sim-res-free-pct': `${coverage}%`,
    'sim-res-daily-cost': dailyUsd > 0 ? `+$${fixed(dailyUsd, 3)}/day` : '$0.00 / day',
    'sim-res-monthly-bill': `$${fixed(monthlyUsd, 2)} / mo`,
    'sim-res-monthly-php': `(₱${fixed(monthlyPhp, 2)} total)`,
  });
  // Only exactly 100 counts as fully covered: 99 gets the accent colour, and 60 already gets the
  // warning.
  const color = coverage === 100 ? 'ok' : coverage > 60 ? 'accent-strong' : 'warn';
  byId('sim-res-free-pct').style.color = `var(--${color})`;
}
