import { DEFAULTS, type Presentation, type Slide } from '../domain/presentations/deck';
import type { PictureKind, UsedImageProvider } from '../domain/presentations/pictures';
import { effectiveTemplate } from '../domain/presentations/template-choice';
import { DEFAULT_TEMPLATE, type DesignTemplate } from '../domain/presentations/templates';

/** A deck with all that its record needs, so that late work can finish on it while another one is open. */
export interface OpenDeck {
  presentationData: Presentation;
  session: string;
  templateId: string;
  /** the teacher picked the template, so it keeps its own colours; decks of older versions don't tell */
  isOwnTemplate?: boolean;
  /** its record without deck and pictures, as last read or written; null while it has none */
  record: { id: string; createdAt?: number; updatedAt?: number; savedBy?: string } | null;
  /** the state of the stored record that was opened, by its time */
  openedAt?: number;
  /** the time of the latest change that only the record's own write can keep, until that write is confirmed */
  atRiskAt?: number;
  /** how often its record was deleted: work that began before that must not bring it back */
  deletions?: number;
  /** the storage refused the last write */
  isRefused?: boolean;
}

export interface SlidePictures extends Partial<Record<PictureKind, string>> {
  /** the image engine chosen on the slide's card */
  provider?: string;
  used: Partial<Record<PictureKind, UsedImageProvider>>;
  isDrawing: Partial<Record<PictureKind, boolean>>;
}

export interface Progress {
  percent: number;
  text: string;
}

/** How many of a check's remarks the page lists */
export const REMARKS_LISTED = 5;

export interface QualityCheckResult {
  deck: OpenDeck;
  /** as the check describes them */
  fixesApplied: string[];
  changedSlides: number;
  provider?: string;
  skipped?: boolean;
  error?: string;
}

/** What Reset brings back. */
export const EMPTY_INPUT = {
  extractedText: '',
  manualText: '',
  useManual: false,
  fileName: '',
  selectedSession: '',
  isLoading: false,
  loadingStage: '',
  errorMsg: '',
  subjectDetected: DEFAULTS.subject,
  /** the lesson text of the latest deck that was generated here; the next one may be made from the same */
  madeFrom: '',
};

export const state = {
  ...EMPTY_INPUT,
  activeTab: 'generate' as 'generate' | 'saved',
  /** `errorMsg` also carries good news */
  isMessageGood: false,

  deck: null as OpenDeck | null,
  /** the deck whose Discussion slides are being researched */
  researchedDeck: null as OpenDeck | null,
  isEditing: false,
  selectedTemplate: DEFAULT_TEMPLATE,
  userSelectedTemplate: false,

  aiProvider: 'google-user',
  imageProvider: 'pollinations',
  geminiApiKey: '',
  /** from the quota dialog, when the storage refused it */
  unstoredGroqKey: '',
  workersAccountId: '',
  workersApiToken: '',
  pollinationsApiKey: '',
  pollinationsModel: 'flux',

  isExporting: false,
  /** the deck of the running export, which its check may still correct */
  exportedDeck: null as OpenDeck | null,
  exportProgress: null as Progress | null,
  qualityCheckResult: null as QualityCheckResult | null,
  isGeneratingAll: false,
  generateAllProgress: null as Progress | null,

  isSlideShowActive: false,
  currentSlideIndex: 0,
};

/** Kept by slide and not by position: a picture follows its slide through every edit, and goes with it. */
const pictures = new WeakMap<Slide, SlidePictures>();

export function picturesOf(slide: Slide): SlidePictures {
  if (!pictures.has(slide)) pictures.set(slide, { used: {}, isDrawing: {} });
  return pictures.get(slide)!;
}

/** The result of the open deck's check. */
export const shownCheck = (): QualityCheckResult | null =>
  state.qualityCheckResult?.deck === state.deck ? state.qualityCheckResult : null;

export const openSlides = (): Slide[] => state.deck?.presentationData.slides ?? [];

export const getSelectedTemplate = (deck = state.deck): DesignTemplate =>
  effectiveTemplate(
    deck?.templateId ?? state.selectedTemplate,
    deck?.isOwnTemplate ?? state.userSelectedTemplate,
    deck?.presentationData.themePalette,
  );

let draw = (): void => {};

/** The views call the operations and the operations call `render`, so the views register here. */
export function drawWith(view: () => void): void {
  draw = view;
}

/** Draws the screen from `state`; nothing before the generator has started. */
export const render = (): void => draw();

export function showFailure(text: string): void {
  Object.assign(state, { errorMsg: text, isMessageGood: false });
  render();
}

export function clearMessage(text = state.errorMsg): void {
  if (!text || state.errorMsg !== text) return;
  state.errorMsg = '';
  render();
}

const NOTICE_MS = 2000;
let noticeEnd: ReturnType<typeof setTimeout> | undefined;

/** Good news goes by itself, without taking a later message along. */
export function showNotice(text: string): void {
  Object.assign(state, { errorMsg: text, isMessageGood: true });
  render();
  clearTimeout(noticeEnd);
  noticeEnd = setTimeout(() => clearMessage(text), NOTICE_MS);
}
