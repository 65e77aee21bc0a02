import { ANSWERS } from './lesson';

export class Student {
  /** the questions as they were asked */
  readonly met: string[] = [];

  constructor(
    readonly username: string,
    readonly name: string,
    private mistakes: Record<string, string> = {},
  ) {}

  readonly answerTo = (question: string): string => {
    this.met.push(question);
    const answer = this.mistakes[question] ?? ANSWERS[question];
    if (!answer) throw new Error(`${this.name} was asked what the lesson doesn't ask: "${question}"`);
    return answer;
  };
}

// By their usernames and the lesson's code, each of them gets the questions in another order.
export const lina = new Student('136515100004', 'Lina Peña');

export const juan = new Student('136515100005', 'Juan dela Cruz', {
  'Which city is the capital of the Philippines?': 'Cebu City',
  Sinulog: 'Kalibo',
  'Item 2': 'green',
});

export const rosa = new Student('136515100006', 'Rosa Ramos', {
  'Taal Lake lies in Mindanao.': 'True',
  'Who wrote "Noli Me Tángere"?': 'Bonifacio',
});
