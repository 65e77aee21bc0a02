/*
 * Takes the kilobytes that two document pages load before the network falls quiet, then the time
 * and memory of a Word export. The export works on an exemplar that is fetched from the platform,
 * lengthened here and handed to the page in place of the generator's answer. The three
 * measurements run one after another, each on a page of its own.
 */
import { readFileSync } from 'node:fs';
import JSZip from 'jszip';
import { slowPage } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';
import { measureExport } from '../memory.ts';

async function bytesUntilUsable({ browser, platform }: Bench, name: string): Promise<Figure> {
  const { page, receivedKb } = await slowPage(browser, { serviceWorkers: 'block' });
  await page.goto(`${platform.url}/${name}`, { waitUntil: 'networkidle' });
  // Read before the context closes, as soon as the page has made no request for half a second.
  const value = receivedKb();
  await page.context().close();
  return [`kB until ${name} can be used`, value, 101, 60];
}

/** The platform's sample is half as long as what a model writes; more questions bring it to sixteen pages. */
async function longExemplar(url: string): Promise<unknown> {
  const body = JSON.stringify({ gradeLevel: 'Grade 8', subject: 'Science', topic: 'Earthquakes and faults' });
  const { exemplar } = await (
    await fetch(`${url}/api/lesson-exemplar-generate`, { method: 'POST', body })
  ).json();
  const assessment = exemplar.section4_evaluation.formativeAssessment;
  // Joins fourteen copies of the same list, so 5 questions would become 70. The exemplar itself is
  // changed, and that is what the caller gets.
  assessment.multipleChoiceQuestions = Array(14).fill(assessment.multipleChoiceQuestions).flat();
  return exemplar;
}

async function wordExport({ browser, platform }: Bench): Promise<Figure[]> {
  const page = await browser.newPage({ serviceWorkers: 'block' });
  const exemplar = await longExemplar(platform.url);
  // Must stand before the button is pressed. The exemplar was fetched from Node, outside the page,
  // so this route did not catch that request. The worker is blocked because requests that it makes
  // can pass by a page's routes.
  await page.route('**/api/lesson-exemplar-generate', route => route.fulfill({ json: { exemplar } }));
  await page.goto(`${platform.url}/lesson-exemplar`, { waitUntil: 'networkidle' });
  await page.selectOption('#grade-level', 'Grade 8');
  await page.fill('#topic', 'Earthquakes and faults');
  await page.click('#generate-btn');
  await page.waitForSelector('.exemplar-container');

  // Handed over unpressed, so that measureExport can read the memory and start its clock first.
  const press = () => page.click('#export-word-btn');
  const { file, seconds, megabytes } = await measureExport(browser, page, press);
  // A Word file is a zip archive, and its PNG entries are counted as pages. None at all means that
  // the pages were not drawn as pictures, and the figures would then describe another kind of
  // export.
  const pages = (await JSZip.loadAsync(readFileSync(await file.path()))).file(/\.png$/).length;
  if (!pages) throw new Error('The export fell back to markup');
  return [
    [`* seconds for an exemplar's Word file of ${pages} pages`, seconds, 20, 8],
    ['* MB that this export adds at its peak', megabytes, 500, 250],
  ];
}

export const measure = async (bench: Bench): Promise<Figure[]> => [
  await bytesUntilUsable(bench, 'lesson-exemplar'),
  await bytesUntilUsable(bench, 'sivra-lesson-plan'),
  ...(await wordExport(bench)),
];
