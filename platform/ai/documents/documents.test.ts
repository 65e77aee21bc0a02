/*
 * Asks the document generators for plans and exemplars and checks that each document is marked as
 * a sample, keeps to the attached files and holds no key. The requests go to the Hono app directly
 * and share one temporary database, so the count of usage rows depends on the order of the tests.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { normalizeExemplarData } from '../../../src/domain/documents/exemplar';
import { Records } from '../../records';
import { SAMPLE_NOTICE } from '../usage';
import { lessonDocuments } from '.';

const folder = mkdtempSync(join(tmpdir(), 'ovrana-'));
const records = new Records(folder);

afterAll(() => {
  records.db.close();
  rmSync(folder, { recursive: true });
});

function post(endpoint: string, request: object) {
  // The key goes with every request, so that a test can look for it in what comes back. Fields of
  // `request` come last and override the defaults.
  const body = JSON.stringify({ subject: 'Science', topic: 'Volcanoes', apiKey: 'secret', ...request });
  // Counted in bytes, because an exemplar sent back holds characters such as curly quotes, which
  // take more than one.
  const headers = { 'Content-Length': `${Buffer.byteLength(body)}` };
  return lessonDocuments(records).request(`/${endpoint}`, { method: 'POST', body, headers });
}

const ask = async (endpoint: string, request = {}) => (await post(endpoint, request)).json();

it.each(['unpack-competency', 'lesson-exemplar-generate', 'lesson-plan-generate', 'sivra-weekly-generate'])(
  '%s says inside its document that it is a sample, and its use is recorded',
  async tool => {
    // The warning is taken off first, so that the notice has to be found in the document itself.
    const { warning, ...document } = await ask(tool);
    expect(warning).toBe(SAMPLE_NOTICE);
    expect(JSON.stringify(document)).toContain(SAMPLE_NOTICE);
    const usage = records.all('SELECT * FROM ai_usage WHERE tool = ?', tool);
    // One row, as no earlier test has used the tool; a test placed above that asks for it would
    // break this.
    expect(usage).toHaveLength(1);
    expect(JSON.stringify([document, usage])).not.toContain('secret');
  },
);

it('fills every field of an exemplar’s sections, and cites only the attached files', async () => {
  // One sentence worth using, behind a page mark and a school heading that must not get into the
  // text.
  const attachedFiles = [
    {
      name: 'mayon.pdf',
      content: '[Page 1]\nPaaralan: Mataas na Paaralan ng Daraga\nMayon has a nearly perfect cone.',
    },
  ];
  const { exemplar } = await ask('lesson-exemplar-generate', { attachedFiles });
  const { meta: _meta, ...sections } = normalizeExemplarData(exemplar);
  // Looks in the JSON for empty strings, lists and objects, and for the page mark and the heading.
  // `meta` is set aside above, so this demand covers the sections alone.
  expect(JSON.stringify(sections)).not.toMatch(/:(""|\[\]|\{\})|\[Page|Paaralan/);
  expect(JSON.stringify(sections.section3_procedures)).toContain('Mayon has a nearly perfect cone.');
  expect(sections.section2_resources).toEqual([{ citation: 'mayon.pdf (attached by the teacher)' }]);
});

it.each(['section3_procedures', 'section4_evaluation'])(
  'renews %s each time, and nothing else',
  async section => {
    let { exemplar } = await ask('lesson-exemplar-generate');
    // An edit in another section has to survive the renewal.
    exemplar.section1_curriculum.integration = 'Edited';
    // Twice, because there are two wordings: the second renewal has to change the section again,
    // not repeat the first.
    for (let time = 0; time < 2; time++) {
      const { exemplar: renewed } = await ask('lesson-exemplar-regenerate-section', { exemplar, section });
      expect(renewed[section]).not.toEqual(exemplar[section]);
      // With the renewed section blanked on both sides, the rest must be equal.
      expect({ ...renewed, [section]: null }).toEqual({ ...exemplar, [section]: null });
      exemplar = renewed;
    }
  },
);

it('refuses an unknown section', async () => {
  // An inherited name, which a plain lookup among the sections would find.
  expect(
    (await post('lesson-exemplar-regenerate-section', { exemplar: {}, section: 'constructor' })).status,
  ).toBe(400);
});
