/*
 * A science lesson as data, with three kinds of question. The multiple-choice and matching pages
 * are typed out as text, while trueFalse builds the true-false page from statements and their
 * truth as the module loads, which leaves the notation of that page to the question type's own
 * writer.
 */
import { type SampleLesson, trueFalse } from '../sample-lesson';

/**
 * The test of the learning materials finds this lesson by the code PLANET and expects its first
 * document to mention Neptune, so code, handout and test change together. In the matching page
 * each letter from A to H is used once, and reordering RIGHT means rewriting ANSWERS: 1-C gives
 * Mercury "The smallest planet". The true-false statements are object keys, so a sentence entered
 * twice would leave a single question.
 */
export const planets: SampleLesson = {
  title: 'The Planets of the Solar System',
  subject: 'Science 6',
  code: 'PLANET',
  status: 'published',
  starts: -5,
  ends: 9,
  minutes: 40,
  videos: [{ title: 'Solar System 101', url: 'https://www.youtube.com/watch?v=libKVRa01L8' }],
  documents: [{ name: 'The planets at a glance', url: '/handouts/planets' }],
  pages: [
    {
      type: 'multiple-choice',
      text: `Q: Which planet is closest to the Sun?
A) Venus
B) Earth
C) Mercury [correct]
D) Mars

Q: Which planet is called the Red Planet?
A) Jupiter
B) Mars [correct]
C) Venus
D) Saturn

Q: Which is the largest planet of the Solar System?
A) Saturn
B) Earth
C) Neptune
D) Jupiter [correct]

Q: Why is Venus hotter than Mercury, although it is farther from the Sun?
A) Its thick air traps the heat [correct]
B) It has many moons
C) It is made of fire
D) It turns faster

Q: What force keeps the planets moving around the Sun?
A) Friction
B) Gravity [correct]
C) Magnetism
D) Wind

Q: Between which two planets does the main asteroid belt lie?
A) Earth and Mars
B) Jupiter and Saturn
C) Mars and Jupiter [correct]
D) Uranus and Neptune

Q: Which group names only rocky planets?
A) Jupiter, Saturn, Uranus, Neptune
B) Mercury, Venus, Earth, Mars [correct]
C) Earth, Mars, Jupiter, Saturn
D) Venus, Earth, Uranus, Neptune

Q: About how long does the Earth take to travel once around the Sun?
A) 24 hours
B) 30 days
C) 365 days [correct]
D) 12 years`,
    },
    {
      type: 'true-false',
      text: trueFalse({
        'The Sun is a star.': true,
        'Saturn is the only planet with rings.': false,
        'A year on Neptune is longer than a year on Earth.': true,
        'The Earth is the only planet that has a moon.': false,
        'Pluto is now called a dwarf planet.': true,
      }),
    },
    {
      type: 'matching',
      text: `MATCH: Match each planet with what makes it special.

LEFT:
1. Mercury
2. Venus
3. Earth
4. Mars
5. Jupiter
6. Saturn
7. Uranus
8. Neptune

RIGHT:
A. Has oceans of liquid water and living things
B. Spins tipped over on its side
C. The smallest planet
D. The planet farthest from the Sun
E. Known for its wide, bright rings
F. Has the Great Red Spot, a giant storm
G. Home of Olympus Mons, a volcano taller than any on Earth
H. Almost as large as the Earth and covered by thick clouds

ANSWERS:
1-C
2-H
3-A
4-G
5-F
6-E
7-B
8-D`,
    },
  ],
};
