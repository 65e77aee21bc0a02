import type { TemplateResult } from 'lit-html';
import { arrowIcon, checkIcon, crossIcon, type Icon, icon, medalIcon } from './icons';
import { AMBER, CORAL, EMERALD, GREY, inkOn, mix, PANEL, SLATE, STEEL, WHITE } from './palette';
import { button, caption, emblem, frame, heading, label, panel, smallPrint } from './pieces';
import { bulb } from './props';
import {
  type Art,
  at,
  type Box,
  circle,
  columns,
  line,
  middle,
  moving,
  nth,
  rect,
  rows,
  text,
} from './shapes';

// The scenes that the audio-visual topics share. A topic that names no series of classes stays still.

/** Adds the class by which scenes.css moves this piece in every topic. */
const shared = (piece: string, series: string | undefined, index: number) =>
  series && `${piece} ${nth(series, index)}`;

/** A column at the left of the picture. */
export const numberedSteps = (
  series: string,
  steps: [title: string, hint: string, color: string][],
  width = 142,
): Art =>
  rows([8, 8, width, 144], steps.length, 5).map((box, index) => {
    const [title, hint, color] = steps[index];
    const [, y] = middle(box);
    return moving(
      shared('svg-step', series, index),
      panel(box),
      circle(22, y, 10, color),
      label(22, y, String(index + 1), inkOn(color)),
      text(37, y - 6, title, WHITE, { bold: true, anchor: 'start' }),
      smallPrint(37, y + 6.5, hint, 'start'),
    );
  });

/** Cards that each show a person or a piece of equipment, with a dot in the card's color. */
export const iconCards = (
  box: Box,
  series: string,
  cards: [name: string, symbol: Icon, color: string][],
): Art =>
  columns(box, cards.length).map((card, index) => {
    const [name, symbol, color] = cards[index];
    const [x, y, width, height] = card;
    return moving(
      nth(series, index),
      panel(card, color),
      circle(x + 9, y + 9, 3, color),
      icon(symbol, x + width / 2, y + height / 2 - 7, height - 28, color),
      label(x + width / 2, y + height - 10, name),
    );
  });

interface QuizBoard {
  series?: string;
  footer?: string;
  /** An answer that is a drawing has 108 x 40 units about the origin. */
  pairs: { question: string; symbol: Icon; answer: string | Art; wrong?: boolean }[];
}

export function quizBoard({ series, footer, pairs }: QuizBoard): TemplateResult {
  const cards = rows([10, 12, 380, footer ? 120 : 136], 2, 10).map((row, index) => {
    const { question, symbol, answer, wrong } = pairs[index];
    const [left, right] = columns(row, 2, 22);
    const [, y] = middle(row);
    const verdict = wrong ? CORAL : EMERALD;
    return [
      moving(
        shared('svg-question', series, index * 2),
        panel(left, AMBER),
        emblem(symbol, 37, y, 20, AMBER),
        question === '?'
          ? label(118, y, question, AMBER, 32)
          : text(64, y, question, WHITE, { size: 12, bold: true, anchor: 'start' }),
      ),
      icon(arrowIcon, 200, y, 12, GREY),
      moving(
        shared('svg-answer', series, index * 2 + 1),
        panel(right, verdict),
        circle(235, y, 15, mix(PANEL, verdict, 0.22)),
        icon(wrong ? crossIcon : checkIcon, 235, y, 18, verdict),
        typeof answer === 'string'
          ? text(258, y, answer, WHITE, { size: 12, bold: true, anchor: 'start' })
          : at(320, y, 1, answer),
      ),
    ];
  });
  return frame(cards, footer ? caption(footer) : undefined);
}

interface RubricCard {
  title: string;
  color: string;
  symbol: Icon;
  series?: string;
  scores: [criterion: string, points: number][];
  outOf: number;
}

/** The lowest score is marked amber. */
export function rubricCard({ title, color, symbol, series, scores, outOf }: RubricCard): TemplateResult {
  const points = scores.map(([, score]) => score);
  const total = points.reduce((sum, score) => sum + score);
  return frame(
    emblem(symbol, 47, 82, 38, color),
    emblem(medalIcon, 353, 82, 38, color),
    panel([94, 13, 212, 139], STEEL),
    rect([174, 9, 52, 10], GREY, 3),
    rect([190, 12, 20, 3], SLATE, 1.5),
    heading(title, WHITE, 30),
    rows([102, 41, 196, 81], 4, 3).map(([x, y, , height], index) => {
      const [criterion, score] = scores[index];
      const chip = score === Math.min(...points) ? AMBER : EMERALD;
      return moving(
        shared('svg-rubric-row', series, index),
        rect([x, y, 148, height], SLATE, 4),
        criterion
          ? text(x + 8, y + height / 2, criterion, WHITE, { anchor: 'start' })
          : line(`M${x + 10} ${y + height / 2}h${score * 5}`, GREY, 3),
        button([x + 152, y, 44, height], String(score), chip, { symbol: checkIcon }),
      );
    }),
    button([102, 127, 196, 19], `Total: ${total}/${outOf}`, color),
  );
}

interface Reflection {
  color: string;
  /** such as "svg-pod"; without it only the glow moves */
  prefix?: string;
  thoughts: [symbol: Icon, firstLine: string, secondLine: string][];
  footer?: string;
}

export function bulbWithBubbles({ color, prefix, thoughts, footer }: Reflection): TemplateResult {
  const y = footer ? 60 : 66;
  const outline = { stroke: color, strokeWidth: 1.5 };
  return frame(
    moving(prefix && `svg-bulb ${prefix}-bulb`, bulb(200, y + 7, footer ? 1.1 : 1.25, 'svg-bulb-glow')),
    thoughts.map(([symbol, firstLine, secondLine], index) => {
      const inwards = index ? -1 : 1;
      const x = 200 - inwards * 132;
      return moving(
        shared('svg-thought', prefix && `${prefix}-thought`, index),
        circle(x, y, 48, PANEL, outline),
        icon(symbol, x, y - 22, 28, color),
        label(x, y + 6, firstLine, WHITE, 13),
        label(x, y + 22, secondLine, WHITE, 13),
        circle(x + inwards * 43, y + 44, 6, color),
        circle(x + inwards * 57, y + 55, 3.5, color),
      );
    }),
    footer ? caption(footer) : undefined,
  );
}
