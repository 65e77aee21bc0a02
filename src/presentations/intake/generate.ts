/*
 * Turns the lesson plan in the form into a slide deck through the server and keeps the shared
 * state in step while it waits. generatePresentation checks the input, requests an outline, opens
 * the deck and starts saving it, then adds web research to discussion slides and hands the deck to
 * saveLateWork. A failed outline ends the run with a message or the quota dialog, while failed
 * research leaves the deck usable. Another deck may be opened during the research, so the late
 * steps compare the deck they hold with the one in state.
 */
import { getGroqKey } from '../../core/device/ai-keys';
import { nameOfTeacher } from '../../core/device/owners';
import { page } from '../../core/page';
import { retryImport } from '../../core/retry-import';
import { needsQuotaDialog, refusedRequest, statusAndWords, withAdvice } from '../../domain/ai-advice';
import { messageOf } from '../../domain/basics/errors';
import { isMap } from '../../domain/basics/wire';
import {
  detectSubject,
  filledFields,
  isDiscussionSlide,
  toText,
  toTexts,
} from '../../domain/presentations/deck';
import { findById } from '../../ui/elements';
import {
  chargeMeters,
  isWorkersDailyLimit,
  markGoogleDefaultRequestsExhausted,
  markWorkersNeuronsExhausted,
} from '../engines/meters';
import { correctRefusedKey, setTextProvider } from '../engines/providers';
import { askServer, engineFields, workersFields } from '../engines/requests';
import { replaceDeck, saveDeck, saveLateWork } from '../saved/save-deck';
import { type OpenDeck, render, showFailure, state } from '../state';
import { startLoading, updateLoadingStageIfVisible } from './loading';
import { applySuggestedTemplate } from './template-picker';

/**
 * Limits in milliseconds: five minutes for the outline, one minute for the research, and fifteen
 * seconds before the waiting text changes.
 */
const GENERATE_LIMIT_MS = 300_000;
const RESEARCH_LIMIT_MS = 60_000;
const SLOW_AFTER_MS = 15_000;

/** While no document's text is held, the field is the input. */
export const isManualInput = (): boolean => state.useManual || !state.extractedText;

export const planText = (): string => (isManualInput() ? state.manualText : state.extractedText);

/** Whether the form holds a plan that no deck was made from. */
export const hasNewPlan = (): boolean => planText().trim() !== '' && planText() !== state.madeFrom;

async function requestOutline(text: string, session: string, subject: string) {
  const engine = engineFields();
  const body = { text, session, subject, ...engine, ...workersFields(), gradeLevel: '', language: 'auto' };
  // Both start together, so loading the normalizer adds no separate wait after the reply. If
  // either one rejects, the whole request fails and ends in reportFailure.
  const [{ ok, status, reply }, { normalizePresentation }] = await Promise.all([
    askServer('ppt-generate', body, GENERATE_LIMIT_MS),
    retryImport(() => import('../../domain/presentations/read-deck')),
  ]);
  if (!ok) throw refusedRequest(toText(reply.error), status);
  if (!reply.success || !reply.presentation) throw new Error('Invalid response from Workers AI');
  chargeMeters(engine.provider, reply);
  if (reply.gemini_quota_hit === true) page.showQuotaModal?.();
  const presentation = normalizePresentation(reply.presentation, subject, nameOfTeacher());
  // This comes after chargeMeters, so a reply without slides still counts as used, unlike a
  // refused or incomplete one, which throws earlier.
  if (!presentation.slides.length) throw new Error('AI response did not contain any slides.');
  return presentation;
}

/**
 * The first match wins, so the specific causes stand before the general advice. Two branches also
 * mark a meter as exhausted, so calling this has effects beyond the text it returns.
 */
function explain(failure: unknown): string {
  const message = messageOf(failure);
  const cause = statusAndWords(failure);
  // The name is tested as well because the words may not match: "timed out", for instance, does
  // not contain "timeout".
  if (/524|timeout/i.test(cause) || /^(Timeout|Abort)Error$/.test((failure as Error)?.name)) {
    return 'The AI took too long to respond (server timeout). Please try again — the request may succeed on retry as the AI warms up. If it keeps timing out, try a shorter lesson plan text.';
  }
  if (isWorkersDailyLimit(message))
    return `${markWorkersNeuronsExhausted()} Switch to Google Gemini or Pollinations.`;
  // Tied to the default Google key: a 429 from another engine must not mark this meter, and falls
  // through to the general advice.
  if (state.aiProvider === 'google-default' && /quota|rate limit|resource exhausted|429/i.test(cause)) {
    markGoogleDefaultRequestsExhausted();
    return 'System default Google API key limit reached. Switch to My API Key and paste your own key.';
  }
  return message ? withAdvice(failure) : 'Failed to generate presentation. Please try again.';
}

/**
 * Returns nothing, which generatePresentation takes as the sign to stop. The loading flag is
 * cleared before the dialog opens, or its onRetry would be turned away by the isLoading check.
 */
