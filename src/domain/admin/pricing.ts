/**
 * Turns daily amounts of AI work into neurons and a monthly bill in dollars and pesos.
 * simulateCost takes its rates from PRICING and charges the part of a day's neurons that overageOf
 * finds above the free allowance.
 */
export const PRICING = {
  freeNeuronsPerDay: 10_000,
  usdPerNeuron: 0.000011,
  monthlyBaseUsd: 5,
  phpPerUsd: 56.5,
  daysPerMonth: 30,
  assistantRequestsPerDay: 1500,
  neuronsPerLessonPlan: 380,
  neuronsPerDeck: 750,
  neuronsPerImage: 43.2,
};

export const overageOf = (neurons: number, allowance = PRICING.freeNeuronsPerDay): number =>
  Math.max(0, neurons - allowance);

/** The monthly bill, if every day were like this one. */
export function simulateCost({ lessons, decks, images }: Record<'lessons' | 'decks' | 'images', number>) {
  const neurons = Math.round(
    lessons * PRICING.neuronsPerLessonPlan +
      decks * PRICING.neuronsPerDeck +
      images * PRICING.neuronsPerImage,
  );
  // The share of the day's use that the free allowance covers: 11000 neurons give 10000 / 11000,
  // or 91. With no use, the `|| 1` avoids 0 / 0 and the result is 0.
  const coverage = Math.round((Math.min(neurons, PRICING.freeNeuronsPerDay) / (neurons || 1)) * 100);
  const dailyUsd = overageOf(neurons) * PRICING.usdPerNeuron;
  const monthlyUsd = PRICING.monthlyBaseUsd + dailyUsd * PRICING.daysPerMonth;
  return { neurons, coverage, dailyUsd, monthlyUsd, monthlyPhp: monthlyUsd * PRICING.phpPerUsd };
}

/**
 * The first part found in the model's name wins, so the order matters.
 */
const RATE_NOTES = [
  ['70b', '26.7k in / 204.8k out (per 1M tokens)'],
  ['8b', '25.6k in / 75.1k out (per 1M tokens)'],
  ['flux', '43.2 neurons / image flat'],
  ['gemma', '9.1k in / 27.3k out (per 1M tokens)'],
];

export const rateNote = (model: string): string =>
  RATE_NOTES.find(([part]) => model.includes(part))?.[1] ?? 'Standard Token Pricing';
