/*
 * Draws every step of every catalogue topic into a page and measures the result for legibility,
 * margins and movement. The checks compare bounding boxes and computed animations, so they need an
 * environment that really lays out SVG. `groundOf` supplies the surface behind a shape or text, on
 * which both the text checks and the animation checks rest. Animations are examined first, because
 * `strays` cancels them and leaves the picture at rest for the other measurements.
 */
import { render } from 'lit-html';
import { describe, expect, it } from 'vitest';
import { contrastRatio } from '../../domain/basics/colors';
import { MAPEH_TOPICS } from '../../domain/laboratory/catalogue';
import { type StepKey, ZERIN_STEPS } from '../../domain/laboratory/cycle';
import type { TopicId } from '../../domain/laboratory/topic';
import { find, showScreen } from '../../testing/screen';
import { stepAnimMap } from './index';

async function draw(topic: TopicId, step: StepKey): Promise<SVGSVGElement> {
  const scenes = await stepAnimMap[topic]!();
  showScreen('<main></main>');
  render(scenes[step](), find('main'));
  return document.querySelector('.step-svg')!;
}

/**
 * Strict comparisons: a box that ends at 100 does not overlap one that starts there. `contains`
 * below does accept shared edges.
 */
const overlap = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

const contains = (outer: DOMRect, inner: DOMRect) =>
  outer.left <= inner.left &&
  inner.right <= outer.right &&
  outer.top <= inner.top &&
  inner.bottom <= outer.bottom;

/** The topmost opaque card, button or disc that is painted under `art` and covers `area`. */
function groundOf(art: Element, area: DOMRect, picture: SVGSVGElement): Element {
  // The query returns document order, which is painting order, so the last match is the topmost.
  // Translucent shapes and paths do not count as ground. The picture's background normally remains
  // as the last resort; an area outside it has no ground at all.
  return [...picture.querySelectorAll(':is(rect, circle)[fill^="#"]:not([opacity])')]
    .filter(shape => shape.compareDocumentPosition(art) & Node.DOCUMENT_POSITION_FOLLOWING)
    .filter(shape => contains(shape.getBoundingClientRect(), area))
    .at(-1)!;
}

/** The room that a text takes in a font that is a tenth wider. */
function widened(text: SVGTextElement): DOMRect {
  const { x, y, width, height } = text.getBoundingClientRect();
  // The extra width grows away from the anchor. A centred text 100 wide at x 50 becomes 110 wide
  // at x 45. A text without an explicit `text-anchor` attribute cannot be measured here.
  const leftShare = { start: 0, middle: 0.5, end: 1 }[text.getAttribute('text-anchor')!]!;
  return new DOMRect(x - width * 0.1 * leftShare, y, width * 1.1, height);
}

/** The picture is as wide as a phone's screen, and the narrowest have 360 px for its 400 units. */
const PHONE_SCALE = 360 / 400;

function textProblems(picture: SVGSVGElement): string[] {
  const texts = [...picture.querySelectorAll('text')];
  return texts.flatMap((text, index) => {
    const box = widened(text);
    // Looks under the text's centre, a rectangle without size. With the whole box, a card that the
    // text sticks out of would be passed over for a larger ground, and the first fault below would
    // go unnoticed.
    const ground = groundOf(text, new DOMRect(box.x + box.width / 2, box.y + box.height / 2), picture);
    // Font size 12 becomes 10.8 px on the narrow phone and passes; 11 becomes 9.9 and fails.
    // Comparing with later texts alone reports a colliding pair once.
    const faults = {
      'leaves its card': !contains(ground.getBoundingClientRect(), box),
      'lies on another text': texts.slice(index + 1).some(other => overlap(box, widened(other))),
      'is too small': Number(text.getAttribute('font-size')) * PHONE_SCALE < 10,
      'is too faint': contrastRatio(text.getAttribute('fill')!, ground.getAttribute('fill')!) < 4.5,
    };
    return Object.entries(faults).flatMap(([fault, found]) =>
      found ? `"${text.textContent}" ${fault}` : [],
    );
  });
}

