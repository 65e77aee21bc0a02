import { lookUp } from './checks';

export const NEUTRAL_GRADE = { brightness: 100, contrast: 100, saturation: 100, temp: 0, tint: 0 };

export type Grade = typeof NEUTRAL_GRADE;

export const LOOKS = {
  none: { label: 'None', chain: '' },
  'orange-teal': {
    label: 'Orange & Teal',
    chain: 'contrast(110%) saturate(120%) sepia(15%) hue-rotate(-10deg)',
  },
  vintage: { label: 'Vintage', chain: 'sepia(40%) contrast(90%) saturate(80%) brightness(105%)' },
  noir: { label: 'Noir B&W', chain: 'grayscale(100%) contrast(130%) brightness(95%)' },
  golden: { label: 'Golden Hour', chain: 'sepia(30%) saturate(130%) brightness(110%) hue-rotate(-15deg)' },
  // Half a turn alone would make blue things orange. The sepia between two of them comes out as a blue wash.
  cool: {
    label: 'Cool Blue',
    chain: 'hue-rotate(180deg) sepia(70%) hue-rotate(180deg) saturate(110%) contrast(105%) brightness(95%)',
  },
};

/** A tint replaces the temperature's turn of the hue. */
function hueAngle({ temp, tint }: Grade): number {
  if (tint) return Math.sign(tint) * (90 + 0.2 * Math.abs(tint));
  return temp < 0 ? 180 + 0.3 * -temp : 0.3 * temp;
}

const tenths = (value: number) => Number(value.toFixed(1));

const _cgApplyLUT = (look: string, sliderChain: string): string =>
  `${sliderChain} ${lookUp(LOOKS, look)?.chain ?? ''}`.trim();

/** The CSS filter of the five sliders, followed by that of a look. */
export function gradeChain(grade: Grade, look: string): string {
  const sliders = [
    `brightness(${grade.brightness}%)`,
    `contrast(${grade.contrast}%)`,
    `saturate(${grade.saturation}%)`,
    `hue-rotate(${tenths(hueAngle(grade))}deg)`,
    `sepia(${tenths(0.3 * Math.max(0, grade.temp))}%)`,
  ];
  return _cgApplyLUT(look, sliders.join(' '));
}
