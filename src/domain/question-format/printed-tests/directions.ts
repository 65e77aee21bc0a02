/** What students do to answer. The rest of `TO_DO` can also be what is asked: "Write the sentence neatly." */
const TO_ANSWER = `read find choose choosing select pick encircle circle study analyze identify solve answer listen
  basahin unawain hanapin piliin bilugan suriin tukuyin pakinggan sagutin pilia basaha lingini sabta`;
const TO_DO = `${TO_ANSWER} write writing underline shade blacken tick check put complete fill give use isulat sulat
  itiman lagyan ibigay punan gamitin copy darken salungguhitan kumpletuhin`;
/** A sentence that says how to answer has one of these words. */
const ANSWERING = `${TO_ANSWER} asked answering tubaga? letra choice option pagpipilian blank oval patlang sheet
  notebook kuwaderno questionnaire ballpen point pt punto test pagsusulit aytem directions instruction panuto these
  only legibl[ey] correspond referred being described hinihingi inilalarawan erasure cheat avoid solution end touch
  knowledge pag-unawa \\p{L}*sag[ou]t\\p{L}* (?<!capital.)letter (?<!malaking.)titik each(?=\\P{L}*$)
  (?<=before.*|beside.*|in.each.)number (?<=bawat.|bago.*|unahan.*)bilang goo?d(?=.(?:luck|bless))`;
/** Its other words. Any word beside them is part of what is asked. */
const HOW_TO = `${TO_DO} ${ANSWERING} paper papel kahon item a an the is in on at by of to it or ng sa na ay ug no o
  for from with this that may and all e?ach one you your please then before after below what down among given
  provided general statement sentence term list box line letter titik space page selection passage pen pencil black
  blue best right separate follow(?:ing)? tama well very chosen anything problem mga iyo inyo ito bawat isa naman
  lamang huwag mula bago nasa loob pangungusap pahayag opsyon mabuti napili sumusunod linya bilog wasto angkop malaki
  buo tsek cross ekis matag pangutana husto sakto pag-ayo gumamit understand show back totoo any their will above
  here which para are every based lahat lang ibaba unahan kopyahin gawin capital (?<=your.)teacher
  \\w{3,}(?:[bert]ly|ully|wise) \\w+laan nawawala(?=.*sagot) katumbas(?=.na) (?<=right.|correct.)word do(?=.not)
  (?<=erasure.*|^huwag.|(?:do|touch|goo?d).)\\w+ (?<!^|\\ba.)(?:question|sit\\w+on|tanong|katanungan|correct)
  \\p{L}+(?<=^\\P{L}*\\p{L}+)(?=.*(?:correct|best|tamang|wastong|saktong|hustong).(?:answer|sagot|tubag))`;
const anyOf = (words: string) => `(?:pinaka)?(?:${words.replace(/\s+/g, '|')})(?:n?g|e?s)?(?!\\p{L})`;
const otherThan = (words: string) => new RegExp(`(?<!\\p{L}-?)(?!${anyOf(words)})\\p{L}`, 'iu');
const OTHER_WORD = otherThan(HOW_TO);
const NOT_ANSWERING = new RegExp(`^(?!(?!(?:the|this|ang) ).*(?<!\\p{L})${anyOf(ANSWERING)})`, 'iu');
/** What is asked, though it has words of how to answer */
const ASKS = [
  // "Write 1-3.", "Use < or >.", "Choose a or an.", and the rows of a table
  /^\P{L}*$|[?<>=]|\p{L}\t|(?:isulat ang|write) \d|\b\w{1,3},|\bor?\P{L}+(?:(?!if|di)\p{L}{2,3}|nang|th\p{L}+|after|below)\b/iu,
  // "Choose the letter of the correct sentence."
  /(?:correct|right|best|true|tamang|wastong|totoong|(?:angkop|husay) na|is an?|ay|kung) (?:sentence|statement|question|pangungusap|pahayag|tanong)s?\b|(?:sentence|statement|pangungusap|pahayag)s? (?:that|which|na)\b/i,
  // "If it is false, write the correct answer."
  /\b(?:false|not|mali|hindi)\b.* (?:the correct|ang (?:tama|wasto)ng) |\bcorrect (?:the|it)\b|what is given/i,
];
const TASK = new RegExp(`(?:^|[.:]\\s+)${anyOf(`${TO_DO} draw label arrange iguhit ayusin`)}`, 'iu');

