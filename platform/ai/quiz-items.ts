/*
 * Turns sentences into quiz questions by rule. `factsIn` draws pairs of a sentence and a term from
 * a text, and `studyFacts` supplies ready ones about a topic. `sampleItem` makes a question of the
 * wanted type from one such fact and borrows the terms of others as wrong choices. Its shuffle and
 * its choice between true and false come from a seed, so the same input gives the same question.
 */
import { createSeededPRNG, hashStringSeed, seededShuffle } from '../../src/domain/basics/seeded-random';

/** A sentence, and the word of it that is asked for. */
export interface Fact {
  sentence: string;
  /**
   * Must stand in the sentence as a whole word in the same case, or there is nothing to blank out.
   */
  term: string;
}

interface Item {
  question: string;
  options?: string[];
  answer: string;
  explanation?: string;
  points: number;
}

/**
 * One letter for each choice, so an item can have four choices at the most.
 */
const LETTERS = 'ABCD';

/**
 * Only runs of four letters or more count as words. `\p{L}` takes in letters such as ñ.
 */
const wordsOf = (sentence: string): string[] => sentence.match(/\p{L}{4,}/gu) ?? [];

/** The sentences of a text that are worth a question. Each is asked for its longest word not asked for yet. */
export function factsIn(text: string): Fact[] {
  // A single line break doesn't end a sentence, since a text may be wrapped; an empty line does.
  // The lookbehind leaves the closing mark with its sentence.
  const sentences = text
    .split(/(?<=[.!?])\s+|\n{2,}/)
    .map(sentence => sentence.replace(/\s+/g, ' ').trim())
    .filter(sentence => sentence.length <= 300 && wordsOf(sentence).length >= 3);
  // Kept in lower case, so that `Water` and `water` count as one term.
  const usedTerms = new Set<string>();
  return [...new Set(sentences)].slice(0, 200).flatMap(sentence => {
    // The sort is stable, so the earlier of two equally long words wins: `Roots take water from
    // below.` is asked for `Roots`.
    const [term] = wordsOf(sentence)
      .filter(word => !usedTerms.has(word.toLowerCase()))
      .sort((a, b) => b.length - a.length);
    // A sentence whose words have all been asked for gives no fact.
    if (!term) return [];
    usedTerms.add(term.toLowerCase());
    return { sentence, term };
  });
}

/** Rules know nothing about a topic. Without a source text, they ask how one would study it. */
export function studyFacts(topic: string): Fact[] {
  // Each term comes before the topic in its sentence. `withWord` replaces the first match only, so
  // a topic that contains the same word doesn't draw the blank to itself.
  return Object.entries({
    definition: `A definition states exactly what a term in ${topic} means.`,
    example: `An example is one particular case that shows an idea in ${topic} at work.`,
    summary: `A summary retells the main points of a lesson on ${topic} in a few sentences.`,
    diagram: `A diagram is a labeled drawing that shows how the parts of ${topic} fit together.`,
    comparison: `A comparison tells how two ideas in ${topic} are alike and how they differ.`,
    glossary: `A glossary lists the special words of ${topic} in alphabetical order.`,
    prediction: `A prediction uses what you know about ${topic} to say what will happen next.`,
    conclusion: `A conclusion is the judgment you reach after weighing the facts about ${topic}.`,
    source: `A source is the book, person or record from which a fact about ${topic} comes.`,
    timeline: `A timeline puts the events of ${topic} in the order of their dates.`,
    survey: `A survey asks many people the same questions about ${topic}.`,
  }).map(([term, sentence]) => ({ sentence, term }));
}

/** Terms hold letters only, so they are safe in a pattern. */
const withWord = ({ sentence, term }: Fact, word: string) =>
  sentence.replace(new RegExp(`(?<!\\p{L})${term}(?!\\p{L})`, 'u'), word);

const blanked = (fact: Fact) => withWord(fact, '__________');

/** The sentence with another fact's term. An article that doesn't fit would give the answer away. */
function falsified(fact: Fact, { term }: Fact): string {
  // Only an article at the very start, right before the new term, is changed. `A summary retells`
  // with the term `example` becomes `An example retells`.
  const article = /^[aeiou]/i.test(term) ? 'An ' : 'A ';
  return withWord(fact, term).replace(new RegExp(`^An? (?=${term} )`, 'u'), article);
}

/** One item of a type about `fact`; three `others` give the wrong choices. */
export function sampleItem(type: string, fact: Fact, others: Fact[], number: number): Item {
  // The number is part of the seed, so a fact that comes round again in a long quiz can get
  // another order of choices.
  const random = createSeededPRNG(hashStringSeed(`${number} ${fact.sentence}`));
  const facts = [fact, ...others];
  const choices = seededShuffle(facts, random);
  const options = choices.map(({ term }, i) => `${LETTERS[i]}. ${term}`);
  const explanation = fact.sentence;
  switch (type) {
    case 'Multiple Choice': {
      const question = `Which word completes the statement? ${blanked(fact)}`;
      // `indexOf` finds the same object after the shuffle, so the answer carries the letter that
      // its option got.
      return { question, options, answer: options[choices.indexOf(fact)], explanation, points: 1 };
    }
    // This draw follows the shuffle in the same random sequence; moving it would change which
    // statements are false. A false one needs at least one entry in `others`.
    case 'True or False':
      return random() < 0.5
        ? { question: fact.sentence, answer: 'True', points: 1 }
        : { question: falsified(fact, others[0]), answer: 'False', explanation, points: 1 };
    case 'Identification':
      return {
        question: `Identify the missing term: ${blanked(fact)}`,
        answer: fact.term,
        explanation,
        points: 1,
      };
    case 'Fill in the Blank':
      return { question: blanked(fact), answer: fact.term, explanation, points: 1 };
    case 'Matching Type': {
      // Set A keeps the given order and Set B the shuffled one. If the choices are facts 2, 1, 4
      // and 3, the answer is `1-B, 2-A, 3-D, 4-C`.
      const setA = facts.map((entry, i) => `${i + 1}. ${blanked(entry)}`).join('\n');
      return {
        question: `Match each statement of Set A with its word in Set B.\nSet A\n${setA}\nSet B`,
        options,
        answer: facts.map((entry, i) => `${i + 1}-${LETTERS[choices.indexOf(entry)]}`).join(', '),
        points: facts.length,
      };
    }
    case 'Essay':
      return {
        question: `Explain this in your own words and give an example: "${fact.sentence}"`,
        answer: 'Answers vary.',
        explanation: `3 points for a correct explanation of "${fact.term}", 2 for a fitting example.`,
        points: 5,
      };
    // Any type without a case of its own gets this open question, so an unknown type doesn't fail.
    default:
      return {
        question: `A classmate who was absent asks you what "${fact.term}" means in this lesson. What do you say, and which example from your barangay would help?`,
        answer: `Answers vary, and should agree with: ${fact.sentence}`,
        points: 3,
      };
  }
}
