/*
 * Draws slide pictures, one by one or for the whole deck, and turns the outcome into stored
 * pictures, messages and progress. Drawing goes through drawPicture, which marks the slide as
 * busy, lets tryRepeatedly ask up to five times through requestPicture, then records the picture
 * or the failure. The open deck and the isDrawing flags are shared state that may change during an
 * await, so slides are held as objects, not positions, and isOpen is asked again afterwards.
 */
import { delay } from '../../core/delay';
import { adviceOn, isKeyRefusal, statusAndWords } from '../../domain/ai-advice';
import { messageOf } from '../../domain/basics/errors';
import { isAssessmentSlide, type Slide } from '../../domain/presentations/deck';
import {
  FAILED_PICTURE,
  type ImageProviderId,
  normalizeImageProvider,
  type PictureKind,
  SUGGESTED_PROMPTS,
  usablePicture,
} from '../../domain/presentations/pictures';
import { isWorkersDailyLimit, markWorkersNeuronsExhausted } from '../engines/meters';
import { correctRefusedKey } from '../engines/providers';
import { addPendingPicture } from '../saved/pending-writes';
import { autoSavePresentation, saveNewPicture } from '../saved/save-deck';
import { clearMessage, openSlides, picturesOf, render, showFailure, showNotice, state } from '../state';
import { type Drawing, requestPicture } from './request-picture';

const TRIES = 5;
const FIRST_WAIT_MS = 2000;
const BUSY_WAIT_MS = 5000;
const BETWEEN_VISUALS_MS = 1500;
const BETWEEN_BACKGROUNDS_MS = 12_000;
const DONE_MS = 2000;

/**
 * By identity: a slide replaced by an equal copy counts as gone, and its drawing is dropped.
 */
const isOpen = (slide: Slide) => openSlides().includes(slide);

export const providerOf = (slide?: Slide): ImageProviderId =>
  normalizeImageProvider((slide && picturesOf(slide).provider) || state.imageProvider);

export function setSlideImageProvider(position: number, name: string): void {
  const slide = openSlides()[position];
  if (!slide) return;
  picturesOf(slide).provider = normalizeImageProvider(name);
  autoSavePresentation();
}

let lastDrawing: Promise<unknown> = Promise.resolve();

/** Without a key, the outside service draws one picture at a time for each internet line, and refuses the others. */
function requestInTurn(drawing: Drawing) {
  // The slide may be removed while others are drawn, so it is looked up again when its turn comes;
  // the turn then gives undefined without a request.
  const turn = lastDrawing.then(() => (isOpen(drawing.slide) ? requestPicture(drawing) : undefined));
  // The chain swallows the error, or one failed drawing would reject the later ones too; the
  // caller still gets it through turn.
  lastDrawing = turn.catch(() => {});
  return turn;
}

/** Ends without a picture after the last try, or once the slide is gone. */
async function tryRepeatedly(drawing: Drawing) {
  const isOutside = drawing.provider === 'pollinations';
  const request = isOutside && !state.pollinationsApiKey ? requestInTurn : requestPicture;
  let wait = FIRST_WAIT_MS;
  let isReported = false;
  let failure: unknown;
  // left runs from 4 to 0. Ordinary failures wait 2, 4, 8 and 16 seconds; a busy outside service
  // at the first try makes that 5, 10, 20 and 40.
  for (let left = TRIES - 1; isOpen(drawing.slide); left--) {
    try {
      return { picture: await request(drawing) };
    } catch (error) {
      failure = error;
      const message = messageOf(error);
      console.warn(`⚠️ Drawing a slide ${drawing.kind} failed, ${left} tries left:`, message);
      // A used-up daily limit is reported here, and isReported keeps drawPicture from reporting it
      // again. A background stops at this point, while a visual goes on trying.
      if (isWorkersDailyLimit(message)) {
        showFailure(`${markWorkersNeuronsExhausted()} Switch image AI or try again later.`);
        isReported = true;
        if (drawing.kind === 'background') break;
      } else if (isOutside && /429|busy|queue full|rate limit/i.test(statusAndWords(error))) {
        wait = Math.max(BUSY_WAIT_MS, wait);
      }
    }
    if (!left || isKeyRefusal(failure)) break;
    await delay(wait);
    wait *= 2;
  }
  return { isReported, failure };
}

/** The message of the last drawing that failed; it goes when the teacher tries again. */
let failureMessage = '';
/**
 * During a whole-deck run single failures are not shown; the last one is kept for
 * correctRefusedKey at the end.
 */
let lastFailure: unknown;

/**
 * deletions is the deck's count when the work was asked for. A whole-deck run passes the count
 * from its start, so a change between two of its pictures is noticed too. If the deck has no
 * record and the count has changed by the end, the picture is shown but not saved.
 */