/** What stands in the margin of 8 units. One unit is allowed, since a text's box is taller than its letters. */
function inMargin(picture: SVGSVGElement): string[] {
  const { x, y, width } = picture.getBoundingClientRect();
  const unit = width / 400;
  // Allows units 7 to 393 across and 7 to 153 down. The first shape, the background, is skipped
  // below, and so is art inside nested svg elements.
  const inside = new DOMRect(x + 7 * unit, y + 7 * unit, 386 * unit, 146 * unit);
  return [...picture.querySelectorAll<SVGElement>('rect, circle, path, text')]
    .slice(1)
    .filter(art => art.ownerSVGElement === picture && !contains(inside, art.getBoundingClientRect()))
    .map(art => art.outerHTML);
}

/**
 * Through its whole run a shape must stay on its panel and touch its resting place.
 * It won't with a wrong transform origin.
 */
function strays(animation: Animation, picture: SVGSVGElement): boolean {
  const effect = animation.effect as KeyframeEffect;
  const shape = effect.target!;
  const { delay, duration } = effect.getTiming();
  // Progress counts from the end of the delay: with a delay of 200 and a duration of 1000, 0.25
  // means 450 ms.
  const places = [0.01, 0.25, 0.5, 0.75].map(progress => {
    animation.currentTime = delay! + Number(duration) * progress;
    return shape.getBoundingClientRect();
  });
  // Must come before `resting` is measured, or the shape would still stand where the last sample
  // put it. Animations that change no transform cannot stray.
  animation.cancel();
  if (!effect.getKeyframes().some(keyframe => keyframe.transform)) return false;
  const resting = shape.getBoundingClientRect();
  const panel = groundOf(shape, resting, picture).getBoundingClientRect();
  // Dots and knobs travel farther than their own size.
  const travels = shape.matches('circle');
  return places.some(place => !contains(panel, place) || !(travels || overlap(place, resting)));
}

describe.each(MAPEH_TOPICS.map(topic => topic.id))('%s', topic => {
  it.each(ZERIN_STEPS.map(step => step.key))('draws a legible picture for %s', async step => {
    const picture = await draw(topic, step);
    expect(picture.getAttribute('viewBox')).toBe('0 0 400 160');
    // `groundOf` falls back on this rectangle, and `inMargin` skips it as the first shape.
    expect(picture.firstElementChild!.matches('rect[width="400"][height="160"][fill="#0f172a"]')).toBe(true);

    const animations = picture.getAnimations({ subtree: true });
    // Topics outside `av-` must not move at all, and `av-capcut` moves in its last look back,
    // `reflect`, alone.
    const moves = topic === 'av-capcut' ? step === 'reflect' : topic.startsWith('av-');
    expect(animations.length > 0).toBe(moves);

    const strayed = animations.filter(animation => strays(animation, picture));
    // Soft expectations let one run report all three lists.
    expect.soft(strayed.map(animation => (animation as CSSAnimation).animationName)).toEqual([]);
    expect.soft(textProblems(picture)).toEqual([]);
    expect.soft(inMargin(picture)).toEqual([]);
  });
});

it.each<[TopicId, StepKey, string, number[]]>([
  ['av-news-broadcasting', 'learn', '.svg-role', [100, 250, 400, 550]],
  ['av-podcast', 'practice', '.svg-pod-prac-waves rect', [0, 80, 160, 240, 320, 400, 480, 560, 640, 720]],
  ['av-stop-motion', 'assess', '.svg-rubric-row', [200, 400, 600, 800]],
  ['av-color-grading', 'simulate', '.svg-cg-knob', [0, 300, 600, 900]],
])('%s, %s: the members of %s move one after another', async (topic, step, selector, delays) => {
  const members = [...(await draw(topic, step)).querySelectorAll(selector)];
  // Compares the first animation of each member in document order, so a missing or extra member
  // fails as well as a wrong delay.
  expect(members.map(member => Math.round(member.getAnimations()[0].effect!.getTiming().delay!))).toEqual(
    delays,
  );
});
