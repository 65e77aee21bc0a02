const TO_DO = `read write writing find choose select pick encircle circle underline shade blacken darken tick check put study
  analyze identify solve complete fill answer give listen use basahin unawain hanapin piliin isulat sulat bilugan itiman
  salungguhitan lagyan suriin tukuyin ibigay punan gamitin kumpletuhin pakinggan sagutin pilia basaha lingini sabta copy`;
/** These count only beside others: "touch move", "check mark", "before the number", any verb in front of "the correct answer" */
const WITHIN_PHRASES = `katumbas(?=.na) nawawala(?=.*sagot) gawin(?=.ito) (?<=right.|correct.)word
  (?<=bawat.|bago.*|unahan.*)bilang (?<!\\bang.)papel \\p{L}+(?=.(?:na.pape|paper|notebook)) capital(?=.letter)
  touch(?=.move) good(?=.luck) god(?=.bless) do(?=.not) (?<=erasure.*|^huwag.|(?:do|touch|good|god).)\\p{L}+
  (?<=before.*|beside.*|in.each.)number (?:bawal|iwasan)(?=.*bura)
  (?<!^|\\b(?:a|and|or?|right).)(?:question|situation|tanong|katanungan|sitwasyon|correct) (?<=check.)mark
  (?<=your.)teacher
  \\p{L}+(?<=^\\P{L}*\\p{L}+)(?=.*(?:correct|best|tamang|wastong|saktong|hustong).(?:answer|sagot|tubag))`;
/** All words of sentences that say how to answer. Any other word is part of what is asked. */
const HOW_TO = `${TO_DO} ${WITHIN_PHRASES} a an the is are in on at by of to for from with it this that these ang ng sa
  na ay may o and or be there all any e?ach every only one no you your their its will please then before after below
  above inside here what which as down among based given provided general pangkalahatan directions instruction test item
  questionnaire notebook statement sentence letter choice option term list box blank oval space line sheet paper page
  selection passage pen ballpen pencil ink black blue point pt best true right separate follow(?:ing)?
  \\p{L}{3,}(?:[bert]ly|ully|wise) well very chosen being asked answering anything correspond referred cheat avoid
  knowledge problem end mga mo iyo inyo ito nito bawat isa lahat ayon para upang naman lamang lang huwag mula bago nasa
  loob ibaba itaas panuto tagubilin pagsusulit aytem pangungusap pahayag titik letra opsyon \\p{L}*sag[ou]t\\p{L}*
  pagpipilian patlang puwang linya bilog \\p{L}+laan kuwaderno kahon punto tama wasto angkop malaki mabuti mahusay buo
  husay pag-unawa sumusunod tinutukoy inilalarawan tsek cross ekis ug kon matag pangutana husto sakto tubaga? imo kini
  pag-ayo kopyahin gumamit napili understand show solution back totoo described hinihingi erasure \\p{L}*bura unahan`;
const anyOf = (words: string) => `(?:pinaka)?(?:${words.replace(/\s+/g, '|')})(?:n?g|e?s)?(?!\\p{L})`;
/** What is asked, or a story, though it has only words of how to answer */
const ASKS = [
  // "It is black." in a story
  /^(?:The|It|There|This|Here|Ito|Ang|May|Nasa) (?!.*(?:answer|sag[ou]t))/,
  // "Write 1-3.", "Use < or >.", "Choose a or an.", and the rows of a table
  /^\P{L}*$|[?<>=]|\p{L}\t|(?:isulat ang|write) \d|\b\w{1,3},|\bor?\P{L}+(?:(?!if|di)\p{L}{2,3}|nang|th\p{L}+|after|below)\b/iu,
  // "Check the correct sentence."
  /(?:correct|right|best|true|tamang|wastong|totoong|(?:angkop|husay) na|is an?|ay|kung) (?:sentence|statement|question|pangungusap|pahayag|tanong)s?\b/i,
  // "Choose the sentence that is true."
  /\b(?:that|which) (?:is|are) (?:true|correct)\b|\b(?:pangungusap|pahayag) na (?:tama|wasto|totoo)\b/i,
  // "If it is false, write the correct answer.", "Use each word in a sentence."
  /\b(?:false|not|mali|hindi)\b.* (?:the correct|ang (?:tama|wasto)ng) |\bcorrect (?:the|it)\b|what is given|\buse .*in (?:an? )?sentence/i,
  // "Write the sentence neatly.", but not where it says what answers are or where they go
  /^\P{L}*(?:write|copy|give|underline|isulat|gamitin|ibigay)\b(?!.*(?:answer|asked|legibl|sagot|(?<!capital )letter|letra|blank|patlang|pap|number|bilang|hinihingi|pagpi|\b(?:ang titik|if|kung|or?|true|fact)\b))/iu,
];
const otherThan = (words: string) => new RegExp(`(?<!\\p{L}-?)(?!${anyOf(words)})\\p{L}`, 'iu');
const OTHER_WORD = otherThan(HOW_TO);
const TASK = new RegExp(`(?:^|[.:]\\s+)${anyOf(TO_DO)}`, 'iu');

