import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { ShownTitles } from '#features/metadata';
import type { HostChannel } from '#platform/platform.ts';
import { titleOfProgress } from '../rules/saved_titles.ts';
import { isCompleted, kindOfEntry, type WatchProgressItem } from './watch_progress_item.ts';

const MOST_ENTRIES = 10;
const LIVE_ENTRY = 'live_last';

/** The film's stream id, or the id of the episode's series. */
export const contentId = (item: WatchProgressItem) =>
  item.mediaType === 'episode' ? (item.seriesId ?? item.streamId) : item.streamId;

export const watchNextId = (item: WatchProgressItem) => `${kindOfEntry(item)}_${contentId(item)}`;

export const contentDeepLink = (item: WatchProgressItem) =>
  `korvello://content/${kindOfEntry(item)}/${contentId(item)}?${item.tmdbId ? `tmdb=${item.tmdbId}&` : ''}resume=1`;

/** Keeps the television's Watch Next row in step with the watch progress. No operation ever rejects. */
export class WatchNextBridge {
  /**
   * Only a television fills the row. The touch layout, which may run on the same machine, takes titles out of
   * it, so that none stays for the next viewer.
   */
  constructor(
    private readonly channel: Pick<HostChannel, 'invoke'>,
    private readonly isTvDevice: boolean,
    private readonly shownTitles: Pick<ShownTitles, 'of' | 'load'>,
  ) {}

  async publishWatchNext(item: WatchProgressItem) {
    if (isCompleted(item)) return this.removeWatchNext(item);
    if (!this.isTvDevice) return;
    const { name: title, posterUrl } = this.shownTitles.of(titleOfProgress(item));
    await this.#send('publishWatchNext', {
      internalId: watchNextId(item),
      title,
      posterUrl,
      deeplink: contentDeepLink(item),
      positionMs: item.positionMs,
      durationMs: item.durationMs,
      isEpisode: item.mediaType === 'episode',
      episodeLabel: item.subtitle ?? null,
    });
  }

  removeWatchNext(item: WatchProgressItem) {
    return this.#send('removeWatchNext', { internalId: watchNextId(item) });
  }

  /** Removes every other entry, and orders these as given. */
  reconcileWatchNext(keepIds: readonly string[]) {
    return this.#send('reconcileWatchNext', { keepIds });
  }

  /** `unfinished` returns the titles newest first. It is called again once their names are known. */
  async syncWatchNext(unfinished: () => readonly WatchProgressItem[]) {
    if (!this.isTvDevice) return;
    const titles = unfinished().slice(0, MOST_ENTRIES).map(titleOfProgress);
    await Promise.all(titles.map((title) => this.shownTitles.load(title)));
    const entries = unfinished().slice(0, MOST_ENTRIES);
    // The calls leave together and in order, so a later save, removal or reset is
    // never overwritten by this sync.
    await Promise.all([
      ...entries.map((item) => this.publishWatchNext(item)),
      this.reconcileWatchNext([...entries.map(watchNextId), LIVE_ENTRY]),
    ]);
  }

  async #send(method: string, argument: object) {
    await this.channel.invoke(method, argument).catch(ignoreExpectedFailure);
  }
}
