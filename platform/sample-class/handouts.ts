/*
 * Serves short printable pages that go with the sample lessons, and makes the links to them work
 * from any host. The page contents are built once, when the module loads, and `handoutPages` sets
 * the one asked for into a common frame. Lessons name these pages by path only; `handoutLinks`
 * runs after the handler that sends a lesson and puts the origin of the request in front of each
 * such path.
 */
import { Hono, type MiddlewareHandler } from 'hono';
import { html } from 'hono/html';

/**
 * What `html` returns is marked as finished markup, so one piece can be set into another without
 * being escaped again.
 */
type Markup = ReturnType<typeof html>;

/**
 * Cells are plain strings and get escaped, so markup in them would show as text. `html` joins the
 * arrays without commas. Each row needs as many cells as there are heads.
 */
const table = (heads: string[], rows: string[][]): Markup => html`<table>
  <thead><tr>${heads.map(head => html`<th scope="col">${head}</th>`)}</tr></thead>
  <tbody>${rows.map(row => html`<tr>${row.map(cell => html`<td>${cell}</td>`)}</tr>`)}</tbody>
</table>`;

/**
 * Items are escaped as in `table`, so they can hold text only.
 */
const list = (items: string[]): Markup => html`<ul>${items.map(item => html`<li>${item}</li>`)}</ul>`;

/**
 * The key is the last part of the page's address, and lessons link to it: renaming one breaks
 * those links. Without `lang` a page is declared English, which matters to screen readers and
 * hyphenation.
 */
const handouts: Record<string, { title: string; lang?: string; content: Markup }> = {
  planets: {
    title: 'The planets at a glance',
    content: html`
      <p>Four rocky planets are near the Sun. Four giants, made mostly of gas and ice, are far from it.</p>
      ${table(
        ['Planet', 'Kind', 'Kilometers across', 'One year'],
        [
          ['Mercury', 'rocky', '4,900', '88 days'],
          ['Venus', 'rocky', '12,100', '225 days'],
          ['Earth', 'rocky', '12,800', '365 days'],
          ['Mars', 'rocky', '6,800', '687 days'],
          ['Jupiter', 'gas giant', '143,000', '12 years'],
          ['Saturn', 'gas giant', '120,500', '29 years'],
          ['Uranus', 'ice giant', '51,100', '84 years'],
          ['Neptune', 'ice giant', '49,500', '165 years'],
        ],
      )}
      <p>To remember their order: <b>M</b>y <b>v</b>ery <b>e</b>ager <b>m</b>other <b>j</b>ust
        <b>s</b>erved <b>u</b>s <b>n</b>oodles.</p>`,
  },
  'emergency-bag': {
    title: 'Checklist: the family emergency bag',
    content: html`
      <p>Pack for three days. Keep the bag near the door, where everyone can reach it.</p>
      ${list([
        'Drinking water, about 4 liters a day for each person',
        'Food that keeps and needs no cooking, and a can opener',
        'Flashlight, radio and extra batteries',
        'First aid kit and the medicines that your family takes',
        'Whistle, to call for help',
        'Clothes, blanket and sturdy shoes',
        'Soap, face masks and other things for cleanliness',
        'Copies of important papers and some cash, kept dry in plastic',
        'A list of telephone numbers: family, barangay, hospital',
      ])}
      <p>When the ground shakes: <b>duck, cover and hold</b>. Near the sea, go to higher ground as soon as the
        shaking stops.</p>`,
  },
  himagsikan: {
    title: 'Talaan ng mahahalagang pangyayari',
    lang: 'fil',
    content: table(
      ['Petsa', 'Pangyayari'],
      [
        ['Hulyo 7, 1892', 'Itinatag ang Katipunan sa Maynila'],
        ['Agosto 1896', 'Pinunit ng mga Katipunero ang kanilang sedula'],
        ['Disyembre 30, 1896', 'Binaril si Jose Rizal sa Bagumbayan'],
        ['Marso 22, 1897', 'Kumbensiyon sa Tejeros'],
        ['Disyembre 1897', 'Kasunduan sa Biak-na-Bato'],
        ['Hunyo 12, 1898', 'Ipinahayag ang kalayaan sa Kawit, Cavite'],
        ['Enero 23, 1899', 'Pinasinayaan ang Unang Republika sa Malolos'],
      ],
    ),
  },
  fractions: {
    title: 'Three steps to a common denominator',
    content: html`
      <p>Fractions can be added or subtracted only when their denominators are the same.</p>
      <ol>
        <li><b>Find</b> the least common denominator. For 1/2 and 1/3 it is 6.</li>
        <li><b>Rename</b> both fractions: 1/2 = 3/6 and 1/3 = 2/6.</li>
        <li><b>Add or subtract</b> the numerators and keep the denominator: 3/6 + 2/6 = 5/6.</li>
      </ol>
      <p>At the end, write the answer in simplest form: 4/6 = 2/3.</p>`,
  },
};

/**
 * Goes into the page as a plain string, which `html` escapes: quotes, `&`, `<` or `>` in these
 * rules would reach the browser changed. The border color `#8886` is a half-transparent gray,
 * visible on both the light and the dark scheme.
 */
const style = `
  :root { color-scheme: light dark; }
  body { max-width: 42rem; margin: 0 auto; padding: 1.5rem 1rem; font: 1.0625rem/1.6 system-ui, sans-serif; }
  h1 { font-size: 1.5rem; line-height: 1.3; }
  li { margin: .5rem 0; }
  table { width: 100%; border-collapse: collapse; }
  th, td { padding: .5rem .5rem .5rem 0; border-bottom: 1px solid #8886; text-align: left; }
  @page { size: A4; margin: 2cm; }`;

/** The learning materials of the sample lessons, fit to be read on a phone and printed on A4. */
export function handoutPages(): Hono {
  return new Hono().get('/:name', c => {
    const name = c.req.param('name');
    // Looks at own keys only: a name such as `constructor` exists on every object and would
    // otherwise get past this check.
    if (!Object.hasOwn(handouts, name)) return c.notFound();
    const { title, lang = 'en', content } = handouts[name];
    return c.html(html`<!DOCTYPE html>
      <html lang="${lang}">
        <head>
          <meta charset="utf-8">
          <meta name="viewport" content="width=device-width">
          <title>${title}</title>
          <style>${style}</style>
        </head>
        <body><main><h1>${title}</h1>${content}</main></body>
      </html>`);
  });
}

/** Links to these pages are kept without a host, and completed for whoever asks for the lesson. */
export const handoutLinks: MiddlewareHandler = async (c, next) => {
  // The handler goes first, since its finished reply is what gets rewritten. Errors and replies
  // like 304 then pass unchanged.
  await next();
  // A HEAD request must tell the same length.
  if (!/^(GET|HEAD)$/.test(c.req.method) || !c.res.ok) return;
  // Reading uses up the body, so from here on the reply has to be replaced.
  const lessons = await c.res.text();
  const { origin } = new URL(c.req.url);
  // The quote in the pattern ties it to the start of a JSON string: `"/handouts/planets"` gets the
  // origin, while a path that already has a host, or stands in the middle of a text, stays as it
  // is. Passing the old reply as options keeps its status and headers.
  c.res = new Response(lessons.replaceAll('"/handouts/', `"${origin}/handouts/`), c.res);
};
