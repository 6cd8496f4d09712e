import { dropOldest } from '#core/drop_oldest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';

/** Colours of a picture as "#rrggbb"; the vibrant one is neither pale, dark nor bright. */
export interface ArtworkPalette {
  readonly dominant: string | null;
  readonly vibrant: string | null;
}
export type ExtractPalette = (address: string) => Promise<ArtworkPalette | null>;

const PREFERENCE = 'palette_cache_v1';
const MOST_KEPT = 1000;

/** Extracts each picture's colours once and stores them across restarts. */
export class ArtworkPalettes {
  readonly #preferences: Pick<Preferences, 'getText' | 'set'>;
  readonly #extract: ExtractPalette;
  #known: Map<string, ArtworkPalette> | null = null;
  readonly #underWay = new Map<string, Promise<ArtworkPalette | null>>();
  #last: Promise<unknown> = Promise.resolve();

  constructor(preferences: Pick<Preferences, 'getText' | 'set'>, extract: ExtractPalette) {
    this.#preferences = preferences;
    this.#extract = extract;
  }

  /** Returns null if the picture cannot be loaded or has no colours. */
  async paletteFor(address: string): Promise<ArtworkPalette | null> {
    if (!address) return null;
    // The stored keys begin with what the extractor reads: the size of the picture and the number of colours.
    const key = await keyOf(`48 48 6 ${address}`);
    this.#known ??= read(this.#preferences.getText(PREFERENCE));
    const known = this.#known.get(key);
    if (known) return known;
    let answer = this.#underWay.get(key);
    if (!answer) {
      answer = this.#last.then(() => this.#find(key, address));
      this.#underWay.set(key, answer);
      this.#last = answer;
    }
    return answer;
  }

  async #find(key: string, address: string) {
    // A picture that cannot be read is treated as missing.
    const found = await this.#extract(address).catch(() => null);
    this.#underWay.delete(key);
    const palette = found?.dominant || found?.vibrant ? found : null;
    if (palette) this.#keep(key, palette);
    return palette;
  }

  #keep(key: string, palette: ArtworkPalette) {
    const known = this.#known!;
    known.set(key, palette);
    dropOldest(known, MOST_KEPT);
    // Saving writes the whole table, so it waits for the last running extraction.
    // Without room on the disk, the colours are computed again next time.
    if (this.#underWay.size === 0)
      void this.#preferences.set(PREFERENCE, JSON.stringify([...known])).catch(ignoreExpectedFailure);
  }
}

function read(text = '[]') {
  try {
    return new Map<string, ArtworkPalette>(JSON.parse(text));
  } catch {
    return new Map<string, ArtworkPalette>(); // colours are found again
  }
}

/** Addresses can contain a password, so only a hash is stored. */
async function keyOf(text: string) {
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text)));
  return Array.from(hash.subarray(0, 12), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
