/*
 * A history lesson in Filipino, kept as data, whose time is already over. It goes through
 * identification, matching and true-false questions to a short essay; trueFalse writes the
 * true-false page, and the other pages are typed out. The sentences under essays answer the essay
 * page, and any opening may meet any reasons and ending.
 */
import { type SampleLesson, trueFalse } from '../sample-lesson';

/**
 * From -12 to -3 the lesson was open for nine days and closed three days ago. Identification
 * answers list full name, surname and spellings with an accent or a title, parted by slashes. The
 * reasons say "siya" and "niya" instead of a name, so they fit whichever hero the opening picks; a
 * reason that names one would clash with other openings. The shortest essay has 8 + 9 + 9 + 9 = 35
 * words, above the minimum of 25.
 */
export const revolution: SampleLesson = {
  title: 'Ang Himagsikang Pilipino',
  subject: 'Araling Panlipunan 6',
  code: 'BAYANI',
  status: 'published',
  starts: -12,
  ends: -3,
  minutes: 45,
  documents: [{ name: 'Talaan ng mahahalagang pangyayari', url: '/handouts/himagsikan' }],
  pages: [
    {
      type: 'identification',
      text: `ID: Siya ang kinilalang Supremo ng Katipunan.
ANSWER: Andres Bonifacio / Bonifacio

ID: Siya ang sumulat ng Noli Me Tangere at El Filibusterismo.
ANSWER: Jose Rizal / Rizal / José Rizal / Dr. Jose Rizal

ID: Siya ang tinaguriang Utak ng Katipunan.
ANSWER: Emilio Jacinto / Jacinto

ID: Kilala siya bilang Tandang Sora at kinupkop niya ang mga sugatang Katipunero.
ANSWER: Melchora Aquino / Aquino

ID: Siya ang naging pangulo ng Unang Republika ng Pilipinas.
ANSWER: Emilio Aguinaldo / Aguinaldo

ID: Ito ang pahayagan ng Katipunan.
ANSWER: Kalayaan / Ang Kalayaan`,
    },
    {
      type: 'matching',
      text: `MATCH: Itambal ang bawat pangyayari sa petsa nito.

LEFT:
1. Itinatag ang Katipunan
2. Binaril si Jose Rizal sa Bagumbayan
3. Idinaos ang Kumbensiyon sa Tejeros
4. Ipinahayag ang kalayaan sa Kawit, Cavite
5. Pinasinayaan ang Unang Republika sa Malolos

RIGHT:
A. Disyembre 30, 1896
B. Hulyo 7, 1892
C. Enero 23, 1899
D. Marso 22, 1897
E. Hunyo 12, 1898

ANSWERS:
1-B
2-A
3-D
4-E
5-C`,
    },
    {
      type: 'true-false',
      text: trueFalse({
        'Pinunit ng mga Katipunero ang kanilang sedula bilang tanda ng paglaban sa Espanya.': true,
        'Si Marcela Agoncillo ang nanguna sa pagtahi ng watawat ng Pilipinas.': true,
        'Si Apolinario Mabini ang lumikha ng himig ng Lupang Hinirang.': false,
        'Nilagdaan ang Kasunduan sa Biak-na-Bato noong 1897.': true,
      }),
    },
    {
      type: 'essay',
      text: `ESSAY: Aling katangian ng ating mga bayani ang nais mong tularan? Ipaliwanag kung bakit. (Minimum 25 words)
POINTS: 5`,
    },
  ],
  essays: {
    openings: [
      'Nais kong tularan ang katapangan ni Andres Bonifacio.',
      'Para sa akin, ang pagmamahal ni Rizal sa pag-aaral ang pinakamagandang tularan.',
      'Hinahangaan ko ang pagiging matulungin ni Melchora Aquino.',
      'Gusto kong maging masipag at matapat tulad ni Emilio Jacinto.',
    ],
    reasons: [
      'Hindi siya natakot kahit mahirap ang kalagayan ng bayan noon.',
      'Inuna niya ang kapakanan ng kapuwa bago ang sarili.',
      'Ipinakita niya na kahit karaniwang tao ay may magagawa para sa bayan.',
      'Hindi siya sumuko kahit marami ang tumutol sa kaniya.',
      'Ginamit niya ang kaniyang talino para sa kabutihan ng lahat.',
    ],
    endings: [
      'Sa paaralan, tutulong ako sa mga kaklase kong nahihirapan.',
      'Kaya mag-aaral akong mabuti para makatulong sa aking pamilya.',
      'Kahit bata pa ako, maipakikita ko ito sa bahay at sa klase.',
    ],
  },
};
