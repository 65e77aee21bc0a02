import { readKey, writeKeyOrThrow } from '../../core/device/browser-storage';
import { placeOf } from '../../core/device/owners';

/** A text in the device's storage that another tab may change meanwhile. */
export class StoredText {
  /** as this page last read or wrote it; undefined before that */
  #known: string | null | undefined;
  /** whose text that was: the next person has one of her own */
  #place = '';

  constructor(readonly key: string) {}

  read(): string | null {
    this.#know(readKey('localStorage', this.key));
    return this.#known ?? null;
  }

  #know(text: string | null): void {
    this.#known = text;
    this.#place = placeOf(this.key);
  }

  /** Throws the browser's reason when it refuses the text. */
  write(text: string): void {
    writeKeyOrThrow('localStorage', this.key, text);
    this.#know(text);
  }

  hasChanged(): boolean {
    const isKnown = this.#known !== undefined && this.#place === placeOf(this.key);
    return isKnown && readKey('localStorage', this.key) !== this.#known;
  }

  /** Whether something that this page doesn't know would be lost by a write. */
  isReplaced(): boolean {
    return this.hasChanged() && readKey('localStorage', this.key) !== null;
  }
}
