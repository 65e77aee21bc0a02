type Template = [question: string, right: string, wrong: string[], rationale: string];

/** Without a model nothing is known about the topic itself, so the questions ask how to study it. */
const TEMPLATES: Template[] = [
  [
    'Which shows best that you understand %?',
    'Explaining it in your own words',
    ['Copying the title', 'Reading it once', 'Reciting it quickly'],
    'An explanation needs more than recall.',
  ],
  [
    'What is a good first step in studying %?',
    'Learning its key terms',
    ['Skipping to the test', 'Guessing', 'Decorating the notes'],
    'Every later step uses the key terms.',
  ],
  [
    'What makes an example of % a good one?',
    'It fits the definition',
    ['It is long', 'It is new', 'It is funny'],
    'An example must have what the definition asks for.',
  ],
  [
    'How do you check a claim about %?',
    'Compare it with a reliable source',
    ['Take a vote', 'Repeat it', 'Trust the first answer'],
    'Claims are settled by evidence.',
  ],
  [
    'Where can you apply %?',
    'At home and in the community',
    ['Only in a test', 'Only in class', 'Nowhere'],
    'The competency is meant for daily life.',
  ],
  [
    'Which organizer shows how the ideas of % relate?',
    'A concept map',
    ['A class list', 'A calendar', 'A score sheet'],
    'A concept map names the links between ideas.',
  ],
  [
    'Your group disagrees about %. What do you do?',
    'Look at the evidence together',
    ['Follow the loudest', 'Stop working', 'Change the topic'],
    'Evidence gives the group common ground.',
  ],
  [
    'Which feedback improves an output on %?',
    'A specific suggestion',
    ['A score alone', 'General praise', 'No comment'],
    'A specific suggestion can be acted on.',
  ],
  [
    'You made an error in a task on %. What comes next?',
    'Find its cause and revise',
    ['Hide it', 'Copy a classmate', 'Leave it'],
    'Revision turns an error into learning.',
  ],
  [
    'What belongs in a summary of %?',
    'The main idea and its support',
    ['Every detail', 'Only opinions', 'Only the title'],
    'A summary keeps what matters most.',
  ],
];

/** Five questions; each `round` begins at another place of the list. `answer` is the position of the right option. */
export const studyQuestions = (topic: string, round: number) =>
  [0, 1, 2, 3, 4].map(position => {
    const [question, right, wrong, rationale] = TEMPLATES[(round * 3 + position * 2) % TEMPLATES.length];
    const answer = (round + position * 3) % 4;
    const options = [...wrong.slice(0, answer), right, ...wrong.slice(answer)];
    return { question: question.split('%').join(`“${topic}”`), options, answer, rationale };
  });
