import { readMap, readNumber, readText } from './checks';

/** What the video editor remembers of an imported file. The file itself is never stored. */
export interface EditorMedia {
  id: string;
  name: string;
  /** "video", "image", "audio", or the MIME family of whatever else was dropped */
  type: string;
  duration: number;
  width: number;
  height: number;
  /** a JPEG data URL */
  thumbnail: string | null;
}

export function mediaType(file: { name: string; type: string }): string {
  if (file.type) return file.type.split('/')[0];
  if (/(^|\.)(jpe?g|png|gif|bmp|webp|svg)$/i.test(file.name)) return 'image';
  return /(^|\.)(mp3|wav|ogg|m4a|aac|flac)$/i.test(file.name) ? 'audio' : 'video';
}

export const hasPicture = ({ type }: { type: string }): boolean => type === 'video' || type === 'image';

export function readEditorMedia(value: unknown): EditorMedia {
  const media = readMap(value, 'media');
  const thumbnail = readText(media.thumbnail, 'media');
  return {
    id: readText(media.id, 'media'),
    name: readText(media.name, 'media'),
    type: readText(media.type, 'media'),
    duration: Math.max(0, readNumber(media.duration, 'media', 0)),
    width: readNumber(media.width, 'media', 0),
    height: readNumber(media.height, 'media', 0),
    thumbnail: thumbnail.startsWith('data:image/') ? thumbnail : null,
  };
}
