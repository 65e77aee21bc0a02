import { readKey, writeKeyOrThrow } from '../../core/device/browser-storage';

/** A text in the device's storage that another tab may change meanwhile. */
export class StoredText {
  /** as this page last read or wrote it; undefined before that */
  #known: string | null | undefined;

  constructor(readonly key: string) {}

  read(): string | null {
    this.#known = readKey('localStorage', this.key);
    return this.#known;
  }

  /** Throws the browser's reason when it refuses the text. */
  write(text: string): void {
    writeKeyOrThrow('localStorage', this.key, text);
    this.#known = text;
  }

  hasChanged(): boolean {
    return this.#known !== undefined && readKey('localStorage', this.key) !== this.#known;
  }

  /** Whether something that this page doesn't know would be lost by a write. */
  isReplaced(): boolean {
    return this.hasChanged() && readKey('localStorage', this.key) !== null;
  }
}
