import driveIcon from 'icon:google-drive';
import videoIcon from 'icon:video';
import youtubeIcon from 'icon:youtube';
import { html, nothing, render } from 'lit-html';
import type { LessonVideo } from '../../../domain/lessons/lesson';
import {
  convertGoogleDriveToEmbed,
  convertVideoToEmbed,
  extractYouTubeId,
  toDrivePreviewUrl,
  youTubeVideoId,
} from '../../../domain/links';
import { formChanged, isUntouched, remember } from '../editor-form';
import { control, entryFrame, missingWords, readEntry, removeEntry, type Typed } from './material-entry';

let videoCounter = 0;

const container = () => document.getElementById('videos-container')!;
const entries = () => [...document.querySelectorAll<HTMLElement>('.video-field')];
const numberOf = (entry: HTMLElement) => Number(entry.id.slice('video-'.length));

const SOURCES: Record<string, string> = { youtube: 'YouTube', googledrive: 'Google Drive' };

type TypedVideo = Typed & { title: string };

function typedVideo(entry: HTMLElement): TypedVideo {
  const source = control(entry, 'video-source').value;
  const link = control(entry, source === 'youtube' ? 'video-url' : 'video-url-drive');
  return { title: control(entry, 'video-title').value.trim(), source, url: link.value.trim() };
}

/** Many a teacher leaves the source as it is, and pastes a link of the other one. */
function isOfSource({ source, url }: Typed): boolean {
  if (source === 'youtube') return /^[\w-]{11}$/.test(youTubeVideoId(url));
  return source !== 'googledrive' || toDrivePreviewUrl(url) !== null;
}

function whatIsWrong(entry: HTMLElement, typed: TypedVideo): string {
  const missing = missingWords(entry, typed.title, typed.url, 'video', 'a title');
  if (missing || !typed.url || isUntouched(entry) || isOfSource(typed)) return missing;
  return `Students can’t play this: the link leads to no ${SOURCES[typed.source]} video. Correct it, or choose another source.`;
}

/** The field of the other source stays as typed, but can't hold up the form's own check. */
function view(entry: HTMLElement, typed: TypedVideo) {
  const { source } = typed;
  const number = numberOf(entry);
  const isYouTube = source === 'youtube';
  const fields = html`
    <div class="field">
      <label for="video-title-${number}">Video Title</label>
      <input id="video-title-${number}" class="input video-title" placeholder="e.g., Introduction, Part 1, Lesson Overview" />
    </div>
    <div class="field">
      <label for="video-source-${number}">Video Source</label>
      <select id="video-source-${number}" class="input video-source" @change=${() => toggleVideoSourceInput(number)}>
        ${Object.entries(SOURCES).map(([value, label]) => html`<option value=${value}>${label}</option>`)}
        ${source in SOURCES ? nothing : html`<option value=${source}>${source}</option>`}
      </select>
    </div>
    <div class="field wide youtube-input-${number}" ?hidden=${!isYouTube}>
      <label for="video-url-${number}">${youtubeIcon} YouTube Video URL or ID</label>
      <input id="video-url-${number}" class="input video-url" ?disabled=${!isYouTube}
        placeholder="https://www.youtube.com/watch?v=VIDEO_ID or just VIDEO_ID" />
      <p class="hint">Paste YouTube video URL or just the video ID (e.g., M7lc1UVf-VE)</p>
    </div>
    <div class="field wide googledrive-input-${number}" ?hidden=${isYouTube}>
      <label for="video-url-drive-${number}">${driveIcon} Google Drive Video Link</label>
      <input id="video-url-drive-${number}" class="input video-url-drive" type="url" ?disabled=${isYouTube}
        pattern="https?://.+" title="A web address that begins with https://"
        placeholder="https://drive.google.com/file/d/FILE_ID/view" />
      <p class="hint"><strong>How to get the link:</strong> Open video in Google Drive → Share → Anyone with the link → Copy link</p>
    </div>
  `;
  return entryFrame({
    heading: `Video ${number}`,
    icon: videoIcon,
    missing: whatIsWrong(entry, typed),
    remove: () => removeVideoField(number),
    fields,
  });
}

const draw = (entry: HTMLElement, typed = typedVideo(entry)) => render(view(entry, typed), entry);

export const drawVideos = (): void => entries().forEach(entry => void draw(entry));

function append({ title = '', source = 'youtube', url = '' }: Partial<LessonVideo>): HTMLElement {
  videoCounter += 1;
  const entry = document.createElement('div');
  entry.id = `video-${videoCounter}`;
  entry.className = 'video-field card stack';
  draw(entry, { title, source, url });
  control(entry, 'video-title').value = title;
  control(entry, 'video-source').value = source;
  control(entry, source === 'youtube' ? 'video-url' : 'video-url-drive').value = url;
  container().append(entry);
  return entry;
}

/** Shows these videos in place of those in the dialog. */
export function displayImportedVideosInUI(videos: LessonVideo[]): void {
  container().replaceChildren();
  videoCounter = 0;
  for (const video of videos) remember(append(video), video);
}

export function addVideoField(): void {
  control(append({}), 'video-title').focus();
  formChanged();
}

export function removeVideoField(number: number): void {
  removeEntry(`video-${number}`);
}

export function toggleVideoSourceInput(number: number): void {
  const entry = document.getElementById(`video-${number}`);
  if (entry) draw(entry);
}

function embedLink({ source, url }: Typed): string {
  if (source === 'youtube') return extractYouTubeId(url);
  return source === 'googledrive' ? convertGoogleDriveToEmbed(url) : convertVideoToEmbed(url, source);
}

const read = (entry: HTMLElement) => readEntry<LessonVideo>(entry, typedVideo(entry), embedLink);

/** All entries, the half-filled ones too. */
export const typedVideos = (): LessonVideo[] => entries().map(read);

export function getVideos(): LessonVideo[] {
  const isComplete = (entry: HTMLElement) => {
    const { title, url } = typedVideo(entry);
    return Boolean(title && url) || isUntouched(entry);
  };
  return entries().filter(isComplete).map(read);
}

/** Offered to page scripts. There is nothing to do: every entry shows its own link field. */
export function toggleVideoInput(): void {}
