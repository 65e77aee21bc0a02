import { JSON_TEXT, outsideCode, raised, signTable, subscript } from './html-tags';

/** Models write formulas in LaTeX, which none of our screens, slides and papers sets. */

const SIGNS = signTable(`
times × div ÷ cdot · pm ± mp ∓ ast * neq ≠ ne ≠ leq ≤ le ≤ leqslant ≤ geq ≥ ge ≥ geqslant ≥ lt < gt > approx ≈ equiv ≡
sim ~ cong ≅ propto ∝ infty ∞ circ ∘ degree ° prime ′ angle ∠ measuredangle ∠ perp ⊥ parallel ∥ triangle △ square □
Box □ odot ⊙ sum ∑ prod ∏ int ∫ partial ∂ nabla ∇ cup ∪ cap ∩ subset ⊂ subseteq ⊆ supset ⊃ supseteq ⊇ setminus ∖ in ∈ notin ∉
mid | vert | lvert | rvert | Vert ‖ lVert ‖ rVert ‖ lfloor ⌊ rfloor ⌋ lceil ⌈ rceil ⌉ langle ⟨ rangle ⟩ emptyset ∅
varnothing ∅ land ∧ lor ∨ neg ¬ forall ∀ exists ∃ therefore ∴ because ∵ to → rightarrow → longrightarrow → leftarrow ←
leftrightarrow ↔ rightleftharpoons ⇌ Rightarrow ⇒ implies ⇒ Leftrightarrow ⇔ iff ⇔ uparrow ↑ downarrow ↓ dots … ldots …
cdots … vdots ⋮ bullet • star ⋆ checkmark ✓ ell ℓ alpha α beta β gamma γ delta δ epsilon ε varepsilon ε zeta ζ eta η
theta θ kappa κ lambda λ mu μ nu ν xi ξ pi π rho ρ sigma σ tau τ phi φ varphi φ chi χ psi ψ omega ω Gamma Γ Delta Δ
Theta Θ Lambda Λ Pi Π Sigma Σ Phi Φ Psi Ψ Omega Ω`);

const COMMANDS = new Map([
  ...SIGNS,
  ['quad', ' '],
  ['qquad', ' '],
  ...'sin cos tan cot sec csc log ln lim max min'.split(' ').map(name => [name, name] as const),
  ...'left right big Big limits displaystyle rm bf'.split(' ').map(name => [name, ''] as const),
]);

