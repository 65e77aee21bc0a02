import { savedMessage } from '../../core/device/stored-list';
import { retryImport } from '../../core/retry-import';
import { DEFAULTS, toText } from '../../domain/presentations/deck';
import { normalizeImageProvider } from '../../domain/presentations/pictures';
import { DEFAULT_TEMPLATE } from '../../domain/presentations/templates';
import { askToStay } from '../../ui/ask-before-leaving';
import { markUnsaved } from '../../ui/mark-unsaved';
import {
  clearMessage,
  type OpenDeck,
  picturesOf,
  type SlidePictures,
  showFailure,
  showNotice,
  state,
} from '../state';
import { stopBackgroundWrite, writeInBackground } from './background-write';
import { getLatestRecord, idbPut } from './deck-store';
import { addPendingWrite, clearPendingWrite, isOvertaken } from './pending-writes';
import { changedAt, type SavedPresentation } from './saved-record';

const AUTO_SAVE_MS = 400;
const SAVE_FAILED =
  "This presentation could not be saved: this browser's storage is full or blocked. Download it to keep your changes, or delete older presentations.";

/** The pictures are shared with the record and not copied: they make a deck tens of megabytes. */
function recordToSave({
  presentationData,
  session,
  templateId,
  isOwnTemplate,
  record,
}: OpenDeck): SavedPresentation {
  const byPosition = <Value>(pick: (pictures: SlidePictures) => Value | undefined): Record<number, Value> =>
    Object.fromEntries(
      presentationData.slides
        .map((slide, position) => [position, pick(picturesOf(slide))])
        .filter(([, value]) => value),
    );
  return {
    ...record!,
    name: presentationData.topic,
    topic: presentationData.topic,
    subject: presentationData.subject,
    session: session || DEFAULTS.session,
    templateId,
    isOwnTemplate,
    presentationData: structuredClone(presentationData),
    slideImages: byPosition(({ visual }) => visual),
    slideBackgrounds: byPosition(({ background }) => background),
    slideImageProviders: byPosition(({ provider }) => provider),
    slideImageUsedProviders: byPosition(({ used }) => (used.visual || used.background) && { ...used }),
  };
}

export async function deckOf(saved: SavedPresentation): Promise<OpenDeck> {
  const { restorePresentation } = await retryImport(() => import('../../domain/presentations/read-deck'));
  const presentationData = restorePresentation(saved.presentationData);
  presentationData.slides.forEach((slide, position) => {
    const provider = toText(saved.slideImageProviders?.[position]);
    Object.assign(picturesOf(slide), {
      visual: toText(saved.slideImages?.[position]),
      background: toText(saved.slideBackgrounds?.[position]),
      provider: provider && normalizeImageProvider(provider),
      used: { ...saved.slideImageUsedProviders?.[position] },
    });
  });
  const { id, createdAt, updatedAt, savedBy, isOwnTemplate } = saved;
  return {
    presentationData,
    session: toText(saved.session),
    templateId: toText(saved.templateId) || DEFAULT_TEMPLATE,
    isOwnTemplate,
    record: { id, createdAt, updatedAt, savedBy },
    openedAt: changedAt(saved),
  };
}

const TAB = Math.random().toString(36).slice(2);

let onSaved = (): unknown => undefined;

export function whenSaved(listener: () => unknown): void {
  onSaved = listener;
}

/** The id is fixed before the write, so that overlapping saves share one record. */
function beginSave(deck: OpenDeck, isAtRisk = false): SavedPresentation {
  // A pending write is laid over a stored record, so it can't stand in for the first one.
  const isFirst = !deck.record;
  // Always later than the last save, also within a millisecond or after the clock was set back.
  const now = Math.max(Date.now(), deck.record ? changedAt(deck.record) + 1 : 0);
  deck.record = { ...(deck.record ?? { id: `ppt_${now}`, createdAt: now }), savedBy: TAB, updatedAt: now };
  const record = recordToSave(deck);
  if (!addPendingWrite(record) || isFirst || isAtRisk) deck.atRiskAt = now;
  return record;
}

function afterSave(deck: OpenDeck, record: SavedPresentation): void {
  clearPendingWrite(record.id, changedAt(record));
  if (changedAt(record) >= (deck.atRiskAt ?? 0)) deck.atRiskAt = undefined;
  if (deck === state.deck) clearMessage(SAVE_FAILED);
  deck.isRefused = false;
  markUnsaved(false);
  onSaved();
}

/** Each tab writes its deck whole, so of two that hold the same one, the first to be overtaken goes on with a copy. */
async function goOnAsCopy(deck: OpenDeck, hasUnsavedEdits: boolean): Promise<void> {
  Object.assign(deck, { record: null, openedAt: 0, atRiskAt: undefined });
  showFailure(
    'This presentation was changed in another tab. Open it again under "Saved" to see that. Your changes here are saved as a copy.',
  );
  if (hasUnsavedEdits) await saveDeck(deck);
}