/** The two answers of a part, the one for what is true first. The third and fourth pair have signs. */
const PAIRS = 'Fact Bluff Tama Di-tama True False Tama Mali Husto Sayop Fact Opinion Katotohanan Opinyon';
const TRUTHS = PAIRS.match(/\S+ \S+/g)!.map(pair => pair.split(' '));
const SIGNS = [/[/✓✔]\).*\([xX]\)|\bT\b.* (?:if.*|\w\w? .?)F\b/, /tsek.*ekis|\bT\b.* (?:k.n.*|\w\w? .?)M\b/];
export function truthsIn(line: string): string[] | undefined {
  const named = TRUTHS.find(pair => RegExp(`\\b${pair.join('\\b.*\\b')}\\b`, 'i').test(line));
  // "Write T if it is a fact and F if it is an opinion."
  if (named && /\bT\b.*fact.*\bF\b/i.test(line)) return [`T – ${named[0]}`, `F – ${named[1]}`];
  return named ?? TRUTHS.find((_, at) => SIGNS[at - 2]?.test(line));
}
export const truthsNamedBy = (answer: string): string[] =>
  TRUTHS.slice(2, 4).find(truths => new RegExp(`^(?:${truths.join('|')})\\.?$`, 'i').test(answer)) ?? [];
/** Where both answers are named, "Write False if it is not" only says how to answer; "Choose the one that is not" doesn't. */
const OTHER_WORD_BESIDE_TRUTHS = otherThan(
  `${HOW_TO} ${PAIRS} if kung not wrong incorrect word hindi di salita \\p{L}`,
);
/** What a line says beside how to answer. "A." ends no sentence in "A. Simile"; a number by itself is the page's. */
function withoutHowTo(line: string): string {
  const asks = [...ASKS, truthsIn(line) ? OTHER_WORD_BESIDE_TRUTHS : OTHER_WORD];
  const said = line.split(/(?<=[^\s(]{2}[.!?:]["”’)]*)\s+/).filter(one => asks.some(sign => sign.test(one)));
  return /\p{L}|\D\d+$|\d\D+\d/u.test(said.join(' ')) ? said.join(' ') : '';
}

/** "II.", "III -" or "I-Find", but not "X-ray" or "I-click"; in MAPEH also its subjects */
const ROMAN = /^(?:(?!I-\p{Ll}|[VX]-\S)[IVX]+\s?[.:)–-]+\s*|(?:MUSIC|ARTS|P\.?E|PHYSICAL \w+|HEALTH)\W*$)/u;
const NAMED_PART = /^(?:test|part|section|activity|bahagi|pagsu\w+|gawain)\s+(?:[IVX]+|[A-H\d])\b[\s.:)–-]*/i;
/** "Multiple Choice" by itself or in front of directions, also as "I MULTIPLE CHOICE" */
const KIND =
  /^(?:[IVX]+ )?(?:(?:multiple|binary) choices?|identification|enumeration|matching type|essay|short answer|vocabulary|reading comprehension|marami\S* pagpi\S*|identipikasyon|enumerasyon|pagkilala|pagtukoy|pagkakakilanlan|pagtatapat|sanaysay|talasalitaan|musika|sining|edukasyong pangk\S+|kalusugan|(?:t|true|fact|tama|husto|katotohanan) or? [\w-]+|fill in the blanks?)(?: test)?(?:\P{L}*$|\s?[.:–-]\s*)/iu;
const PANUTO =
  /^(?:[A-H][.)]\s*)?(?:(?:general|pangkalahatang|mga)\s)?(?:dire\p{L}*ons?|instructions?|panuto|panudlo|tagubilin)\b[\s.:–-]*/iu;
const DIRECTIONS = new RegExp(`${KIND.source}|${PANUTO.source}`, 'iu');
const LETTER = /^[A-H][.)]+\s*(?=\S)/;
/** "II. Panuto: Piliin …" from "Piliin" on */
const withoutMarks = (line: string): string =>
  [ROMAN, NAMED_PART, DIRECTIONS, DIRECTIONS, ROMAN].reduce((text, mark) => text.replace(mark, ''), line);
export const beginsPart = (line: string): boolean => withoutMarks(line) !== line;
/** "For items 5-7" or "Para sa bilang 5 at 6" */
const RANGE =
  /(?:\b(?:for|to answer|and answer|para sa|at sagutin ang)\s+)?\b(?:items?|numbers?|nos?\.?|questions?|bilang|blg\.?|aytem)\s*(\d+)(?:\s*(?:[-–&]|to|and|hanggang|at)\s*(\d+)|(?=[,:]))\s*[.,:;)]*\s*/i;
