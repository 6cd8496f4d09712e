/*
 * Waits until the pointer has rested on one card, then looks up that title's artwork and preloads
 * its backdrop and logo. At most one title waits at a time, and a press skips the wait. Titles
 * already fetched are remembered by kind and id for as long as the instance lives.
 */
import type { TitleKind } from '#core/titles.ts';
import { contentKey, type TitleArtwork } from '#features/metadata';

/** Sweeping the pointer over a rail starts no work. */
const HOVER_MS = 350;

/** Fetches the artwork of a title's page while the viewer hovers over or presses its card. */
export class ArtworkPrefetcher {
  readonly #prefetched = new Set<string>();
  #pending: { key: string; timer: ReturnType<typeof setTimeout> } | null = null;

  constructor(
    private readonly titleArtwork: Pick<TitleArtwork, 'heroArtwork'>,
    private readonly preloadImage: (address: string, role: 'backdrop' | 'logo') => void,
  ) {}

  prefetchTitleArt(tmdbId: number | null, kind: TitleKind, immediate = false) {
    if (!tmdbId) return;
    const key = contentKey(kind, tmdbId);
    // Hovering on over the same card keeps its timer running. A press gets past this check,
    // cancels the timer and starts at once.
    if (this.#prefetched.has(key) || (!immediate && key === this.#pending?.key)) return;
    this.dispose();
    const warmUp = async () => {
      this.#pending = null;
      // Noted before the request, so that a second call during it starts nothing. The key is
      // removed again if no artwork is found.
      this.#prefetched.add(key);
      const artwork = await this.titleArtwork.heroArtwork(tmdbId, kind);
      if (!artwork) this.#prefetched.delete(key);
      if (artwork?.backdropUrl) this.preloadImage(artwork.backdropUrl, 'backdrop');
      if (artwork?.logoUrl) this.preloadImage(artwork.logoUrl, 'logo');
    };
    if (immediate) void warmUp();
    else this.#pending = { key, timer: setTimeout(warmUp, HOVER_MS) };
  }

  /**
   * Cancels only a waiting timer; a request under way still finishes and preloads its pictures.
   */
  dispose() {
    clearTimeout(this.#pending?.timer);
    this.#pending = null;
  }
}
