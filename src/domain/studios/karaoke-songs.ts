/** A note's name, or "rest", and its length in beats. */
export type SongNote = [name: string, beats: number];

export interface KaraokeSong {
  /** none for the song that stands for an uploaded track */
  id?: string;
  title: string;
  /** beats per minute */
  tempo: number;
  notes: SongNote[];
  lyrics: string[];
}

/** "C4 E4:2" is C4 for one beat, then E4 for two. */
const tune = (text: string): SongNote[] =>
  text
    .trim()
    .split(/\s+/)
    .map(note => {
      const [name, beats = 1] = note.split(':');
      return [name, Number(beats)];
    });

/** Traditional Filipino songs, with melodies simplified for practice. */
export const _karaokeSongs = {
  bahaykubo: {
    id: 'bahaykubo',
    title: 'Bahay Kubo',
    tempo: 100,
    notes: tune(`
      C4 E4 G4 G4 A4 G4 E4 C4 D4 E4 D4 C4:2 rest
      G4 G4 E4 E4 D4 D4 C4:2 rest
      C4 E4 G4 A4 G4 E4 D4 C4 D4 E4 C4:2 rest:2`),
    lyrics: [
      'Bahay kubo, kahit munti',
      'Ang halaman doon, ay sari-sari',
      'Singkamas at talong, sigarilyas at mani',
      'Sitaw, bataw, patani',
    ],
  },
  leronleron: {
    id: 'leronleron',
    title: 'Leron Leron Sinta',
    tempo: 110,
    notes: tune(`
      C4 D4 E4 F4 E4 D4 C4:2 rest
      G4 G4 F4 E4 D4 C4:2 rest
      C4 D4 E4 F4 E4 D4 C4 G4 C5 G4 F4 E4 D4 C4:2 rest:2`),
    lyrics: ['Leron, Leron, sinta', 'Buko ng papaya', "Dala-dala'y buslo", 'Sisidlan ng bunga'],
  },
  tongtong: {
    id: 'tongtong',
    title: 'Tong Tong Tong Pakitong Kitong',
    tempo: 120,
    notes: tune(`
      E4:0.5 E4:0.5 E4:0.5 E4:0.5 D4:0.5 D4:0.5 C4 D4 E4 G4 G4 E4 D4 C4:2 rest
      E4:0.5 E4:0.5 D4:0.5 D4:0.5 C4 D4 E4 G4 E4 D4 C4 G4 C5:2 rest:2`),
    lyrics: [
      'Tong, tong, tong, tong, pakitong-kitong',
      'Alimango sa dagat, malaki at masarap',
      'Kay hirap hulihin',
      'Sapagkat nangangagat',
    ],
  },
  magtanim: {
    id: 'magtanim',
    title: 'Magtanim Ay Di Biro',
    tempo: 105,
    notes: tune(`
      C4 C4 D4 E4 G4 E4 D4 C4 G4 C5 G4 E4 D4 C4:2 rest
      C4 D4 E4 G4 E4 D4 C4 G4 C5 G4 F4 E4 D4 C4:2 rest:2`),
    lyrics: ['Magtanim ay di biro', 'Maghapong nakayuko', 'Di man lang makaupo', 'Di man lang makatayo'],
  },
} satisfies Record<string, KaraokeSong>;

export const UPLOADED_SONG: KaraokeSong = { title: 'Uploaded Audio', tempo: 100, notes: [], lyrics: [] };
