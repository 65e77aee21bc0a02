/*
 * A sixth-grade science lesson for the sample class, kept as plain data in the shape of
 * SampleLesson, with no logic of its own. Its pages hold question text in a typed notation (FILL,
 * ENUM, ESSAY), which the sample class's test runs through readPage and expects back without
 * problems. The essays are sentences to be combined into students' answers to the essay page, so
 * that page and those sentences belong together.
 */
import type { SampleLesson } from '../sample-lesson';

/**
 * Days count from today: -1 and 6 mean that the lesson opened yesterday and has six days left. A
 * slash parts the accepted wordings of a blank, and an ENUM list may hold more than it asks for,
 * such as 14 items for 5. The shortest essay that the parts allow has 20 + 12 + 14 + 9 = 55 words,
 * above the 40 that the question demands; shorter sentences must not push that sum below 40.
 */
export const earthquakes: SampleLesson = {
  title: 'Ready for an Earthquake',
  subject: 'Science 6',
  code: 'LINDOL',
  status: 'published',
  starts: -1,
  ends: 6,
  minutes: 60,
  documents: [{ name: 'Checklist: the family emergency bag', url: '/handouts/emergency-bag' }],
  pages: [
    {
      type: 'fill-blanks',
      text: `FILL: A crack in the Earth's crust along which rocks move is called a _____.
ANSWER: fault / fault line

FILL: The place inside the Earth where an earthquake begins is called its _____.
ANSWER: focus / hypocenter

FILL: The point on the ground right above that place is called the _____.
ANSWER: epicenter / epicentre

FILL: Giant waves that an earthquake under the sea can cause are called a _____.
ANSWER: tsunami

FILL: The instrument that records the shaking of the ground is the _____.
ANSWER: seismograph / seismometer`,
    },
    {
      type: 'enumeration',
      text: `ENUM: Give the 3 things to do, in order, while the ground is shaking
ANSWERS:
- Duck
- Cover
- Hold
- Drop
- Hold on

ENUM: Name 5 things that belong in a family emergency bag
ANSWERS:
- Water
- Food
- Flashlight
- First aid kit
- Whistle
- Radio
- Batteries
- Medicine
- Clothes
- Money
- Documents
- Blanket
- Soap
- Face mask`,
    },
    {
      type: 'essay',
      text: `ESSAY: Your family lives near the sea, and the ground begins to shake strongly. What would you do during and after the earthquake, and why? (Minimum 40 words)
POINTS: 10`,
    },
  ],
  essays: {
    openings: [
      'When the ground shakes I will duck, cover and hold under a strong table, because things may fall on me.',
      'First I will stay calm and protect my head, and I will hold on to the leg of the table until the shaking stops.',
      'My family has practiced this at home. We duck, cover and hold, and we stay away from windows and cabinets.',
    ],
    reasons: [
      'After the shaking we will go to higher ground at once, because a tsunami can come in a few minutes.',
      'We will not wait for a warning, since a strong earthquake near the sea is already the warning.',
      'I will help my lola and my little brother, because they cannot run fast.',
      'We will bring our emergency bag with water, food and a flashlight.',
      'We will walk and not ride a car, because the road may be broken or full of people.',
      'I will wear my shoes, because there may be broken glass on the floor.',
    ],
    endings: [
      'We will go home only when PHIVOLCS or the barangay says that it is safe.',
      'There can be aftershocks, so we will stay in an open place and listen to the radio.',
      'When we are prepared, we are not so afraid.',
    ],
  },
};
