/*
 * The draft among the sample lessons: one page of three grammar questions with two choices each,
 * without dates, materials or essays.
 */
import type { SampleLesson } from '../sample-lesson';

export const verbs: SampleLesson = {
  title: 'Subjects and Verbs That Agree',
  subject: 'English 6',
  code: 'VERB26',
  status: 'draft',
  minutes: 20,
  pages: [
    {
      type: 'multiple-choice',
      text: `Q: Each of the students _____ a library card.
A) have
B) has [correct]

Q: My brother and I _____ the dishes every night.
A) wash [correct]
B) washes

Q: The news _____ shown at six o'clock.
A) are
B) is [correct]`,
    },
  ],
};