/** Unlike other texts below the directions of a part, it is for the next questions only. */
const SITUATION = /^(?:situation|sitwasyon|problem|suliranin|case|kaso)\b[^.]*:/i;
/** "Name: ____", or what a chat says above its quiz: "Sure! Here are 10 questions about …" */
const NO_TEXT = /:\s*_{3}|\bhere(?:[’']s| is| are)\b.*\b(?:quiz|questions|exam)\b/i;
/** Not "Republic of the Philippines", nor "Quiz with answers" */
const SENTENCE = /^[A-H][.)]+\s*\S|\s(?!with\s)\p{Ll}+\s+(?!the\s)\p{Ll}+|\s\p{Ll}+\.$|\?$/u;
export const beginsTest = (line: string) => beginsPart(line) || TASK.test(line) || SENTENCE.test(line);
/** "MUSIC & ARTS", but not "GIVE THE PLURAL", nor a story's "THE LION AND THE MOUSE" */
const isTitle = (line: string): boolean =>
  !/[\p{Ll}\t,:?]|\.$|^\P{L}+ \d+$|\b(?:THE|A?NG)\b/u.test(line) && !RANGE.test(line) && !beginsTest(line);
export const isHowToAnswer = (line: string): boolean => TASK.test(line) && !withoutHowTo(line);
/** Whether a line below a question without choices is about the questions that follow. */
export const isAboutQuestions = (line: string): boolean =>
  [TASK, RANGE, SITUATION].some(sign => sign.test(line)) || isTitle(line) || !withoutHowTo(line);
const SIGNED = /^\W*(?:(?:prepar|check|not|review|approv)ed\b.* by\b|inihanda|iwinasto|sinuri|table of)/im;
const isText = (line: string): boolean => withoutHowTo(line) !== '' && !NO_TEXT.test(line);
/** What a teacher should hear of among lines that belong to no question. Below "Prepared by" stand names. */
export const leftOver = (lines: string[]) => lines.join('\n').split(SIGNED)[0].split('\n').filter(isText);

export interface Section {
  /** What stands above its questions: for the whole test (0), its part (1), a lettered part (2), or what came last (3) */
  texts: { line: string; text: string; level: number; lastQuestion: number }[];
  truths?: string[];
  hasChoices?: boolean | 'own';
}

/** Its items have their answers in a column beside them, or need an essay. */
const MATCHING = /\bmatch|(?:column|hanay) [AB]|itapat|pagta(?:ta)?(?:pat|mbal)|pagd\S*gt|essay|\(a\W.*\(b/i;

export const taskOf = ({ texts }: Section): string =>
  texts.reduce((said, { text }) => [said, text].filter(Boolean).join(/[\w%)]$/.test(said) ? ' / ' : ' '), '');

/** Reads the lines between two questions, or above the first. A new part begins anew; `others` belong to no question. */
export function readSection(above: string[], number: number, current?: Section) {
  const lines = above.filter(line => !NO_TEXT.test(line) && !isTitle(line));
  const saysMore = lines.some(withoutHowTo);
  let texts = current?.texts.filter(one => one.lastQuestion >= number && (one.level < 3 || !saysMore)) ?? [];
  const isSame = number > 1 && !lines.length && texts.length === current?.texts.length;
  let [level, lastQuestion, hasPart] = [3, Number.POSITIVE_INFINITY, false];
  for (const line of lines) {
    // "A. Simile" and "B. Metaphor" are a list.
    const isLettered = LETTER.test(line) && (TASK.test(line) || !lines.filter(one => LETTER.test(one))[1]);
    if (isLettered || (beginsPart(line) && !(hasPart && DIRECTIONS.test(line)))) {
      // Above the directions, a school can have its motto, but also a story for all parts. That is longer.
      const isStory = !current && level === 3 && taskOf({ texts }).length > 160;
      const isNested = isLettered && (level === 1 || texts.some(text => text.level === 2));
      [level, hasPart] = [isNested ? 2 : 1, !DIRECTIONS.test(line)];
      texts = isStory ? texts.map(text => ({ ...text, level: 0 })) : texts.filter(text => text.level < level);
    }
    let text = withoutMarks(isLettered ? line.replace(LETTER, '') : line);
    const [range, from, to = from] = RANGE.exec(text) ?? [];
    if (Number(from) === number) {
      [level, lastQuestion] = [3, Number(to)];
      text = text.replace(range!, '').replace(/^\p{Ll}/u, letter => letter.toUpperCase());
    } else if (SITUATION.test(line)) level = 3;
    texts.push({ line, text: withoutHowTo(text.trim()).replace(/\s*\t\s*/g, ' | '), level, lastQuestion });
  }
  const told = (saysMore || !lines.length ? texts.map(({ line }) => line) : lines).join(' ');
  const truths = /\bB(?:[.)]| if| kung).*\bC(?:[.)]| if| kung)/.test(told) ? undefined : truthsIn(told);
  const section: Section = isSame ? current! : { texts, truths, hasChoices: MATCHING.test(lines.join()) };
  return { section, others: leftOver(above.filter(line => !texts.some(text => text.line === line))) };
}
