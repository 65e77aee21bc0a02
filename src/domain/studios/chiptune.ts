import { type Range, readList, readMap, readNumber, snap } from './checks';

export const STEPS = 16;
export const SILENT = -1;
export const TEMPO: Range = { min: 60, max: 200 };

/** For each track and step, the row of the note that sounds, or `SILENT`. */
export type ChipGrid = number[][];

const _chipNotes = ['C4', 'D4', 'E4', 'G4', 'A4', 'C5', 'D5', 'E5'];
const _chipBassNotes = ['C3', 'D3', 'E3', 'G3', 'A3', 'C4', 'D4', 'E4'];
const _chipHarmonyNotes = ['C3', 'E3', 'G3', 'A3', 'C4', 'E4', 'G4', 'A4'];
const _chipDrumNotes = ['K', 'S', 'H', 'O'];

export const TRACKS = [
  { label: 'Melody (Square)', notes: _chipNotes },
  { label: 'Bass (Triangle)', notes: _chipBassNotes },
  { label: 'Harmony (Sawtooth)', notes: _chipHarmonyNotes },
  { label: 'Drums (Noise)', notes: _chipDrumNotes },
];

/** One character a step: its row, or "." for silence. */
const pattern = (...tracks: string[]): ChipGrid =>
  tracks.map(track => [...track].map(row => (row === '.' ? SILENT : Number(row))));

export const _chipPresets = {
  platformer: {
    label: 'Platformer ( upbeat )',
    tempo: 140,
    grid: pattern('0..20..30..20.5.', '0...3...0...3...', '..4...4...4...5.', '0.2.1.2.0.2.1.2.'),
  },
  rpg: {
    label: 'RPG ( calm )',
    tempo: 90,
    grid: pattern('4.2.3.1.4.2.5.4.', '0...0...3...3...', '2.4.2.4.5.4.2.4.', '0.200.200.200.22'),
  },
  action: {
    label: 'Action ( fast )',
    tempo: 160,
    grid: pattern('0123432101235543', '0.0.3.3.0.0.5.5.', '.2.2.4.4.2.2.5.4', '0212021202121202'),
  },
  space: {
    label: 'Space ( atmospheric )',
    tempo: 110,
    grid: pattern('3..4..2.3..4.5.4', '0...2...0...3...', '..4...5...4...3.', '0.2.0.2.0.2.0.2.'),
  },
};

/** A grid of its own with every track and step, silent wherever the given one has nothing. */
export const fullGrid = (grid: ChipGrid = []): ChipGrid =>
  TRACKS.map((_, track) => Array.from({ length: STEPS }, (_, step) => grid[track]?.[step] ?? SILENT));

/** A step is a sixteenth note. */
export const stepSeconds = (tempo: number): number => 60 / tempo / 4;

export function readChiptuneProject(value: unknown): { tempo?: number; grid?: ChipGrid } {
  const project = readMap(value, 'composition');
  const tempo = readNumber(project.tempo, 'tempo', 0);
  const readTrack = (track: unknown) => readList(track, 'track', row => readNumber(row, 'note', SILENT));
  return {
    tempo: tempo ? snap(tempo, TEMPO) : undefined,
    grid: project.grid ? fullGrid(readList(project.grid, 'grid', readTrack)) : undefined,
  };
}