/** The other tab announces its saves through the local storage, which may be full. */
async function leaveReplacedRecord(deck: OpenDeck, record: SavedPresentation): Promise<void> {
  clearPendingWrite(record.id, changedAt(record));
  if (deck.record?.id === record.id) await goOnAsCopy(deck, true);
}

/** Writes a deck at once, open or not. */
export async function saveDeck(
  deck: OpenDeck,
  confirmation?: string,
  openedAt = deck.openedAt ?? 0,
): Promise<void> {
  if (deck === state.deck) cancelAutoSave();
  const record = beginSave(deck);
  try {
    if (!(await idbPut(record, openedAt))) return leaveReplacedRecord(deck, record);
  } catch (error) {
    console.error('❌ Failed to save the presentation:', error);
    deck.isRefused = true;
    markUnsaved(true);
    return showFailure(SAVE_FAILED);
  }
  afterSave(deck, record);
  if (confirmation) showNotice(savedMessage(confirmation));
}

/**
 * Writes what a reply has changed in a deck. Meanwhile it may have been deleted, or edited in another tab, whose
 * edits a save would undo.
 */
export async function saveLateWork(deck: OpenDeck, confirmation?: string): Promise<void> {
  const stored = deck.record && (await getLatestRecord(deck.record.id).catch(() => undefined));
  if (!deck.record || (stored && changedAt(stored) > changedAt(deck.record))) return;
  await saveDeck(deck, confirmation);
}

export async function saveCurrentPresentation(silent = false): Promise<void> {
  if (state.deck) await saveDeck(state.deck, silent ? undefined : 'Presentation saved.');
}

export async function updateSavedPresentation(silent = false): Promise<void> {
  if (state.deck?.record) await saveDeck(state.deck, silent ? undefined : 'Presentation updated.');
  else await saveCurrentPresentation(silent);
}

let pendingSave: ReturnType<typeof setTimeout> | undefined;
let isWritingInBackground = false;

export function cancelAutoSave(): void {
  clearTimeout(pendingSave);
  pendingSave = undefined;
  if (isWritingInBackground) stopBackgroundWrite();
  isWritingInBackground = false;
}

/** A worker ends with its page, so what it has not confirmed yet is written here as well. */
export function flushAutoSave(isClosing = false): void {
  if (!state.deck || (pendingSave === undefined && !isWritingInBackground)) return;
  // Reading first what another tab may have written takes longer than a closing page has.
  void saveDeck(state.deck, undefined, isClosing ? Number.POSITIVE_INFINITY : undefined);
}

/**
 * Asks only where closing would lose something: a deck is being written, the storage is full or blocked, or the deck
 * has no record yet.
 */
export function askBeforeLosing(event: BeforeUnloadEvent): void {
  flushAutoSave(true);
  const isBeingWritten = state.isLoading && !state.researchedDeck;
  if (!isBeingWritten && !(state.deck?.record && state.deck.atRiskAt)) return;
  askToStay(event);
}

async function autoSave(deck: OpenDeck): Promise<void> {
  if (isWritingInBackground) return autoSavePresentation();
  const hasPictures = deck.presentationData.slides
    .map(picturesOf)
    .some(({ visual, background }) => visual || background);
  if (!hasPictures) return saveDeck(deck);

  pendingSave = undefined;
  isWritingInBackground = true;
  const record = beginSave(deck);
  const result = await writeInBackground(record, deck.openedAt ?? 0);
  isWritingInBackground = false;
  // The page's own write knows the fallback list, and what to say when that fails too.
  if (result === 'stored') afterSave(deck, record);
  else if (result === 'replaced') await leaveReplacedRecord(deck, record);
  else await saveDeck(deck);
}

export function autoSavePresentation(): void {
  clearTimeout(pendingSave);
  if (state.deck) pendingSave = setTimeout(autoSave, AUTO_SAVE_MS, state.deck);
}

/** Names a picture in a pending write at once: the auto-save comes later, and takes seconds. */
export function saveNewPicture(deck: OpenDeck, isPictureStored: boolean): void {
  beginSave(deck, !isPictureStored);
}

export function leaveRecordToOtherTab(event: StorageEvent): void {
  const { deck } = state;
  if (!deck?.record || !isOvertaken(event, deck.record)) return;
  const hasUnsavedEdits = pendingSave !== undefined || isWritingInBackground;
  cancelAutoSave();
  void goOnAsCopy(deck, hasUnsavedEdits);
}

/** Asks where the open deck, or its last edit, could not be saved. */
export const mayReplaceDeck = (): boolean =>
  !(state.deck?.isRefused && state.deck.atRiskAt) ||
  confirm('This browser could not save the presentation on the screen. Go on without it?');

/** The only way in which the open deck changes: the one that goes gets its last edit written first. */
export function replaceDeck(next: OpenDeck | null): void {
  flushAutoSave();
  stopBackgroundWrite();
  // The loading view waits for the research of the deck that now goes; that can end unseen.
  if (state.deck && state.deck === state.researchedDeck) state.isLoading = false;
  Object.assign(state, { deck: next, isEditing: false, isSlideShowActive: false, currentSlideIndex: 0 });
}
