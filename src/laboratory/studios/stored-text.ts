import { readKey, writeKeyOrThrow } from '../../core/device/browser-storage';
import { placeOf } from '../../core/device/places';

/** A text in the device's storage that another tab may change meanwhile. */
export class StoredText {
  /** As this page last read or wrote it. Each person at the device has a text of her own, at another place. */
  #known = new Map<string, string | null>();

  constructor(readonly key: string) {}

  read(): string | null {
    const text = readKey('localStorage', this.key);
    this.#known.set(placeOf(this.key), text);
    return text;
  }

  /** Throws the browser's reason when it refuses the text. */
  write(text: string): void {
    try {
      writeKeyOrThrow('localStorage', this.key, text);
    } finally {
      // Where site data is blocked, the page holds the text although the write fails.
      if (readKey('localStorage', this.key) === text) this.#known.set(placeOf(this.key), text);
    }
  }

  hasChanged(): boolean {
    const known = this.#known.get(placeOf(this.key));
    return known !== undefined && readKey('localStorage', this.key) !== known;
  }

  /** Whether something that this page doesn't know would be lost by a write. */
  isReplaced(): boolean {
    return this.hasChanged() && readKey('localStorage', this.key) !== null;
  }
}
