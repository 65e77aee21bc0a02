import { hideLoading, showLoading } from './busy';

/** Says what the page waits for: on a weak connection, a press that shows nothing is pressed again. */
export async function whileBusy<Outcome>(text: string, work: Promise<Outcome>): Promise<Outcome> {
  showLoading(text);
  return work.finally(hideLoading);
}
