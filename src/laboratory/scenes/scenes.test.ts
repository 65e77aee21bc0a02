import { render } from 'lit-html';
import { describe, expect, it } from 'vitest';
import { MAPEH_TOPICS } from '../../domain/laboratory/catalogue';
import { type StepKey, ZERIN_STEPS } from '../../domain/laboratory/cycle';
import type { TopicId } from '../../domain/laboratory/topic';
import { showScreen } from '../../testing/screen';
import { element } from '../testing';
import { stepAnimMap } from './index';
import { contrast } from './kit';

async function draw(topic: TopicId, step: StepKey): Promise<SVGSVGElement> {
  const { scenes } = await stepAnimMap[topic]!();
  showScreen('<main></main>');
  render(scenes[step](), element('main'));
  return document.querySelector('.step-svg')!;
}

const overlap = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

const contains = (outer: DOMRect, inner: DOMRect) =>
  outer.left <= inner.left &&
  inner.right <= outer.right &&
  outer.top <= inner.top &&
  inner.bottom <= outer.bottom;

/** The topmost opaque card, button or disc that is painted under the middle of a text. */
function groundOf(text: SVGTextElement, picture: SVGSVGElement): Element {
  const { x, y, width, height } = text.getBoundingClientRect();
  const centre = new DOMRect(x + width / 2, y + height / 2);
  return [...picture.querySelectorAll(':is(rect, circle)[fill^="#"]:not([opacity])')]
    .filter(shape => shape.compareDocumentPosition(text) & Node.DOCUMENT_POSITION_FOLLOWING)
    .filter(shape => contains(shape.getBoundingClientRect(), centre))
    .at(-1)!;
}

function textProblems(picture: SVGSVGElement): string[] {
  const texts = [...picture.querySelectorAll('text')];
  return texts.flatMap((text, index) => {
    const box = text.getBoundingClientRect();
    const ground = groundOf(text, picture);
    const faults = {
      'leaves its card': !contains(ground.getBoundingClientRect(), box),
      'lies on another text': texts
        .slice(index + 1)
        .some(other => overlap(box, other.getBoundingClientRect())),
      'is too small': Number(text.getAttribute('font-size')) < 9,
      'is too faint': contrast(text.getAttribute('fill')!, ground.getAttribute('fill')!) < 4.5,
    };
    return Object.entries(faults).flatMap(([fault, found]) =>
      found ? `"${text.textContent}" ${fault}` : [],
    );
  });
}

/** Halfway through its run a shape must still touch its resting place; it won't with a wrong transform origin. */
function strays(animation: Animation): boolean {
  const effect = animation.effect as KeyframeEffect;
  const { delay, duration } = effect.getTiming();
  animation.currentTime = delay! + Number(duration) / 2;
  const moved = effect.target!.getBoundingClientRect();
  animation.cancel();
  const resting = effect.target!.getBoundingClientRect();
  // Dots and knobs travel farther than their own size.
  const travels = effect.target!.matches('circle');
  return !travels && !overlap(moved, resting);
}

describe.each(MAPEH_TOPICS.map(topic => topic.id))('%s', topic => {
  it.each(ZERIN_STEPS.map(step => step.key))('draws a legible picture for %s', async step => {
    const picture = await draw(topic, step);
    expect(picture.getAttribute('viewBox')).toBe('0 0 400 160');
    expect(picture.firstElementChild!.matches('rect[width="400"][height="160"][fill="#0f172a"]')).toBe(true);

    const animations = picture.getAnimations({ subtree: true });
    const moves = topic === 'av-capcut' ? step === 'reflect' : topic.startsWith('av-');
    expect(animations.length > 0).toBe(moves);

    expect(animations.filter(strays)).toHaveLength(0);
    expect(textProblems(picture)).toEqual([]);
  });
});

it.each<[TopicId, StepKey, string, number[]]>([
  ['av-news-broadcasting', 'learn', '.svg-role', [100, 250, 400, 550]],
  ['av-podcast', 'practice', '.svg-pod-prac-waves rect', [0, 80, 160, 240, 320, 400, 480, 560, 640, 720]],
  ['av-stop-motion', 'assess', '.svg-rubric-row', [200, 400, 600, 800]],
  ['av-color-grading', 'simulate', '.svg-cg-knob', [0, 300, 600, 900]],
])('%s, %s: the members of %s move one after another', async (topic, step, selector, delays) => {
  const members = [...(await draw(topic, step)).querySelectorAll(selector)];
  expect(members.map(member => Math.round(member.getAnimations()[0].effect!.getTiming().delay!))).toEqual(
    delays,
  );
});
