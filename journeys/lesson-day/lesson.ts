/**
 * Holds one lesson twice over: PAGES is the text a teacher fills into the editor, ANSWERS is what
 * a student says to the questions that come of it. The keys of PAGES double as assessment types,
 * because publishLesson picks each page's type and text box by them. The keys of ANSWERS must
 * equal the questions as a student is asked them, or Student.answerTo throws; so whoever rewords a
 * question changes both tables.
 */
export const CODE = 'BAYAN7';
export const VIDEO = 'islands7641';

/** The pages of the assessment, as a teacher types them. */
export const PAGES = {
  'Multiple Choice': `
Q: Which city is the capital of the Philippines?
A) Cebu City
B) Manila [correct]
C) Davao City
D) Baguio

Q: Which of these is the largest island?
A) Luzon [correct]
B) Samar
C) Panay

Q: Which animal is the tamaraw?
A) A bird
B) A fish
C) A small buffalo [correct]`,
  'True or False': `
Q: Mayon Volcano stands in Albay.
A) True [correct]
B) False

Q: Taal Lake lies in Mindanao.
A) True
B) False [correct]`,
  'Matching Type': `
MATCH: Match each festival with its place.
LEFT:
1. Sinulog
2. Ati-Atihan
3. Panagbenga
RIGHT:
A. Baguio
B. Cebu
C. Kalibo
ANSWERS:
1-B
2-C
3-A`,
  Identification: `
ID: Who wrote "Noli Me Tángere"?
ANSWER: JOSÉ RIZAL / JOSE RIZAL / RIZAL`,
  'Fill in the Blanks': `
FILL: The longest river of Luzon is the _____ River.
ANSWER: Cagayan`,
  Enumeration: `
ENUM: List 3 colors of the Philippine flag.
ANSWERS:
- Blue
- Red
- White
- Yellow`,
  Essay: `
ESSAY: Why should we take care of our rivers? (Minimum 10 words)
POINTS: 10`,
};

/**
 * Seventeen words, which is above the minimum of 10 that the question sets.
 */
export const ESSAY = 'They give us water, fish and rice. “Kapag ubos na ang isda, ubos na rin ang baryo.”';

/** What a student who has studied the lesson answers to each question. */
export const ANSWERS: Record<string, string> = {
  'Which city is the capital of the Philippines?': 'Manila',
  'Which of these is the largest island?': 'Luzon',
  'Which animal is the tamaraw?': 'A small buffalo',
  'Mayon Volcano stands in Albay.': 'True',
  'Taal Lake lies in Mindanao.': 'False',
  Sinulog: 'Cebu',
  'Ati-Atihan': 'Kalibo',
  Panagbenga: 'Baguio',
  'Who wrote "Noli Me Tángere"?': 'rizal',
  'The longest river of Luzon is the _____ River.': 'Cagayan',
  'Item 1': 'yellow',
  'Item 2': 'the red',
  'Item 3': 'Blue',
  'Why should we take care of our rivers? (Minimum 10 words)': ESSAY,
};
