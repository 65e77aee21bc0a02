import { newId } from '../../../domain/studios/clips';
import { type EditorMedia, hasPicture, mediaType } from '../../../domain/studios/editor-media';
import { Timers } from '../timers';
import { currentLibrary, finalizeImport, type Library } from './media-store';
import { lengthOf, mutedVideo, recordedLength } from './recorded-length';
import { sim } from './state';

export type MediaElement = HTMLVideoElement | HTMLImageElement | HTMLAudioElement;
export type Picture = HTMLVideoElement | HTMLImageElement;

const IMPORT_LIMIT_MS = 5000;
const FIRST_FRAME_LIMIT_MS = 2000;
/** Not 0: a video is there already, and would load nothing. */
const FIRST_FRAME_S = 0.001;
const THUMBNAIL = { width: 160, height: 90 };

/** The files of this page's imports, by media id. Only a reload empties them. */
const mediaElements = new Map<string, MediaElement>();
const mediaDataUrls = new Map<string, string>();

export const getMediaEl = (mediaId: string): MediaElement | null => mediaElements.get(mediaId) ?? null;
export const getMediaUrl = (mediaId: string): string | null => mediaDataUrls.get(mediaId) ?? null;

/** Imported before the last reload. */
export const isFileGone = (mediaId: string, type: string): boolean =>
  hasPicture({ type }) && !mediaDataUrls.has(mediaId);

/** After a reload, a film or picture that could not be read is known by its missing size. */
export const isUnreadable = ({ id, type, width }: EditorMedia): boolean =>
  mediaDataUrls.has(id) ? !mediaElements.has(id) : hasPicture({ type }) && !width;

/** Draws a picture as large as fits the frame, in its middle. */
export function drawContained(
  ctx: CanvasRenderingContext2D,
  picture: Picture,
  frame: typeof THUMBNAIL,
): void {
  const [width, height] =
    picture instanceof HTMLVideoElement
      ? [picture.videoWidth, picture.videoHeight]
      : [picture.naturalWidth, picture.naturalHeight];
  if (!width || !height) return;
  const scale = Math.min(frame.width / width, frame.height / height);
  const [shownWidth, shownHeight] = [width * scale, height * scale];
  ctx.drawImage(
    picture,
    (frame.width - shownWidth) / 2,
    (frame.height - shownHeight) / 2,
    shownWidth,
    shownHeight,
  );
}

function thumbnailOf(picture: Picture): string | null {
  try {
    const ctx = Object.assign(document.createElement('canvas'), THUMBNAIL).getContext('2d')!;
    ctx.fillRect(0, 0, THUMBNAIL.width, THUMBNAIL.height);
    if (picture instanceof HTMLImageElement) drawContained(ctx, picture, THUMBNAIL);
    else ctx.drawImage(picture, 0, 0, THUMBNAIL.width, THUMBNAIL.height);
    return ctx.canvas.toDataURL('image/jpeg', 0.6);
  } catch (error) {
    console.warn('⚠️ Thumbnail generation failed:', error);
    return null;
  }
}

/** One file being read. Its element can arrive after the import has ended, and is used all the same. */
interface Reading {
  timers: Timers;
  found(element: MediaElement, facts: Partial<EditorMedia>): void;
  finish(facts?: Partial<EditorMedia>): void;
}

const once = (element: MediaElement, type: string, run: () => void) =>
  element.addEventListener(type, run, { once: true });

function readVideo({ timers, found, finish }: Reading): MediaElement {
  const video = mutedVideo();
  const withThumbnail = () => finish({ thumbnail: thumbnailOf(video) });
  once(video, 'loadedmetadata', () => {
    const { videoWidth: width, videoHeight: height } = video;
    // Old computers lack the decoder for many phones' films. They play the sound alone, and report no error.
    if (!width) return finish({ duration: 5 });
    found(video, { duration: lengthOf(video) || 5, width, height });
    timers.after(FIRST_FRAME_LIMIT_MS, withThumbnail);
    once(video, 'seeked', withThumbnail);
    video.currentTime = FIRST_FRAME_S;
  });
  once(video, 'error', () => finish({ duration: 5 }));
  return video;
}