/** "\frac" and "\times" in a JSON text whose writer forgot to double the backslash. */
const SWALLOWED: [RegExp, string][] = [
  [/\f(?=rac\b|orall\b)/g, '\\f'],
  [
    /\t(?=(imes|heta|riangle|frac|herefore|ilde|au)\b|ext(bf|it)?\{|an *([\\({^]|\p{L}\b|\d+(?![\w-])))/gu,
    '\\t',
  ],
  [/[\b](?=[a-z])/g, '\\b'],
  [/\r(?=ight|(ho|angle|vert|floor|ceil)\b)/g, '\\r'],
  [/\n(?=eq\b)/g, '\\n'],
];

const GROUP = String.raw`\{((?:[^{}]|\{[^{}]*\})*)\}`;
const FRACTION = new RegExp(String.raw`(?:(\d)\s*)?\\[cdt]?frac\s*(?:${GROUP}\s*${GROUP}|(\d)(\d))`, 'g');
/** "2/3x" could also be read as 2/(3x). */
const IS_FACTOR = /^(?:[\p{L}\d(^]|\\(?:sqrt|left|pi))/u;
const ROOT = new RegExp(String.raw`\\sqrt\s*(?:\[(\w+)\])?\s*(?:${GROUP}|(\w))`, 'g');
/** What they hold is set in another way, and reads the same. */
const STYLED = new RegExp(
  String.raw`\\(?:text|textbf|textit|textrm|mathrm|mathbf|mathit|mathbb|mathcal|boldsymbol|operatorname|boxed|ce|underline|[bx]?cancel|(?:cancelto|(?:over|under)set|stackrel)\s*\{[^{}]*\}|(?:over|under)brace)\s*${GROUP}`,
  'g',
);
/** What stands over a letter, and what that says over the names of points. */
const ACCENTS: Record<string, [mark: string, figure: string]> = {
  bar: ['\u0304', 'segment'],
  overline: ['\u0304', 'segment'],
  overrightarrow: ['\u20d7', 'ray'],
  overleftrightarrow: ['\u20d7', 'line'],
  vec: ['\u20d7', 'vector'],
  hat: ['\u0302', 'arc'],
  widehat: ['\u0302', 'arc'],
  tilde: ['\u0303', ''],
};
const ACCENTED = new RegExp(
  String.raw`\\(${Object.keys(ACCENTS).join('|')})(?![A-Za-z])\s*(?:${GROUP}|(\p{L}))`,
  'gu',
);
const POINTS = /^(\p{Lu}['′₀-₉]*){2,}$/u;
/** "Ray $\overrightarrow{AB}$" says already what AB is. */
const SAID_TWICE = /\b((segment|ray|line|vector|arc)s?) \2 (?=\p{Lu})/giu;

/** "x^12" is x¹2 in LaTeX, and never meant so. */
const SMALL = new RegExp(String.raw`\s*([\^_])(?:${GROUP}|\\(circ|prime|degree)\b|(\d+|[^\s{}(\\_]))`, 'g');
/** Outside a formula's marks only braces tell an exponent or index for certain: "10^{23}". */
const BRACED = new RegExp(String.raw`(?<=\S)([\^_])(?:${GROUP}|\\(circ|prime|degree)\b)`, 'g');

/** A number, a letter or a word, also with an exponent. */
const isOneTerm = (text: string) =>
  /^√?(\d[\d.,]*|Δ?\p{L}\p{M}?|\p{Lu}{2}|\p{L}{4,}( \p{L}+)*)[⁰-ₙ²³¹ᵢᵣ]*$/u.test(text);
const asTerm = (text: string) => (isOneTerm(text) ? text : `(${text})`);
/** What stands above or below a fraction's bar. A word is one term, however short. */
const termOf = (group: string) =>
  /^\s*\\text\{\p{L}+\}\s*$/u.test(group) ? plainFormula(group) : asTerm(plainFormula(group));
const ROOTS: Record<string, string> = { 3: '∛', 4: '∜' };

/** Commands and what they hold, as people write them: the blank of a question, "25°", "C(5, 2)" and "—light→". */
const WRITTEN: [RegExp, string][] = [
  [/\\underline\s*\{(?:[~\s]|\\[,;:! ]|\\q?quad|\\h?(?:space\*?|phantom)\s*\{[^{}]*\})+\}/g, '____'],
  [/\\_(?=\\_|[\s.,?!)]|$)/g, '_'],
  [/\\(?:text)?color\s*\{[^{}]*\}/g, ''],
  [/\\ang\s*\{([^{}]*)\}/g, '$1°'],
  [/\\(?:left\s*(?:\||\\[lr]?vert\b)|lvert\b)\s*/g, '|'],
  [/\s*\\(?:right\s*(?:\||\\[lr]?vert\b)|rvert\b)/g, '|'],
  [/(?<![A-Za-z.:\\])\\(sin|cos|tan|log|ln)(?=\\)/g, '$1 '],
  [/\\(?:(?:overset|stackrel)\s*\{\s*\\frown\s*\}|overarc|(?:over|wide)paren)/g, '\\widehat'],
  [/\\(?:overset|stackrel)\s*\{\s*\\(?:long)?((?:left)?right)arrow\s*\}/g, '\\over$1arrow'],
  [/(?:\s*\^\s*|(?<=\d)\s*)(?:\\circ(?![A-Za-z])|\{\s*\\circ\s*([CF]?)\s*\})/g, '°$1'],
  [/(?<=\d)\{,\}(?=\d)/g, ','],
  [/\\[td]?binom\s*\{([^{}]*)\}\s*\{([^{}]*)\}/g, 'C($1, $2)'],
  [/\\hline/g, '———\\\\'],
  [/\\Delta\s+(?=[A-Za-z])/g, 'Δ'],
  [/(?<=\\ce\s*\{[^{}]*)->/g, '→'],
  [/(?<=\\ce\s*\{[^{}]*[A-Za-z)])\d+/g, '_{$&}'],
  [new RegExp(String.raw`\\xrightarrow\s*${GROUP}`, 'g'), '—$1→'],
];

/** The digits under a bar go on for ever: "0.\overline{3}" is no 0.3. */
const REPEATING = /(?<=[.\d])\\(?:overline|bar|dot)\s*\{(\d+)\}/g;

/** The letters of "\times\text{base}" would run together into another name. */
const JOINED = /\\([A-Za-z]+)(?=\\[a-z]+\s*\{)/g;

function withAccent(
  _found: string,
  name: string,
  group: string | undefined,
  letter: string,
  at: number,
  text: string,
) {
  const inner = plainFormula(group ?? letter);
  const [mark, figure] = ACCENTS[name];
  if (figure === 'line' || (figure && POINTS.test(inner)))
    return `${/[\p{L}\d]/u.test(text[at - 1] ?? '') ? ' ' : ''}${figure} ${inner}`;
  // A complement: "(A ∪ B)′".
  if (/[∪∩]/.test(inner)) return `(${inner})′`;
  return inner.replace(/^\p{L}(?!\p{L})/u, `$&${mark}`).normalize();
}

/** The text with its fractions, roots and styled words as people write them. */
function withoutGroups(text: string): string {
  const content = WRITTEN.reduce((plain, [command, written]) => plain.replace(command, written), text)
    .replace(REPEATING, (_found, digits) => `${digits.repeat(digits.length > 1 ? 2 : 3)}…`)
    .replace(/\\begin\{cases\}.*?\\end\{cases\}/gs, rows => rows.replace(/\s*&\s*/g, ', '))
    .replace(JOINED, (found, name) => COMMANDS.get(name) ?? found);
  return content
    .replace(FRACTION, (found, whole, top, bottom, digit, below, at) => {
      const fraction = `${termOf(top ?? digit)}/${termOf(bottom ?? below)}`;
      if (whole) return /^\d+\/\d+$/.test(fraction) ? `${whole} ${fraction}` : `${whole}(${fraction})`;
      return IS_FACTOR.test(content.slice(at + found.length)) ? `(${fraction})` : fraction;
    })
    .replace(ROOT, (_found, degree = '', inner, sign) => {
      return (ROOTS[degree] ?? `${degree && raised(degree)}√`) + asTerm(plainFormula(inner ?? sign));
    })
    .replace(ACCENTED, withAccent)
    .replace(STYLED, (_found, inner) => inner.replace(/\S(?:.*\S)?/s, plainFormula));
}

/** An exponent or index: in braces, as a command, or as it stands. */
function small(_found: string, mark: string, group?: string, command = '', sign = ''): string {
  const text = group === undefined ? (COMMANDS.get(command) ?? sign) : plainFormula(group);
  if (/^[°′]$/.test(text)) return text;
  return mark === '^' ? raised(text) : subscript(text);
}

/** The inside of a formula. */
const plainFormula = (formula: string): string =>
  withoutGroups(formula)
    .replace(SMALL, small)
    // The demand "Q_d"
    .replace(/(?<=\p{Lu})_(?=\p{Ll}(?!\p{L}))/gu, '')
    .replace(/\\(begin|end)\{\w+\*?\}(\{[lcr|]+\})?|(?<!\\)&/g, '')
    .replace(/(\\[A-Za-z]+)\{/g, '$1 {')
    .replace(/(?<!\\)\{([^{},|]*)\}/g, '$1')
    .replace(/\\\\/g, '\n')
    .replace(/\\[,;:! ]/g, ' ')
    .replace(/\\([{}%$#&_|])/g, '$1')
    .replace(/\\([A-Za-z]+)/g, (_found, name) => COMMANDS.get(name) ?? name)
    .replace(/ {2,}/g, ' ')
    .trim();

/** A text around formulas. A backslash may stand in the path of a file, and "file_{name}" is the place of a name. */
const withoutCommands = (text: string): string =>
  withoutGroups(text)
    .replace(BRACED, (found, mark, group, command) =>
      /^_\{\D+$/.test(found) ? found : small(found, mark, group, command),
    )
    .replace(/(?<![A-Za-z.:\\])\\([A-Za-z]+)(?![\\A-Za-z])/g, (found, name) => COMMANDS.get(name) ?? found);

const ENVIRONMENT = /\\begin\{(\w+\*?)\}[\s\S]*?\\end\{\1\}/g;
/** "1$\frac{1}{2}$ cups" are not 11/2. */
const WHOLE_NUMBER = /\d(?=(?:\$|\\\()\s*\\[dt]?frac)/g;
const MARKED = /\$\$([\s\S]+?)\$\$|\\\[([\s\S]+?)\\\]|\\\(([\s\S]+?)\\\)/g;
/** "$5 and $10" are prices, "$A$1" is a cell, and "Price ($)" a column. */
const IN_DOLLARS = new RegExp(
  [
    String.raw`(?<![\\$\p{L}\d])\$([\p{L}\d₱\uE000\\([{|+−-](?:[^$\n]*[^\s$\\([{])?)\$(?![\p{L}\d$])`,
    // Signs of a formula in it, as in "H$_2$O". What follows it may be no name of a program's value.
    String.raw`\$([^$\n;"]*[\\^_][^$\n;"]*[^\s$\\])\$(?![\d$]|[\p{L}_]{3})`,
  ].join('|'),
  'gu',
);

/** Prices in or beside formulas: "\$5". A sign of no alphabet stands for theirs, which opens and ends no formula. */
const ESCAPED_PRICE = /\\\$(?=\d)/g;
const PRICE_SIGN = '\uE000';
const ESCAPED_PERCENT = /(?<=\d)\\%/g;

/** The text with its formulas as people write them without a formula editor: "3/4", "x²", "√16". */
export function withoutLatex(text: string): string {
  if (!/[\\$\f\t\r\n\b]|[\^_]\{/.test(text) || JSON_TEXT.test(text)) return text;
  const whole = SWALLOWED.reduce((mended, [lost, letters]) => mended.replace(lost, letters), text);
  if (!/[\\$]|[\^_]\{/.test(whole)) return text;
  return outsideCode(whole, part =>
    withoutCommands(
      part
        .replace(ESCAPED_PRICE, PRICE_SIGN)
        .replace(ESCAPED_PERCENT, '%')
        .replace(WHOLE_NUMBER, '$& ')
        .replace(MARKED, (_found, ...inner) => plainFormula(inner.slice(0, 3).find(Boolean)))
        .replace(IN_DOLLARS, (_found, plain, marked) => plainFormula(plain ?? marked))
        .replace(ENVIRONMENT, plainFormula),
    )
      .replace(SAID_TWICE, '$1 ')
      .replace(/(?<=[∠△⊙]) (?=[\p{L}\d])/gu, '')
      .replaceAll(PRICE_SIGN, '$'),
  );
}
