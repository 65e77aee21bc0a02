import driveIcon from 'icon:google-drive';
import videoIcon from 'icon:video';
import youtubeIcon from 'icon:youtube';
import { html } from 'lit-html';
import type { LessonVideo } from '../../../domain/lessons/lesson';
import {
  convertGoogleDriveToEmbed,
  convertVideoToEmbed,
  extractYouTubeId,
  toDrivePreviewUrl,
  youTubeVideoId,
} from '../../../domain/links';
import { materialList, options } from './material-list';

const SOURCES: Record<string, string> = { youtube: 'YouTube', googledrive: 'Google Drive' };

type TypedVideo = Pick<Required<LessonVideo>, 'title' | 'source' | 'url'>;

/** The field of the other source stays as typed, but can't hold up the form's own check. */
function controls(number: number, { source }: TypedVideo) {
  const isYouTube = source === 'youtube';
  return html`
    <div class="field">
      <label for="video-title-${number}">Video Title</label>
      <input id="video-title-${number}" class="input video-title" placeholder="e.g., Introduction, Part 1, Lesson Overview" />
    </div>
    <div class="field">
      <label for="video-source-${number}">Video Source</label>
      <select id="video-source-${number}" class="input video-source" @change=${() => toggleVideoSourceInput(number)}>
        ${options(SOURCES, source)}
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
}

/** Many a teacher leaves the source as it is, and pastes a link of the other one. */
function isOfSource({ source, url }: TypedVideo): boolean {
  if (source === 'youtube') return /^[\w-]{11}$/.test(youTubeVideoId(url));
  return source !== 'googledrive' || toDrivePreviewUrl(url) !== null;
}

export const videoList = materialList<TypedVideo, LessonVideo>({
  kind: 'Video',
  icon: videoIcon,
  named: 'title',
  blank: { title: '', source: 'youtube', url: '' },
  controls,
  linkControl: source => (source === 'youtube' ? 'url' : 'url-drive'),
  problem: video =>
    isOfSource(video)
      ? ''
      : `Students can’t play this: the link leads to no ${SOURCES[video.source]} video. Correct it, or choose another source.`,
  embedLink({ source, url }) {
    if (source === 'youtube') return extractYouTubeId(url);
    return source === 'googledrive' ? convertGoogleDriveToEmbed(url) : convertVideoToEmbed(url, source);
  },
});

/** Shows the link field of the chosen source. Page scripts name the video whose source has changed. */
export const toggleVideoSourceInput = (_number: number): void => videoList.draw();

/** Offered to page scripts. There is nothing to do: every entry shows its own link field. */
export function toggleVideoInput(): void {}
