/*
 * Rates a deck out of 100 and breaks the score down for display. One pass over the slides makes
 * the counts, and six weighted items, whose maxima add up to 100, turn them into points. Each item
 * is rounded before the sum, so the shown values add up exactly to the total. The text in each
 * item's detail comes from the same counts as its points.
 */
import { isAssessmentPart, type Slide } from './deck';

const TARGET_SLIDES = 25;
const STRUCTURE = {
  Objectives: /objective|layunin/i,
  Takeaways: /takeaway|paglalahat|natutunan/i,
  References: /reference|sanggunian/i,
};

/**
 * 10 slides of 25 earn round(10 / 25 * 20) = 8; 30 would earn 24, but stop at the maximum of 20. A
 * total of 0 gives 0 instead of NaN, so a deck without assessments gets none of the 15 points for
 * answer keys and can reach 85.
 */
const item = (label: string, max: number, count: number, total: number, detail: string) => ({
  label,
  max,
  detail,
  value: total ? Math.min(max, Math.round((count / total) * max)) : 0,
});

export type DeckQualityItem = ReturnType<typeof item>;

const gradeOf = (score: number): 'Excellent' | 'Good' | 'Fair' | 'Needs Work' =>
  score >= 85 ? 'Excellent' : score >= 70 ? 'Good' : score >= 50 ? 'Fair' : 'Needs Work';

export function scoreDeck(slides: Slide[], hasPicture: (slide: Slide) => boolean) {
  const total = slides.length;
  if (!total) return null;
  const pictured = slides.filter(hasPicture).length;
  const noted = slides.filter(slide => slide.speakerNotes.trim()).length;
  const described = slides.filter(slide => slide.visualDescription.trim()).length;
  const assessments = slides.filter(isAssessmentPart);
  const answered = assessments.filter(slide => slide.answer.trim()).length;
  const answers = assessments.length
    ? `${answered}/${assessments.length} assessments have answers`
    : 'No assessment slides';
  const structure = Object.entries(STRUCTURE).map(([name, word]) => ({
    name,
    isThere: slides.some(({ part }) => word.test(part)),
  }));
  const structureFound = structure.filter(({ isThere }) => isThere).length;
  const structureMarks = structure.map(({ name, isThere }) => `${isThere ? '✓' : '✗'} ${name}`);
  const share = (count: number, what: string) => `${count}/${total} ${what}`;

  const breakdown = [
    item('Slide Volume', 20, total, TARGET_SLIDES, `${total} slides (target: ${TARGET_SLIDES}+)`),
    item('Visual Coverage', 20, pictured, total, share(pictured, 'slides have images')),
    item('Speaker Notes', 20, noted, total, share(noted, 'slides have notes')),
    item('Answer Keys', 15, answered, assessments.length, answers),
    item('Structure', 15, structureFound, structure.length, structureMarks.join(', ')),
    item('Visual Descriptions', 10, described, total, share(described, 'slides have visual descriptions')),
  ];
  const score = breakdown.reduce((sum, { value }) => sum + value, 0);
  // Assessments also count in the total, so each takes 5.5 minutes: 10 slides with 2 assessments
  // make 25 + 6 = 31.
  return {
    score,
    label: gradeOf(score),
    breakdown,
    estimatedMinutes: Math.round(total * 2.5 + assessments.length * 3),
    totalSlides: total,
    slidesWithImages: pictured,
    slidesWithNotes: noted,
    assessmentCount: assessments.length,
  };
}

export type DeckQuality = NonNullable<ReturnType<typeof scoreDeck>>;
