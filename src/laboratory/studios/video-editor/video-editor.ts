import { publish } from '../../../core/page';
import { askBeforeLeaving } from '../../../ui/ask-before-leaving';
import * as actions from './actions';
import { drawFrame, paintFrame } from './compositor';
import { editorView, setupSeekBar } from './editor-screen';
import { cancelExport, exportVideo } from './export-video';
import { getMediaEl, getMediaUrl, importMedia, pictureChanges } from './media-files';
import { currentLibrary, initDB, loadAllMedia } from './media-store';
import { onSeek, playSim, stopSim } from './playback';
import * as project from './project';
import { screen, sim } from './state';

function renderSim(slot: HTMLElement | null): void {
  if (!slot?.isConnected) return;
  project.reloadProject();
  sim.isFullscreen = false;
  screen.open(slot, editorView);
  sim.canvas = screen.find<HTMLCanvasElement>('#cc-canvas');
  sim.ctx = sim.canvas?.getContext('2d') ?? null;
  setupSeekBar();
  drawFrame();
}

export async function mount(slot: HTMLElement): Promise<void> {
  await initDB();
  await loadAllMedia();
  renderSim(slot);
}

export function stop(): void {
  stopSim();
  cancelExport();
  actions.clearFailedImports();
}

/** The editor's operations have a facade of their own. */
export const handlers = {};

export { sim as state };

const MAPEH_LAB_SIM = {
  sim,
  initDB,
  importMedia,
  loadAllMedia,
  ...project,
  ...actions,
  getMediaUrl,
  getMediaEl,
  render: (containerId: string): void => renderSim(document.getElementById(containerId)),
  play: playSim,
  stop: stopSim,
  exportVideo,
  onExport: exportVideo,
  setupSeekBar,
  onSeek,
};

declare module '../../../core/page' {
  interface PageOperations {
    /** There once the editor has been fetched. */
    MAPEH_LAB_SIM?: typeof MAPEH_LAB_SIM;
  }
}
publish({ MAPEH_LAB_SIM });

// The files themselves are stored nowhere. `sim` may still hold those of the pupil before.
askBeforeLeaving(() => sim.isExporting || sim.isUnsaved || currentLibrary().imports.size > 0);

// Painting alone: to ask the video for its time again could start an endless chain of seeks.
pictureChanges.addEventListener('change', () => {
  screen.draw();
  paintFrame();
});
