import type { TemplateResult } from 'lit-html';
import { checkIcon, type Icon, icon, starIcon } from './icons';
import {
  BACKDROP,
  BLUE,
  GOLD,
  GREEN,
  GREY,
  inkOn,
  legible,
  PANEL,
  SLATE,
  STEEL,
  stepColor,
  WHITE,
} from './palette';
import { caption, emblem, frame, heading, label, panel, roundButton, track } from './pieces';
import { bulb } from './props';
import { type Art, type Box, columns, middle, path, rect, ring } from './shapes';

// The scenes that the music and game topics share. None of them moves.

interface QuizCard {
  title: string;
  color: string;
  symbol: Icon;
  question: string;
  /** the correct one first */
  answers: [words: string, symbol: Icon][];
  markColor?: string;
}

export const quizCard = ({
  title,
  color,
  symbol,
  question,
  answers,
  markColor = GREEN,
}: QuizCard): TemplateResult =>
  frame(
    heading(title, color),
    path('M44 90v13l16-13z', PANEL),
    rect([8, 30, 384, 64], PANEL, 7),
    emblem(symbol, 41, 62, 25, color),
    label(229, 62, question, WHITE, 12),
    columns([8, 107, 384, 45], 2).map((box, index) => {
      const [words, answerSymbol] = answers[index];
      const [x, y] = middle(box);
      const fill = index ? SLATE : markColor;
      const ink = inkOn(fill);
      return [
        rect(box, fill, 7),
        icon(answerSymbol, x - 70, y, 26, ink),
        label(x + 2, y, words, ink, 12),
        index ? ring(x + 74, y, 8, GREY, 1.5) : roundButton(x + 74, y, 9, ink, checkIcon, fill),
      ];
    }),
  );

interface CreatePair {
  title: string;
  color: string;
  /** the learner's work, then the outside tool */
  cards: [name: string, draw: (box: Box) => Art][];
  footnote: string;
}

export const createPair = ({
  title,
  color,
  cards: [[work, drawWork], [tool, drawTool]],
  footnote,
}: CreatePair): TemplateResult =>
  frame(
    heading(title, stepColor('create')),
    panel([9, 30, 186, 103], color),
    drawWork([18, 39, 168, 70]),
    label(102, 122, work, WHITE, 12),
    panel([205, 30, 186, 103], BLUE),
    rect([236, 38, 124, 68], BACKDROP, 4, { stroke: GREY, strokeWidth: 2 }),
    path('M222 105h152q0 6-7 6H229q-7 0-7-6z', GREY),
    rect([286, 105, 24, 2.5], STEEL, 1),
    drawTool([243, 44, 110, 55]),
    label(298, 122, tool, WHITE, 12),
    caption(footnote),
  );

export const rubricRow = (
  title: string,
  color: string,
  criteria: [name: string, points: number, symbol: Icon][],
): TemplateResult =>
  frame(
    heading(title, stepColor('assess')),
    columns([8, 30, 384, 100], criteria.length).map((box, index) => {
      const [name, points, symbol] = criteria[index];
      const [x] = middle(box);
      return [
        rect(box, SLATE, 7),
        emblem(symbol, x, 60, 23, legible(color)),
        label(x, 95, name),
        label(x, 115, String(points), legible(GREEN), 18),
      ];
    }),
    track(8, 143, 384, 0.75, GREEN),
    icon(starIcon, 296, 143, 17, GOLD),
  );

/** Four of the topic's props stand about the lamp. */
export const lamp = (question: string, color: string, props: [Icon, Icon, Icon, Icon]): TemplateResult =>
  frame(
    bulb(200, 52, 0.92),
    emblem(props[0], 44, 70, 31, color),
    emblem(props[1], 113, 40, 23, color),
    emblem(props[2], 287, 40, 23, color),
    emblem(props[3], 356, 70, 31, color),
    label(200, 124, question, WHITE, 13),
    caption('Write or record your reflection', 144),
  );
