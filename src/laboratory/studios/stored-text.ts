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

  /** What the page shows from now on has not come from the stored text. */
  forget(): void {
    this.#known.delete(placeOf(this.key));
  }

  /** Whether there is a text that this page has neither read nor written: another tab's, or an earlier visit's. */
  isUnseen(): boolean {
    const text = readKey('localStorage', this.key);
    return text !== null && text !== this.#known.get(placeOf(this.key));
  }

  hasChanged(): boolean {
    const known = this.#known.get(placeOf(this.key));
    return known !== undefined && readKey('localStorage', this.key) !== known;
  }

  /** Whether something that this page doesn't know would be lost by a write. */
  isReplaced(): boolean {
    return this.hasChanged() && this.isUnseen();
  }
}