export async function drawPicture(
  slide: Slide | undefined,
  kind: PictureKind,
  wording?: string,
  deletions = state.deck?.deletions ?? 0,
): Promise<void> {
  const { deck } = state;
  if (!deck || !slide || !isOpen(slide) || picturesOf(slide).isDrawing[kind]) return;
  const pictures = picturesOf(slide);
  const prompt = wording ?? SUGGESTED_PROMPTS[kind](slide, deck.presentationData);
  if (!prompt.trim()) {
    console.warn('⚠️ A slide visual needs a prompt');
    pictures[kind] ||= FAILED_PICTURE;
    return render();
  }

  // Set before the first await, so a second press meanwhile returns at the check above.
  pictures.isDrawing[kind] = true;
  clearMessage(failureMessage);
  render();
  const provider = providerOf(slide);
  const { picture, isReported, failure } = await tryRepeatedly({ deck, slide, kind, prompt, provider });
  // A picture counts as finished only once it would outlive a closing page.
  const isStored = Boolean(picture && isOpen(slide) && (await addPendingPicture(picture.address)));
  pictures.isDrawing[kind] = false;
  if (!isOpen(slide)) return;

  const wasDeleted = !deck.record && (deck.deletions ?? 0) !== deletions;
  const earlier = usablePicture(pictures[kind]);
  // A failed redraw keeps the earlier usable picture; FAILED_PICTURE goes in where there was none.
  pictures[kind] = picture?.address ?? earlier ?? FAILED_PICTURE;
  if (picture) {
    pictures.used[kind] = picture.used;
    if (!wasDeleted) saveNewPicture(deck, isStored);
  } else if (state.isGeneratingAll) lastFailure = failure;
  else if (!isReported) {
    const kept = earlier ? ' The earlier one was kept.' : '';
    const advice = adviceOn(failure) ?? (earlier ? '' : 'Try again, or choose another image AI.');
    failureMessage =
      `The ${kind} of slide ${slide.slideNumber} could not be generated.${kept} ${advice}`.trim();
    showFailure(failureMessage);
    correctRefusedKey(provider, failure);
  }
  render();
  if (!wasDeleted) autoSavePresentation();
}

/** Without a prompt of its own, the slide's suggested one is drawn. */
export const generateSlideVisual = (position: number, prompt?: string): Promise<void> =>
  drawPicture(openSlides()[position], 'visual', prompt);

export const generateSlideBackground = (position: number): Promise<void> =>
  drawPicture(openSlides()[position], 'background');

const lacks = (kind: PictureKind, slide: Slide) => isOpen(slide) && !usablePicture(picturesOf(slide)[kind]);

export async function generateAllImages(): Promise<void> {
  const { deck } = state;
  if (!deck || state.isGeneratingAll) return;
  const wanted = openSlides().filter(slide => !isAssessmentSlide(slide) && lacks('visual', slide));
  if (!wanted.length) return showNotice('All slides already have images.');

  const report = (percent: number, text: string) => {
    state.generateAllProgress = deck === state.deck ? { percent, text } : null;
    render();
  };
  // Both workers take from this one queue. Nothing is awaited between the length check and shift,
  // so no slide is taken twice.
  const queue = [...wanted];
  const { deletions = 0 } = deck;
  const total = wanted.length;
  const isOneByOne = providerOf() === 'pollinations';
  let completed = 0;
  async function work(): Promise<void> {
    while (queue.length && deck === state.deck) {
      await drawPicture(queue.shift(), 'visual', undefined, deletions);
      completed += 1;
      // Failed drawings count as completed too: 1 of 3 gives 33 percent.
      report(Math.round((completed / total) * 100), `Generating ${completed} of ${total} images...`);
      if (isOneByOne && queue.length) await delay(BETWEEN_VISUALS_MS);
    }
  }
  state.isGeneratingAll = true;
  report(0, `Generating 0 of ${total} images...`);
  await Promise.all(isOneByOne ? [work()] : [work(), work()]);
  state.isGeneratingAll = false;

  // A slide that is still drawing was started by a separate press, and the run's own drawPicture
  // returned at once; its outcome is open, so it is not counted as failed.
  const failed = wanted.filter(slide => lacks('visual', slide) && !picturesOf(slide).isDrawing.visual).length;
  failureMessage = failed ? `${failed} of ${total} images could not be generated.` : '';
  if (failed) {
    showFailure(failureMessage);
    correctRefusedKey(providerOf(), lastFailure);
  }
  report(100, failureMessage || 'All images generated!');
  setTimeout(() => {
    // A new run may have begun within the two seconds, and its progress must stay.
    if (!state.isGeneratingAll) state.generateAllProgress = null;
    render();
  }, DONE_MS);
}

export async function triggerSequentialBackgroundGeneration(): Promise<void> {
  // Goes over a copy, since the deck may change during the waits. Slides that were removed or got
  // a background meanwhile are passed over without a pause.
  for (const slide of [...openSlides()]) {
    if (!lacks('background', slide)) continue;
    await drawPicture(slide, 'background');
    await delay(BETWEEN_BACKGROUNDS_MS);
  }
}
