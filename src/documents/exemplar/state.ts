import type { ReferenceFileEntry, ReferenceImage } from '../../domain/documents/reference-files';
import { markUnsaved } from '../../ui/mark-unsaved';
import type { LessonFields } from './saved-exemplars';

export const state = {
  /** as the server or the history gave it, with the edits written into it; never its normalised copy */
  currentExemplarData: null as unknown,
  /** what the form said of its lesson */
  madeFrom: null as LessonFields | null,
  /** the history's entry for it; empty when there is none */
  savedId: '',
  /** the browser refused the exemplar, or its last edit */
  isUnsaved: false,
  isEditMode: false,
  /** an exemplar or one section is being written, and the reply will replace the whole exemplar */
  isGenerating: false,
  attachedReferenceFiles: [] as ReferenceFileEntry[],
  attachedImages: [] as ReferenceImage[],
};

export function setUnsaved(isUnsaved: boolean): void {
  state.isUnsaved = isUnsaved;
  markUnsaved(isUnsaved);
}
