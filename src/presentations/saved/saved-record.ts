import type { Presentation } from '../../domain/presentations/deck';
import type { SlidePictures } from '../state';

export interface SavedCard {
  id: string;
  name?: string;
  subject?: string;
  session?: string;
  templateId?: string;
  createdAt?: number;
  updatedAt?: number;
  /** the tab that wrote it last */
  savedBy?: string;
}

/** The maps are keyed by slide position. */
export interface SavedPresentation extends SavedCard {
  topic?: string;
  isOwnTemplate?: boolean;
  presentationData?: Presentation;
  slideImages?: Record<number, string>;
  slideBackgrounds?: Record<number, string>;
  slideImageProviders?: Record<number, string>;
  slideImageUsedProviders?: Record<number, SlidePictures['used']>;
}

export const changedAt = ({ updatedAt, createdAt }: SavedCard): number =>
  Number(updatedAt) || Number(createdAt) || 0;

/** Whether another tab has written the stored record since this tab opened it. */
export const isReplaced = (stored: SavedCard | undefined, ours: SavedCard, openedAt: number): boolean =>
  stored !== undefined && stored.savedBy !== ours.savedBy && changedAt(stored) > openedAt;

export const picturesIn = ({ slideImages, slideBackgrounds }: SavedPresentation): string[] =>
  Object.values(slideImages ?? {}).concat(Object.values(slideBackgrounds ?? {}));

type PictureMap = 'slideImages' | 'slideBackgrounds';

/** The record with another text in the place of each picture. */
export function mapPictures(
  record: SavedPresentation,
  replace: (picture: string, map: PictureMap, position: number) => string,
): SavedPresentation {
  const mapped = (map: PictureMap) =>
    Object.fromEntries(
      Object.entries(record[map] ?? {}).map(([position, picture]) => [
        position,
        replace(picture, map, Number(position)),
      ]),
    );
  return { ...record, slideImages: mapped('slideImages'), slideBackgrounds: mapped('slideBackgrounds') };
}