function reportFailure(failure: unknown): void {
  console.error('❌ Failed to generate the presentation:', failure);
  state.isLoading = false;
  render();
  if (!page.SharedApiKey || !needsQuotaDialog(failure, state.aiProvider)) {
    showFailure(explain(failure));
    correctRefusedKey(state.aiProvider, failure);
  } else {
    page.SharedApiKey.handleQuotaExceeded({
      toolName: 'Lesson Plan to PPT Generator',
      provider: state.aiProvider,
      failure,
      onUseWorkers: () => setTextProvider('workers'),
      onUseGroq(key) {
        // Only a key that differs from the stored one is held as unstored; an equal key leaves
        // this blank.
        state.unstoredGroqKey = key === getGroqKey() ? '' : key;
        setTextProvider('groq');
      },
      onKeyUpdated(key) {
        state.geminiApiKey = key;
        setTextProvider('google-user');
      },
      onRetry: generatePresentation,
    });
  }
}

/** A deck is whole without its research, so a failure is only logged. */
async function fetchWebResearchForDiscussionSlides(deck: OpenDeck): Promise<void> {
  const { slides, topic, subject } = deck.presentationData;
  const discussed = slides.filter(isDiscussionSlide);
  if (!discussed.length) return;
  // As they are numbered now: the teacher may reopen the deck and move them before the reply.
  const numbered = slides.map(slide => ({ slide, slideNumber: slide.slideNumber }));
  state.researchedDeck = deck;
  updateLoadingStageIfVisible(
    'Researching Discussion slides on the web (Google Search) and fetching real images...',
  );
  try {
    // The rest pattern makes a copy without the typed field, so the slides in the deck keep
    // theirs.
    const sent = discussed.map(({ typed: _typed, ...texts }) => texts);
    const body = { slides: sent, topic, subject, ...engineFields() };
    const { ok, status, reply } = await askServer('ppt-research', body, RESEARCH_LIMIT_MS);
    if (!ok || reply.success !== true) return console.warn('Web research failed:', reply.error || status);
    // The reply may hold a list, a single object or nothing: wrapping and flattening gives a list
    // each time, and entries that are not maps drop out.
    for (const found of [reply.researchedSlides].flat().filter(isMap).map(filledFields)) {
      // Matched by the number at sending time but written to the slide object itself: a slide
      // moved from 4 to 6 meanwhile still receives the research for 4. An unknown number is
      // skipped.
      const { slide } = numbered.find(({ slideNumber }) => slideNumber === found.slideNumber) ?? {};
      if (!slide) continue;
      slide.webResearch = toText(found.webResearch);
      slide.imageLinks = toTexts(found.imageLinks);
      slide.researchSources = toTexts(found.researchSources);
    }
  } catch (error) {
    console.warn('Web research error (non-fatal):', messageOf(error));
  } finally {
    // If another run has put its own deck here by now, that mark has to stay.
    if (state.researchedDeck === deck) state.researchedDeck = null;
  }
}

/**
 * Text and session are read once at the start, so edits to the form during the wait change neither
 * the request nor what madeFrom records.
 */
export async function generatePresentation(): Promise<void> {
  const text = planText();
  const { selectedSession: session } = state;
  // Reading a document sets the same flag, so a click during that is ignored too, as is a second
  // click during a run.
  if (state.isLoading) return;
  if (!text.trim())
    return showFailure('Please upload your curriculum document or paste manual drafts first.');
  if (!session)
    return showFailure('Please select a Session from the dropdown before triggering slide generation.');

  state.subjectDetected = detectSubject(text);
  startLoading('Calling AI to build the slide outline...');
  const slow = setTimeout(
    updateLoadingStageIfVisible,
    SLOW_AFTER_MS,
    'AI is composing 25+ slides with speaker notes and visual descriptions... This takes 30-90 seconds. Please wait...',
  );
  const presentationData = await requestOutline(text, session, state.subjectDetected).catch(reportFailure);
  // Reached after a failure too, as the catch has turned it into a plain value. Otherwise the slow
  // notice could still appear once the run is over.
  clearTimeout(slow);
  // The failure has been reported by now, and the deck that was open before is untouched.
  if (!presentationData) return;

  // Has to come before the deck is built, which copies the selected template.
  applySuggestedTemplate(presentationData);
  const deck: OpenDeck = {
    presentationData,
    session,
    templateId: state.selectedTemplate,
    isOwnTemplate: state.userSelectedTemplate,
    record: null,
  };
  replaceDeck(deck);
  // From here hasNewPlan answers false until the plan's text changes.
  state.madeFrom = text;
  // Not awaited, so the research starts without waiting for the save.
  void saveDeck(deck);
  await fetchWebResearchForDiscussionSlides(deck);

  const isStillOpen = deck === state.deck;
  // Must be read before the next line clears the flag. With another deck open, the flag may belong
  // to other work and is left alone.
  const wasAwaited = isStillOpen && state.isLoading;
  if (isStillOpen) state.isLoading = false;
  render();
  // The quota notice, or whatever the teacher has opened while waiting, keeps the focus.
  if (wasAwaited && !document.activeElement?.closest('[role="dialog"], [role="alertdialog"]'))
    findById('ppt-topic-title')?.focus();
  if (wasAwaited && innerWidth <= 992) page.ovranaShowMobilePreview?.();
  // A title slide needs no points, nor do "Thank You!" and "Questions?"
  const empty = presentationData.slides
    .slice(1)
    .filter(
      ({ title, answer, contentPoints: [first] }) =>
        !first && !answer && !/thank|salamat|questions\?/i.test(title),
    )
    .map(slide => slide.slideNumber);
  if (isStillOpen && empty.length) showFailure(`The AI left these slides empty: ${empty.join(', ')}.`);
  await saveLateWork(deck, isStillOpen && !empty.length ? 'Presentation saved.' : undefined);
}
