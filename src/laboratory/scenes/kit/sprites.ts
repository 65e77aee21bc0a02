import { type Icon, icon } from './icons';
import { BLACK, CORAL, GOLD, GREEN, shade, tint } from './palette';
import { cellGrid } from './pieces';
import { cloud, picture } from './props';
import type { Art, Box } from './shapes';

/** "#" takes the icon's color, "+" a lighter and "-" a darker shade; "k" is black, "s" skin, "h" hair. */
export function sprite(drawing: string): Icon {
  const pattern = drawing.trim().split(/\s+/);
  const size = 24 / Math.max(pattern.length, pattern[0].length);
  return color =>
    cellGrid((-size * pattern[0].length) / 2, (-size * pattern.length) / 2, size, pattern, {
      '#': color,
      '+': tint(color, 0.55),
      '-': shade(color, 0.3),
      k: BLACK,
      s: '#fcd9a8',
      h: '#92400e',
    });
}

const hero = (handsAndFeet: string) =>
  sprite(`
  ...hhhhh...
  ..hhhhhhh..
  #+#######..
  #.hsksksh..
  ...sssss...
  ....sss....
  ..-#####-..
  .s-##+##-s.
  ${handsAndFeet}`);

export const heroSprite = hero(`
  .s.#####.s.
  ...--.--...
  ..++...++..`);

/** A foot up, both down, the other foot up, both down. The hand on the other side swings with the foot. */
export const walk = [
  hero(`
  .s.#####...
  ..++..--...
  .......++..`),
  heroSprite,
  hero(`
  ...#####.s.
  ...--..++..
  ..++.......`),
  heroSprite,
];

export const coinSprite = sprite(`
  ..####..
  .#++###.
  #+##-##-
  #+##-##-
  #+##-##-
  ####-##-
  .#####-.
  ..----..`);

export const slimeSprite = sprite(`
  ...####...
  ..#++###..
  .#+######.
  .##k##k##.
  ##########
  ###k##k###
  -###kk###-
  .--------.`);

export const heartSprite = sprite(`
  .##...##.
  #++#.####
  #+#######
  ########-
  .######-.
  ..####-..
  ...##-...
  ....-....`);

/** A strip of a platform game: bricks, the hero, coins and a monster. */
export const gameLevel = (box: Box, color: string): Art =>
  picture(box, '#172554', half => [
    cloud(-half * 0.55, 16, 0.8, 0.2),
    cellGrid(-half, 72, 9, ['g'.repeat(Math.ceil(half / 4)), 'ab'.repeat(Math.ceil(half / 8))], {
      g: GREEN,
      a: '#92400e',
      b: '#78350f',
    }),
    icon(heroSprite, -half * 0.5, 54, 36, color),
    [0, 0.3, 0.6].map((along, index) => icon(coinSprite, half * along, index === 1 ? 18 : 26, 13, GOLD)),
    icon(slimeSprite, half * 0.55, 63, 23, CORAL),
  ]);