/** The two answers of a part, the one for what is true first. Signs can stand for the third or fourth pair. */
const PAIRS = 'Fact Bluff Tama Di-tama True False Tama Mali Husto Sayop Fact Opinion Katotohanan Opinyon';
const TRUTHS = PAIRS.match(/\S+ \S+/g)!.map(pair => pair.split(' '));
const SIGN = /[✓✔].*\b[xX]\b|\/\).*\([xX]\)|tsek.*ekis|\bT\b.* (?:if.*|k.n.*|\w\w? .?)[FM]\b/;
function truthsIn(line: string): string[] | undefined {
  const named = TRUTHS.find(pair => RegExp(`\\b${pair.join('\\b.*\\b')}\\b`, 'i').test(line));
  // "Write T if it is a fact and F if it is an opinion."
  if (named && /\bT\b.*fact.*\bF\b/i.test(line)) return [`T – ${named[0]}`, `F – ${named[1]}`];
  return named ?? (SIGN.test(line) ? TRUTHS[/ kung | o M\b/.test(line) ? 3 : 2] : undefined);
}
export const truthsNamedBy = (answer: string): string[] =>
  TRUTHS.find(pair => RegExp(`^(?:${pair.join('|')})$`, 'i').test(answer)) ?? [];
/** Where both answers are named, "Write False if it is not" only says how to answer; "Choose the one that is not" doesn't. */
const OF_TRUTHS = otherThan(`${HOW_TO} ${PAIRS} if kung not wrong incorrect word hindi di salita \\p{L}`);
/** What a line says beside how to answer. "A." ends no sentence in "A. Simile"; a number by itself is the page's. */
export function notHowTo(line: string): string {
  const asks = [...ASKS, ...(truthsIn(line) ? [OF_TRUTHS] : [NOT_ANSWERING, OTHER_WORD])];
  const said = line.split(/(?<=[^\s(]{2}[.!?:]["”’)]*)\s+/).filter(one => asks.some(sign => sign.test(one)));
  return NO_TEXT.test(line) ? '' : said.join(' ').replace(/^(?:[^\p{L}\d]*|\d+)$/u, '');
}

/** "II.", "III -" or "I-Find", but not "X-ray" or "I-click"; in MAPEH also its subjects */
const ROMAN = /^(?:(?!I-\p{Ll}|[VX]-\S)[IVX]+\s?[.:)–-]+\s*|(?:MUSIC|ARTS|P\.?E|PHYSICAL \w+|HEALTH)\W*$)/u;
const NAMED_PART = /^(?:\w+ task|test|part|activity|bahagi|pags\w+|gawain)\s+(?:[IVX]+|[A-H\d])\b[\s.:)–-]*/i;
/** "Multiple Choice" by itself or in front of directions, also as "I MULTIPLE CHOICE" */
const KIND =
  /^(?:[IVX]+ )?(?:(?:multiple|binary) choices?|identification|enumeration|matching type|essay|short answer|vocabulary|reading comprehension|marami\S* pagpi\S*|identipikasyon|enumerasyon|pagkilala|pagtukoy|pagkakakilanlan|pagtatapat|sanaysay|talasalitaan|musika|sining|edukasyong pangk\S+|kalusugan|(?:t|true|fact|tama|husto|katotohanan) or? [\w-]+|fill in the blanks?)(?: test)?(?:\P{L}*$|\s?[.:–-]\s*)/iu;
const PANUTO =
  /^(?:[A-H][.)]\s*)?(?:(?:general|pangkalahatang|mga)\s)?(?:dire\p{L}*ons?|instructions?|panuto|panudlo|tagubilin)\b[\s.:–-]*/iu;
const LETTER = /^[A-H][.)]+\s*(?=\S)/;
/** "II. Panuto: Piliin …" from "Piliin" on */
export const withoutMarks = (line: string): string =>
  [ROMAN, NAMED_PART, KIND, PANUTO, KIND, ROMAN].reduce((text, mark) => text.replace(mark, ''), line);
