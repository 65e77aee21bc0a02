/** What the teacher asks for. */
export interface QuizRequest {
  /**
   * An empty subject or grade is caught by quizRequestProblem, but itemCount and bloom are not
   * checked there: if empty, they leave a label with nothing after it in the prompt.
   */
  subject: string;
  grade: string;
  itemCount: string;
  bloom: string;
  /**
   * May be empty if files are attached. The prompt then shows TOPIC_FROM_FILES in its place.
   */
  topic: string;
  /**
   * Optional. Empty text adds no label to the specifications, just an empty last entry, which the
   * join turns into a trailing line break.
   */
  instructions: string;
  /**
   * A name must equal a key of SAMPLE_FIELDS to bring its own sample into the prompt. Others, such
   * as Essay, appear in the list of question types alone.
   */
  types: string[];
  isPisa: boolean;
  isHotSolo: boolean;
  /**
   * Above zero, it makes up for a missing topic and adds the paragraph that ranks the files above
   * the topic text.
   */
  fileCount: number;
}

export const TOPIC_FROM_FILES = '(Derived from attached files)';

/** The first thing that is missing, in the order of the form. */
export function quizRequestProblem(request: QuizRequest, key: string): string | undefined {
  // The checks test for emptiness alone, so a text of spaces counts as filled in.
  if (!key) return 'Please paste your Gemini API key first.';
  if (!request.subject) return 'Please select a subject.';
  if (!request.grade) return 'Please select a grade level.';
  if (!request.topic && !request.fileCount) return 'Please enter a topic or attach source files.';
  // Falling through after this check returns undefined, which means that the request can be sent.
  if (!request.types.length) return 'Please select at least one question type.';
}

const PISA = `PISA-LIKE ASSESSMENT MODE ENABLED:
- Set the questions in real-world contexts and scenarios from outside school.
- Include data-interpretation questions that give tables, charts, graphs or statistics to analyze.
- Make cross-curricular links to science, technology, society, the environment or daily life.
- Test reasoning and application rather than memorization.
- Include problems with incomplete or extra information, in which students pick out what is relevant.
- Open with a scenario, such as "A barangay health worker recorded...", "The table shows..." or "A news report claims...".
- Ask students to explain their reasoning.
- At least 30% of the questions must need multi-step analysis.`;

const HOT_SOLO = `HOT-SOLO FRAMEWORK ENABLED (higher-order thinking with the SOLO taxonomy):
- Target the Multistructural, Relational and Extended Abstract SOLO levels.
- Multistructural: students list several relevant aspects.
- Relational: students connect, compare and integrate concepts.
- Extended Abstract: students generalize, hypothesize, create new solutions or evaluate beyond the given context.
- Ask students to justify, evaluate, synthesize and create.
- Ask no question of pure recall.
- Spread the questions: about 30% Multistructural, 40% Relational and 30% Extended Abstract.
- Test depth of understanding rather than breadth of knowledge.
- Include open-ended prompts that allow several valid perspectives or approaches.`;

/**
 * Sent with every request, so rules 11 to 13 are worded as conditions and refer to the two
 * framework blocks by name.
 */
const RULES = `RULES:
1. Follow the DepEd K-12 curriculum standards.
2. Use clear, grade-appropriate language.
3. Use the Philippine educational context.
4. Multiple Choice: give four options, A to D, exactly one of them correct.
5. True or False: write clear statements with definite answers.
6. Identification: give clear clues or descriptions.
7. Fill in the Blank: use appropriate blanks.
8. Matching Type: give Set A and Set B with exactly matching pairs.
9. Essay: give clear prompts and point values.
10. Situation/Problem: use real-world scenarios relevant to Filipino learners.
11. With PISA-like mode, put real-world contexts, data interpretation and cross-curricular reasoning first.
12. With HOT-SOLO mode, write questions across the Multistructural, Relational and Extended Abstract levels.
13. With either framework, write the SOLO level or PISA skill type into each question's explanation field.`;

/** Models write only the fields that they are shown, and some types need their own. */
const SAMPLE_FIELDS: Record<string, object> = {
  'Multiple Choice': {
    question: 'Question text',
    options: ['A. Option1', 'B. Option2', 'C. Option3', 'D. Option4'],
    answer: 'A. Option1',
  },
  'Matching Type': {
    question: 'What to match',
    setA: ['1. Item1', '2. Item2'],
    setB: ['A. Match of Item2', 'B. Match of Item1'],
    answer: '1-B, 2-A',
  },
  'Situation/Problem': {
    situation: 'What happens, with all data',
    question: 'Question text',
    answer: 'Answer',
  },
};

function sampleQuiz(types: string[]) {
  // String keys keep their written order, so position 0 is Multiple Choice, which is shown
  // whatever was asked: ['Essay'] gives that sample alone, ['Matching Type'] gives both.
  const shownTypes = Object.keys(SAMPLE_FIELDS).filter((type, at) => !at || types.includes(type));
  const questions = shownTypes.map((type, at) => ({
    number: at + 1,
    type,
    ...SAMPLE_FIELDS[type],
    explanation: 'Brief explanation',
    bloomLevel: 'Remembering',
    points: type === 'Matching Type' ? 2 : 1,
  }));
  // The total is a fixed placeholder, not the sum of the samples. That does no harm, as the total
  // shown later is added up from the items.
  return { title: 'Quiz title', questions, totalPoints: 20 };
}

export function quizPrompt(request: QuizRequest): string {
  const specifications = [
    `Subject: ${request.subject}`,
    `Grade Level: ${request.grade}`,
    `Topic/Learning Competency: ${request.topic || TOPIC_FROM_FILES}`,
    `Number of Items: ${request.itemCount}`,
    `Bloom's Taxonomy Level: ${request.bloom}`,
    `Question Types: ${request.types.join(', ')}`,
    request.instructions && `Additional Instructions: ${request.instructions}`,
  ];
  // Switched-off parts are false, and filter(Boolean) removes them before the join, so they leave
  // no gaps. The JSON sample comes last, after the rules it has to satisfy.
  return [
    'You are an expert DepEd K-12 educator and assessment specialist for the Philippines. Create a quiz/test/exam to the following specifications:',
    specifications.join('\n'),
    request.fileCount > 0 &&
      `ATTACHMENTS PROVIDED (${request.fileCount} file(s)): The attached files are the primary source of information. Draw the questions directly from their information, concepts, data, diagrams and context. The topic text is supplementary context only.`,
    request.isPisa && PISA,
    request.isHotSolo && HOT_SOLO,
    RULES,
    `Return ONLY valid JSON (no markdown, no code fences) in this exact format:\n${JSON.stringify(sampleQuiz(request.types), null, 2)}`,
  ]
    .filter(Boolean)
    .join('\n\n');
}

export type PromptPart = { text: string } | { inlineData: { mimeType: string; data: string } };

/**
 * The markers carry the file's name at both ends, so several attachments stay distinguishable
 * within one prompt.
 */
export const attachedText = (name: string, text: string): PromptPart => ({
  text: `\n\n--- CONTENT FROM ${name} ---\n${text}\n--- END OF ${name} ---`,
});
