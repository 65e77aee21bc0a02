import { STUDIO_KEYS } from '../../../core/device/studio-keys';
import { type EditorClip, newClip, splitAt, totalDuration } from '../../../domain/studios/clips';
import { readEditorProject } from '../../../domain/studios/editor-project';
import { StoredText } from '../stored-text';
import { screen, sim } from './state';

// The timeline's operations. Each saves what it changes; none draws.

const store = new StoredText(STUDIO_KEYS.videoProject);

export function calcDuration(): number {
  sim.duration = totalDuration(sim.clips);
  return sim.duration;
}

const contents = () => JSON.stringify([sim.projectName, sim.clips, sim.audioTracks]);

export function saveProject(): boolean {
  const { projectName: name, clips, audioTracks, playhead } = sim;
  calcDuration();
  sim.lastSaved = contents();
  try {
    store.write(JSON.stringify({ name, clips, audioTracks, playhead }));
    Object.assign(sim, { isUnsaved: false, isReplaced: false });
  } catch {
    sim.isUnsaved = true;
  }
  return !sim.isUnsaved;
}

/** An action that has changed nothing must not replace what another tab has stored. */
export function saveChange(): void {
  if (contents() !== sim.lastSaved || (sim.isUnsaved && !store.isReplaced())) saveProject();
}

/** False, and nothing changed, when no project is stored or the stored one is damaged. */
export function loadProject(): boolean {
  try {
    const { name, ...timeline } = readEditorProject(JSON.parse(store.read() ?? ''));
    Object.assign(sim, timeline, { projectName: name, isUnsaved: false, isReplaced: false });
  } catch {
    return false;
  }
  calcDuration();
  sim.lastSaved = contents();
  return true;
}

/** For a new mount. A project that another tab has stored meanwhile must not take the place of this one. */
export function reloadProject(): void {
  sim.isReplaced = store.isReplaced();
  if (!sim.isUnsaved && !sim.isReplaced) loadProject();
  sim.lastSaved ||= contents();
}

addEventListener('storage', () => {
  const isReplaced = store.isReplaced();
  if (isReplaced === sim.isReplaced) return;
  sim.isReplaced = isReplaced;
  screen.draw();
});

export function addClip(mediaId: string): EditorClip | null {
  const media = sim.media.find(({ id }) => id === mediaId);
  if (!media) return null;
  const clip = newClip(media);
  sim.clips.push(clip);
  saveChange();
  return clip;
}

export function deleteClip(id: string): void {
  sim.clips = sim.clips.filter(clip => clip.id !== id);
  if (sim.selectedClipId === id) sim.selectedClipId = null;
  saveChange();
}

export function splitClip(id: string, splitTime: number): void {
  const index = sim.clips.findIndex(clip => clip.id === id);
  const parts = index >= 0 && splitAt(sim.clips[index], splitTime);
  if (!parts) return;
  sim.clips.splice(index, 1, ...parts);
  saveChange();
}

export function moveClip(from: number, to: number): void {
  if (!sim.clips[from] || !sim.clips[to]) return;
  sim.clips.splice(to, 0, ...sim.clips.splice(from, 1));
  saveChange();
}

export function selectClip(id: string): void {
  sim.selectedClipId = id;
}