export const beginsPart = (line: string): boolean => withoutMarks(line) !== line;
/** "For items 5-7" or "Para sa bilang 5 at 6" */
const RANGE =
  /(?:\b(?:for|to answer|and answer|para sa|at sagutin ang)\s+)?\b(?<!isulat.*|write.*)(?:items?|numbers?|nos?\.?|questions?|bilang|blg\.?|aytem)\s*(\d+)(?:\s*(?:[-–&]|to|and|hanggang|at)\s*(\d+)|(?=[,:]))\s*[.,:;)]*\s*/i;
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
/** Whether a line below a question without choices is about the questions that follow. */
export const isAboutQuestions = (line: string): boolean =>
  [TASK, RANGE, SITUATION].some(sign => sign.test(line)) || isTitle(line) || !notHowTo(line);
const SIGNED = /^\W*(?:(?:prepar|check|not|review|approv)ed\b.* by\b|inihanda|iwinasto|sinuri|table of)/im;
/** What a teacher should hear of among lines that belong to no question. Below "Prepared by" stand names. */
export const leftOver = (lines: string[]) => lines.join('\n').split(SIGNED)[0].split('\n').filter(notHowTo);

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
  const saysMore = lines.some(notHowTo);
  let texts = current?.texts.filter(one => one.lastQuestion >= number && (one.level < 3 || !saysMore)) ?? [];
  const isSame = !lines.length && texts.length === current?.texts.length;
  let [level, lastQuestion, hasPart] = [3, Number.POSITIVE_INFINITY, false];
  for (const line of lines) {
    // "A. Simile" and "B. Metaphor" are a list.
    const isLettered = LETTER.test(line) && (TASK.test(line) || !lines.filter(one => LETTER.test(one))[1]);
    // "I. …" and "II. …" below "For questions 5-6" are statements.
    const isBelowRange = Number.isFinite(lastQuestion);
    const isPart = !isBelowRange && (!hasPart || [ROMAN, NAMED_PART].some(mark => mark.test(line)));
    if (isLettered || (isPart && beginsPart(line))) {
      // Above the directions, a school can have its motto, but also a story for all parts. That is longer.
      const isStory = !current && level === 3 && taskOf({ texts }).length > 160;
      const isNested = isLettered && (level === 1 || texts.some(text => text.level === 2));
      [level, hasPart] = [isNested ? 2 : 1, !PANUTO.test(line)];
      texts = isStory ? texts.map(text => ({ ...text, level: 0 })) : texts.filter(text => text.level < level);
    }
    let text = isBelowRange ? line : withoutMarks(isLettered ? line.replace(LETTER, '') : line);
    const [range, from, to = from] = RANGE.exec(text) ?? [];
    if (Number(from) === number) {
      [level, lastQuestion] = [3, Number(to)];
      text = text.replace(range!, '').replace(/^\p{Ll}/u, letter => letter.toUpperCase());
    } else if (SITUATION.test(line)) level = 3;
    texts.push({ line, text: notHowTo(text.trim()).replace(/\s*\t\s*/g, ' | '), level, lastQuestion });
  }
  const told = (TASK.test(lines[0]) ? lines : texts.map(({ line }) => line)).join(' ');
  const truths = /\bB(?:[.)]| [–=-]| if| kung).*\bC\b/.test(told) ? undefined : truthsIn(told);
  const section: Section = isSame ? current! : { texts, truths, hasChoices: MATCHING.test(lines.join()) };
  return { section, others: leftOver(above.filter(line => !texts.some(text => text.line === line))) };
}