function readImage({ found, finish }: Reading): MediaElement {
  const image = new Image();
  once(image, 'load', () => {
    found(image, { duration: 5, width: image.naturalWidth, height: image.naturalHeight });
    finish({ thumbnail: thumbnailOf(image) });
  });
  once(image, 'error', () => finish());
  return image;
}

function readAudio({ found, finish }: Reading): MediaElement {
  const audio = new Audio();
  once(audio, 'loadedmetadata', () => {
    found(audio, { duration: lengthOf(audio) || 30 });
    finish();
  });
  once(audio, 'error', () => finish({ duration: 30 }));
  return audio;
}

const READERS = new Map([
  ['video', readVideo],
  ['image', readImage],
  ['audio', readAudio],
]);

/** Tells of a medium that has a new picture to show: it has arrived, or has reached the time asked of it. */
export const pictureChanges = new EventTarget();

function readFile(file: File, url: string): Promise<EditorMedia> {
  const type = mediaType(file);
  const media: EditorMedia = {
    id: newId('m'),
    name: file.name,
    type,
    duration: 0,
    width: 0,
    height: 0,
    thumbnail: null,
  };
  return new Promise(resolve => {
    const timers = new Timers();
    const finish = (facts?: Partial<EditorMedia>) => {
      timers.stop();
      resolve({ ...media, ...facts });
    };
    const found = (element: MediaElement, facts: Partial<EditorMedia>) => {
      mediaElements.set(media.id, element);
      Object.assign(media, facts);
    };
    timers.after(IMPORT_LIMIT_MS, () => {
      console.warn(`⚠️ Reading "${file.name}" takes too long`);
      finish({ duration: media.duration || 5 });
    });
    const element = READERS.get(type)?.({ timers, found, finish });
    if (!element) return finish();
    for (const change of ['load', 'seeked']) {
      element.addEventListener(change, () => pictureChanges.dispatchEvent(new Event('change')));
    }
    element.src = url;
  });
}

/** Phones give many pictures one name and size. */
const traitsOf = ({ name, type, duration, width, height, thumbnail }: EditorMedia) =>
  JSON.stringify([name, type, duration, width, height, type === 'image' && thumbnail]);

/** The item that this file made before the last reload. It gets the file back, and with it all its clips. */
function itemWithoutFile(media: EditorMedia): EditorMedia | undefined {
  const same = sim.media.filter(item => isFileGone(item.id, item.type) && traitsOf(item) === traitsOf(media));
  // Who has imported a file twice may use only one of them.
  return same.find(({ id }) => sim.clips.some(({ mediaId }) => mediaId === id)) ?? same[0];
}

async function importInto(library: Library, file: File) {
  const url = URL.createObjectURL(file);
  const media = await readFile(file, url);
  const element = mediaElements.get(media.id);
  if (element instanceof HTMLMediaElement && !lengthOf(element)) {
    media.duration = (await recordedLength(file)) || media.duration;
  }
  const former = element && library === currentLibrary() && itemWithoutFile(media);
  if (former) {
    media.id = former.id;
    mediaElements.set(media.id, element);
  }
  mediaDataUrls.set(media.id, url);
  await finalizeImport(media, library);
  return { ...media, mime: file.type, size: file.size, url };
}

let lastImport: Promise<unknown> = Promise.resolve();

/** Puts a file into the media list. One that the browser can't decode becomes an item too, without a picture. */
export function importMedia(file: File): ReturnType<typeof importInto> {
  const library = currentLibrary();
  // Read together, the photos of a slow phone would wait for each other until their time is over.
  const result = lastImport.then(() => importInto(library, file));
  lastImport = result.catch(() => {});
  return result;
}
