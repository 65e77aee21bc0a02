const reporter = 'Paolo Dimaano';
const teacher = 'Liza Manalo';
const school = 'Bagong Sikat National High School';

/**
 * The worked example of the news lessons, and the news studio's sample script: one story, written for the
 * ear. The people and the school are invented.
 */
export const SAMPLE_NEWS = {
  reporter,
  teacher,
  school,
  greeting: `Good morning, I am ${reporter} for Ovrana Online News.`,
  lead: `Three hundred students join today's book parade for Reading Month at ${school}.`,
  body: [
    'They march in homemade costumes of their favorite characters, from Maria Makiling to Lam-ang.',
    `English teacher ${teacher} organizes the parade to get more students reading for fun.`,
  ].join(' '),
  close: [
    'The school plans to hold the parade every year.',
    `For Ovrana Online News, this is ${reporter} reporting.`,
  ].join(' '),
} as const;

const { greeting, lead, body, close } = SAMPLE_NEWS;

export const SAMPLE_NEWS_SCRIPT = [greeting, lead, body, close].join(' ');
