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

/** Several patterns as one, so that each can have its own example. */
const oneOf = (...patterns: RegExp[]): string => `(?:${patterns.map(({ source }) => source).join('|')})`;

/** The rest of commands that begin with "\t", where that was read as a tab. */
const REST_OF_T_COMMAND = oneOf(
  /(?:imes|heta|riangle|frac|herefore|ilde|au)\b/,
  // "\text{", "\textbf{"
  /ext(?:bf|it)?\{/,
  // "\tan x", "\tan(x)" and "\tan 45", but not a tab before "an apple"
  /an *(?:[\\({^]|\p{L}\b|\d+(?![\w-]))/u,
);

/** "\frac" and "\times" in a JSON text whose writer forgot to double the backslash. */
const LOST_BACKSLASHES: [RegExp, string][] = [
  [/\f(?=rac\b|orall\b)/g, '\\f'],
  [new RegExp(`\t(?=${REST_OF_T_COMMAND})`, 'gu'), '\\t'],
  // "\begin", "\beta"
  [/[\b](?=[a-z])/g, '\\b'],
  // "\right", "\rho"
  [/\r(?=ight|(ho|angle|vert|floor|ceil)\b)/g, '\\r'],
  [/\n(?=eq\b)/g, '\\n'],
];

/** What stands in braces, which can hold other braces: "{x^{2}}". */
const GROUP = String.raw`\{((?:[^{}]|\{[^{}]*\})*)\}`;

/** "\frac{3}{4}", "1\frac{3}{4}" and "\dfrac34" */
const FRACTION = new RegExp(String.raw`(?:(\d)\s*)?\\[cdt]?frac\s*(?:${GROUP}\s*${GROUP}|(\d)(\d))`, 'g');
/** What makes a factor of the fraction before it: "2/3x" could also be read as 2/(3x). */
const FACTOR = /^(?:[\p{L}\d(^]|\\(?:sqrt|left|pi))/u;

/** "\sqrt{16}", "\sqrt[3]{8}" and "\sqrt2" */
const ROOT = new RegExp(String.raw`\\sqrt\s*(?:\[(\w+)\])?\s*(?:${GROUP}|(\w))`, 'g');
const ROOT_SIGNS: Record<string, string> = { 3: '∛', 4: '∜' };

/** Commands that set their text in another way, which reads the same: "\textbf{base}" */
const STYLE = oneOf(
  /text|textbf|textit|textrm|mathrm|mathbf|mathit|mathbb|mathcal|boldsymbol|operatorname|boxed|ce|underline/,
  /[bx]?cancel|(?:over|under)brace/,
  // The first braces hold what stands above: "\cancelto{0}{x}", "\overset{?}{=}".
  /(?:cancelto|(?:over|under)set|stackrel)\s*\{[^{}]*\}/,
);
const STYLED_TEXT = new RegExp(String.raw`\\${STYLE}\s*${GROUP}`, 'g');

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
/** "\bar{x}", "\bar x" and "\overline{AB}" */
const ACCENTED_TEXT = new RegExp(
  String.raw`\\(${Object.keys(ACCENTS).join('|')})(?![A-Za-z])\s*(?:${GROUP}|(\p{L}))`,
  'gu',
);
/** "AB", "A′B′" */
const POINTS = /^(\p{Lu}['′₀-₉]*){2,}$/u;
/** "Ray $\overrightarrow{AB}$" says already what AB is, and would read "Ray ray AB". */
const REPEATED_FIGURE = /\b((segment|ray|line|vector|arc)s?) \2 (?=\p{Lu})/giu;

/** What belongs to "^" or "_" for certain: "^{23}", "^\circ" */
const GROUP_OR_SIGN = String.raw`${GROUP}|\\(circ|prime|degree)\b`;
/** "x^{2}", "x^2" and "a_n". In LaTeX, "x^12" is x¹2, which nobody means. */
const EXPONENT_OR_INDEX = new RegExp(String.raw`\s*([\^_])(?:${GROUP_OR_SIGN}|(\d+|[^\s{}(\\_]))`, 'g');
/** The same outside a formula's marks, where "a_n" may be a name: "10^{23}". */
const BRACED_EXPONENT_OR_INDEX = new RegExp(String.raw`(?<=\S)([\^_])(?:${GROUP_OR_SIGN})`, 'g');

/** A term that needs no brackets above or below a fraction's bar, also with an exponent. */
const ONE_TERM = new RegExp(
  `^√?${oneOf(
    // "1,250.5"
    /\d[\d.,]*/,
    // "x", "x̄", "Δy"
    /Δ?\p{L}\p{M}?/u,
    // the segment "AB"
    /\p{Lu}{2}/u,
    // "distance", "time in hours"
    /\p{L}{4,}(?: \p{L}+)*/u,
  )}[⁰-ₙ²³¹ᵢᵣ]*$`,
  'u',
);
const asTerm = (text: string) => (ONE_TERM.test(text) ? text : `(${text})`);
/** What stands above or below a fraction's bar. A word is one term, however short. */
const termOf = (group: string) =>
  /^\s*\\text\{\p{L}+\}\s*$/u.test(group) ? plainFormula(group) : asTerm(plainFormula(group));

/** Space in a formula: "~", "\,", "\quad", "\hspace{1cm}", "\phantom{xx}" */
const SPACE = oneOf(/[~\s]/, /\\[,;:! ]/, /\\q?quad/, /\\h?(?:space\*?|phantom)\s*\{[^{}]*\}/);

/** Commands as people write them. The order counts: later rows and patterns read what the earlier ones have written. */
const COMMANDS_IN_WORDS: [RegExp, string][] = [
  // the blank of a question: "\underline{\hspace{1cm}}"
  [new RegExp(String.raw`\\underline\s*\{${SPACE}+\}`, 'g'), '____'],
  // the same as "\_\_\_\_"
  [/\\_(?=\\_|[\s.,?!)]|$)/g, '_'],
  // "\textcolor{red}{x}"
  [/\\(?:text)?color\s*\{[^{}]*\}/g, ''],
  // "\ang{45}"
  [/\\ang\s*\{([^{}]*)\}/g, '$1°'],
  // "\left| -7 \right|", "\lvert -7 \rvert"
  [/\\(?:left\s*(?:\||\\[lr]?vert\b)|lvert\b)\s*/g, '|'],
  [/\s*\\(?:right\s*(?:\||\\[lr]?vert\b)|rvert\b)/g, '|'],
  // "\cos\theta"
  [/(?<![A-Za-z.:\\])\\(sin|cos|tan|log|ln)(?=\\)/g, '$1 '],
  // the arc "\overset{\frown}{AB}"
  [/\\(?:(?:overset|stackrel)\s*\{\s*\\frown\s*\}|overarc|(?:over|wide)paren)/g, '\\widehat'],
  // the line "\overset{\longleftrightarrow}{AB}"
  [/\\(?:overset|stackrel)\s*\{\s*\\(?:long)?((?:left)?right)arrow\s*\}/g, '\\over$1arrow'],
  // "90^\circ", "90\circ", "37^{\circ C}"
  [/(?:\s*\^\s*|(?<=\d)\s*)(?:\\circ(?![A-Za-z])|\{\s*\\circ\s*([CF]?)\s*\})/g, '°$1'],
  // "1{,}500"
  [/(?<=\d)\{,\}(?=\d)/g, ','],
  // "\binom{5}{2}"
  [/\\[td]?binom\s*\{([^{}]*)\}\s*\{([^{}]*)\}/g, 'C($1, $2)'],
  [/\\hline/g, '———\\\\'],
  // "\Delta y"
  [/\\Delta\s+(?=[A-Za-z])/g, 'Δ'],
  // chemistry: "\ce{2H2 + O2 -> 2H2O}"
  [/->(?<=\\ce\s*\{[^{}]*)/g, '→'],
  [/(?<=[A-Za-z)])\d+(?<=\\ce\s*\{[^{}]*)/g, '_{$&}'],
  // "\xrightarrow{\text{light}}"
  [new RegExp(String.raw`\\xrightarrow\s*${GROUP}`, 'g'), '—$1→'],
];

/** The digits under a bar go on for ever: "0.\overline{3}" is no 0.3. */
const REPEATING_DIGITS = /(?<=[.\d])\\(?:overline|bar|dot)\s*\{(\d+)\}/g;

/** The letters of "\times\text{base}" would run together into another name. */
const COMMAND_BEFORE_GROUP = /\\([A-Za-z]+)(?=\\[a-z]+\s*\{)/g;

/** A bar over "AB" is a segment, one over "A ∪ B" its complement, and one over "x" stays a bar. */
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
  if (/[∪∩]/.test(inner)) return `(${inner})′`;
  return inner.replace(/^\p{L}(?!\p{L})/u, `$&${mark}`).normalize();
}

/** The text with its fractions, roots and styled words as people write them. */
function withGroupsWritten(text: string): string {
  const content = COMMANDS_IN_WORDS.reduce((plain, [command, words]) => plain.replace(command, words), text)
    .replace(REPEATING_DIGITS, (_found, digits) => `${digits.repeat(digits.length > 1 ? 2 : 3)}…`)
    // "x & x>0" in a row of cases
    .replace(/\\begin\{cases\}.*?\\end\{cases\}/gs, rows => rows.replace(/\s*&\s*/g, ', '))
    .replace(COMMAND_BEFORE_GROUP, (found, name) => COMMANDS.get(name) ?? found);
  return content
    .replace(FRACTION, (found, whole, top, bottom, digit, below, at) => {
      const fraction = `${termOf(top ?? digit)}/${termOf(bottom ?? below)}`;
      if (whole) return /^\d+\/\d+$/.test(fraction) ? `${whole} ${fraction}` : `${whole}(${fraction})`;
      return FACTOR.test(content.slice(at + found.length)) ? `(${fraction})` : fraction;
    })
    .replace(ROOT, (_found, degree = '', inner, sign) => {
      return (ROOT_SIGNS[degree] ?? `${degree && raised(degree)}√`) + asTerm(plainFormula(inner ?? sign));
    })
    .replace(ACCENTED_TEXT, withAccent)
    .replace(STYLED_TEXT, (_found, inner) => inner.replace(/\S(?:.*\S)?/s, plainFormula));
}

/** An exponent or index: in braces, as a command, or as it stands. */
function raisedOrLowered(_found: string, mark: string, group?: string, command = '', sign = ''): string {
  const text = group === undefined ? (COMMANDS.get(command) ?? sign) : plainFormula(group);
  if (/^[°′]$/.test(text)) return text;
  return mark === '^' ? raised(text) : subscript(text);
}

/** What stands within a formula's marks, as people write it: "x²" for "x^2". */
const plainFormula = (formula: string): string =>
  withGroupsWritten(formula)
    .replace(EXPONENT_OR_INDEX, raisedOrLowered)
    // The demand "Q_d" becomes "Qd": there is no small "d" to set low.
    .replace(/(?<=\p{Lu})_(?=\p{Ll}(?!\p{L}))/gu, '')
    // "\begin{array}{lcr}", "\end{array}" and the "&" between its columns
    .replace(/\\(begin|end)\{\w+\*?\}(\{[lcr|]+\})?|(?<!\\)&/g, '')
    // "\angle{ABC}"
    .replace(/(\\[A-Za-z]+)\{/g, '$1 {')
    // Braces that only hold together: "{-7}". Those of the set "\{1, 2\}" stay.
    .replace(/(?<!\\)\{([^{},|]*)\}/g, '$1')
    .replace(/\\\\/g, '\n')
    .replace(/\\[,;:! ]/g, ' ')
    .replace(/\\([{}%$#&_|])/g, '$1')
    .replace(/\\([A-Za-z]+)/g, (_found, name) => COMMANDS.get(name) ?? name)
    .replace(/ {2,}/g, ' ')
    .trim();

/**
 * The text around formulas, where models leave commands too: "10^{23}", "\alpha". But a backslash may stand in the path of a
 * file, and "file_{name}" is the place of a name.
 */
const withoutCommands = (text: string): string =>
  withGroupsWritten(text)
    .replace(BRACED_EXPONENT_OR_INDEX, (found, mark, group, command) =>
      /^_\{\D+$/.test(found) ? found : raisedOrLowered(found, mark, group, command),
    )
    .replace(/(?<![A-Za-z.:\\])\\([A-Za-z]+)(?![\\A-Za-z])/g, (found, name) => COMMANDS.get(name) ?? found);

/** "\begin{pmatrix} 1 & 2 \end{pmatrix}" */
const ENVIRONMENT = /\\begin\{(\w+\*?)\}[\s\S]*?\\end\{\1\}/g;
/** "1$\frac{1}{2}$ cups" are not 11/2. */
const WHOLE_NUMBER = /\d(?=(?:\$|\\\()\s*\\[dt]?frac)/g;
/** "$$x$$", "\[x\]" and "\(x\)" */
const FORMULA_IN_OWN_MARKS = /\$\$([\s\S]+?)\$\$|\\\[([\s\S]+?)\\\]|\\\(([\s\S]+?)\\\)/g;

/** The first and last sign in "$x + 5$". "$5 and $10" are prices, "$A$1" is a cell, and "Price ($)" a column. */
const FIRST_SIGN = String.raw`[\p{L}\d₱\uE000\\([{|+−-]`;
const LAST_SIGN = String.raw`[^\s$\\([{]`;
const FORMULA_IN_DOLLARS = new RegExp(
  [
    String.raw`(?<![\\$\p{L}\d])\$(${FIRST_SIGN}(?:[^$\n]*${LAST_SIGN})?)\$(?![\p{L}\d$])`,
    // Signs of a formula in it, as in "H$_2$O". But "$user_id/$name" holds names of a program's values.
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
  const whole = LOST_BACKSLASHES.reduce((mended, [lost, letters]) => mended.replace(lost, letters), text);
  if (!/[\\$]|[\^_]\{/.test(whole)) return text;
  return outsideCode(whole, part =>
    withoutCommands(
      part
        .replace(ESCAPED_PRICE, PRICE_SIGN)
        .replace(ESCAPED_PERCENT, '%')
        .replace(WHOLE_NUMBER, '$& ')
        .replace(FORMULA_IN_OWN_MARKS, (_found, ...inner) => plainFormula(inner.slice(0, 3).find(Boolean)))
        .replace(FORMULA_IN_DOLLARS, (_found, formula, formulaInWord) =>
          plainFormula(formula ?? formulaInWord),
        )
        .replace(ENVIRONMENT, plainFormula),
    )
      .replace(REPEATED_FIGURE, '$1 ')
      .replace(/(?<=[∠△⊙]) (?=[\p{L}\d])/gu, '')
      .replaceAll(PRICE_SIGN, '$'),
  );
}
