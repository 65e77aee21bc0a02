export * from './kit/audio-visual';
export * from './kit/icons';
export * from './kit/music-and-games';
export * from './kit/palette';
export * from './kit/pieces';
export * from './kit/props';
export * from './kit/shapes';
export * from './kit/sprites';
