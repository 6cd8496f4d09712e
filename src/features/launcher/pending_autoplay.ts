import type { TitleKind } from '#core/titles.ts';
import { type CatalogueTitle, tmdbIdsConflict } from '#features/catalogue';
import { versionIdsOf, type WatchProgressItem } from '#features/library';

const VALID_MS = 30_000;

export interface AutoplayIntent {
  /** The film's stream id or the series id. */
  readonly contentId: number;
  readonly kind: TitleKind;
  readonly tmdbId?: number | null | undefined;
  /** The entry to continue. Without it the page plays what its main button would. */
  readonly entry?: WatchProgressItem | undefined;
}

/** Tells the title page that is about to open to start playing by itself. */
export class PendingAutoplay {
  #armed: { intent: AutoplayIntent; at: number } | null = null;

  armPendingAutoplay(intent: AutoplayIntent) {
    this.#armed = { intent, at: Date.now() };
  }

  /** Returns the intent once, and only to the title that it names. */
  consumeRecentLaunch(title: CatalogueTitle) {
    if (!this.#armed) return null;
    const { intent, at } = this.#armed;
    if (intent.kind !== title.kind || tmdbIdsConflict(intent.tmdbId, title.tmdbId)) return null;
    const hasTmdbId = intent.tmdbId && intent.tmdbId === title.tmdbId;
    if (!hasTmdbId && !versionIdsOf(title).includes(intent.contentId)) return null;
    this.#armed = null;
    return Date.now() - at <= VALID_MS ? intent : null;
  }

  reset() {
    this.#armed = null;
  }
}
