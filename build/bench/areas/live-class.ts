import type { Bench, Figure } from '../figure.ts';
import { measureLiveClass } from '../live-class.ts';
import { fill } from '../records.ts';

/** Some two school years. */
const EARLIER_RESULTS = Number(process.env.BENCH_RESULTS ?? 5000);

/** What the platform tells of a list without sending it: its `stamp`, only its `length`, or `nothing`. */
const TOLD = process.env.BENCH_LISTS ?? 'stamp';

const TARGETS: Record<string, [must: number, aim: number]> = {
  'MB an hour over the line while 40 students answer': [60, 15],
  'seconds until a student’s next step is seen': [6, 4],
  'seconds until the first start in a lesson is seen': [15, 15],
};

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  const records = await fill(platform.url, EARLIER_RESULTS);
  const switches = { unstamped: TOLD !== 'stamp', unmeasured: TOLD === 'nothing' };
  await fetch(`${platform.url}/test/switches`, { method: 'POST', body: JSON.stringify(switches) });
  const figures = await measureLiveClass(browser, platform.url, records, EARLIER_RESULTS);
  return Object.entries(figures).map(([name, value]) => {
    const [must, aim] = TARGETS[name] ?? [];
    return { name, value, must, aim };
  });
}
