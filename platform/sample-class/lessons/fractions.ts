/*
 * A mathematics lesson as plain data: a page of blanks and a page of multiple choice, with a video
 * and a handout.
 */
import type { SampleLesson } from '../sample-lesson';

/**
 * With minutes at 0 the students have no time limit. The mark [correct] belongs to the choice on
 * its line, so it has to move along when choices are reordered. A blank can be one part of a
 * fraction: 1/2 + 1/3 is 3/6 + 2/6, so the answer before /6 is 5, not 5/6.
 */
export const fractions: SampleLesson = {
  title: 'Adding and Subtracting Fractions',
  subject: 'Mathematics 6',
  code: 'FRAC26',
  status: 'published',
  starts: -2,
  ends: 12,
  minutes: 0,
  videos: [{ title: 'Adding and Subtracting Fractions', url: 'https://www.youtube.com/watch?v=5juto2ze8Lg' }],
  documents: [{ name: 'Three steps to a common denominator', url: '/handouts/fractions' }],
  pages: [
    {
      type: 'fill-blanks',
      text: `FILL: The top number of a fraction is called the _____.
ANSWER: numerator

FILL: The bottom number of a fraction is called the _____.
ANSWER: denominator

FILL: The least common denominator of 1/4 and 1/6 is _____.
ANSWER: 12

FILL: 2/7 + 3/7 = _____/7
ANSWER: 5

FILL: 1/2 + 1/3 = _____/6
ANSWER: 5`,
    },
    {
      type: 'multiple-choice',
      text: `Q: What is 1/2 + 1/4?
A) 2/6
B) 3/4 [correct]
C) 2/4
D) 1/6

Q: What is 3/4 - 1/2?
A) 2/2
B) 2/4
C) 1/4 [correct]
D) 1/2

Q: Aling Nena uses 1 1/2 cups of rice flour and 3/4 cup of sugar for her bibingka. How many cups are these altogether?
A) 1 3/4
B) 2 1/4 [correct]
C) 1 4/6
D) 2 1/2

Q: Carlo has 5/6 meter of rope and cuts off 1/3 meter. How much rope is left?
A) 1/2 meter [correct]
B) 4/3 meter
C) 4/6 meter
D) 1/3 meter

Q: What is 2 1/3 + 1 1/6?
A) 3 2/9
B) 3 1/6
C) 3 2/6
D) 3 1/2 [correct]`,
    },
  ],
};
