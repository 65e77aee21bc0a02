/**
 * Without a model nothing is known about the topic itself, so the questions ask how to study it. Each has its rationale
 * beside it, and below it the right answer and three wrong ones.
 */
const QUESTIONS = `
Which shows best that you understand %? | An explanation needs more than recall.
  Explaining it in your own words | Copying the title | Reading it once | Reciting it quickly
What is a good first step in studying %? | Every later step uses the key terms.
  Learning its key terms | Skipping to the test | Guessing | Decorating the notes
What makes an example of % a good one? | An example must have what the definition asks for.
  It fits the definition | It is long | It is new | It is funny
How do you check a claim about %? | Claims are settled by evidence.
  Compare it with a reliable source | Take a vote | Repeat it | Trust the first answer
Where can you apply %? | The competency is meant for daily life.
  At home and in the community | Only in a test | Only in class | Nowhere
Which organizer shows how the ideas of % relate? | A concept map names the links between ideas.
  A concept map | A class list | A calendar | A score sheet
Your group disagrees about %. What do you do? | Evidence gives the group common ground.
  Look at the evidence together | Follow the loudest | Stop working | Change the topic
Which feedback improves an output on %? | A specific suggestion can be acted on.
  A specific suggestion | A score alone | General praise | No comment
You made an error in a task on %. What comes next? | Revision turns an error into learning.
  Find its cause and revise | Hide it | Copy a classmate | Leave it
What belongs in a summary of %? | A summary keeps what matters most.
  The main idea and its support | Every detail | Only opinions | Only the title
`.matchAll(/(.+) \| (.+)\n {2}(.+)/g);

const TEMPLATES = Array.from(QUESTIONS, ([, question, rationale, answers]) => {
  const [right, ...wrong] = answers.split(' | ');
  return { question, rationale, right, wrong };
});

/** Five questions; each `round` begins at another place of the list. `answer` is the position of the right option. */
export const studyQuestions = (topic: string, round: number) =>
  [0, 1, 2, 3, 4].map(position => {
    const { question, rationale, right, wrong } = TEMPLATES[(round * 3 + position * 2) % TEMPLATES.length];
    const answer = (round + position * 3) % 4;
    const options = [...wrong.slice(0, answer), right, ...wrong.slice(answer)];
    return { question: question.split('%').join(`“${topic}”`), options, answer, rationale };
  });
