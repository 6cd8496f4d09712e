import { dropOldest } from '#core/drop_oldest.ts';
import { createLog } from '#core/log.ts';
import { toFailure } from '#core/services/failure.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { TimeSlices } from '#core/time_slices.ts';
import { type ReuseItem, receiveItems } from '../catalogue/send_items.ts';
import type { ProviderWork } from '../provider_work.ts';
import type { ShelvedCatalogue } from './catalogue_shelf.ts';
import type { M3uListRequest } from './m3u_jobs.ts';

const log = createLog('M3U');

/** The size of the cache of film and episode addresses. */
const MOST_ADDRESSES = 512;
/** Addresses are added to the map in batches of this size, so that the page stays responsive. */
const ADDRESSES_AT_ONCE = 1000;

export type M3uListOptions = Omit<M3uListRequest, 'directory' | 'kind'> & { reuseItem?: ReuseItem };

/** Reads a stored M3U catalogue. Null means that the data is missing or unreadable. */
export class M3uCatalogue {
  readonly savedAt: number;
  readonly directory: ShelvedCatalogue['directory'];
  /** Set once one of its files has turned out to be missing or unreadable. */
  isDamaged = false;
  readonly #work: ProviderWork;
  /** Ordered from least to most recently used. */
  readonly #addresses = new Map<number, string>();
  #liveUrls: ReadonlyMap<number, string> | null = null;
  #liveUrlsLoading: Promise<void> | null = null;

  constructor({ directory, savedAt }: ShelvedCatalogue, work: ProviderWork) {
    this.savedAt = savedAt;
    this.directory = directory;
    this.#work = work;
  }

  async list<Kind extends CatalogueKind>(
    kind: Kind,
    { reuseItem, ...options }: M3uListOptions,
    signal?: AbortSignal,
  ) {
    const question = { directory: this.directory, kind, ...options };
    const receive = receiveItems(kind, reuseItem);
    const list = await this.#read(this.#work.list('readM3uList', question, signal, receive));
    return list && { items: list.items, storedAt: list.answer };
  }

  categories(kind: CatalogueKind) {
    return this.#read(this.#work.run('readM3uCategories', { directory: this.directory, kind }));
  }

  seriesInfo(id: number) {
    return this.#read(this.#work.run('readM3uSeriesInfo', { directory: this.directory, id }));
  }

  seriesOfEpisode(id: number) {
    return this.#read(this.#work.run('readM3uSeriesOfEpisode', { directory: this.directory, id }));
  }

  /** Returns the address of a film or an episode. */
  async streamUrl(id: number) {
    const address =
      this.#addresses.get(id) ??
      (await this.#read(this.#work.run('readM3uStreamUrl', { directory: this.directory, id })));
    if (address === null) return null;
    this.#addresses.delete(id);
    this.#addresses.set(id, address);
    dropOldest(this.#addresses, MOST_ADDRESSES);
    return address;
  }

  get hasLiveUrls() {
    return this.#liveUrls !== null;
  }

  liveUrl(id: number) {
    return this.#liveUrls?.get(id) ?? null;
  }

  async loadLiveUrls() {
    if (this.#liveUrls) return;
    this.#liveUrlsLoading ??= this.#readLiveUrls().finally(() => {
      this.#liveUrlsLoading = null;
    });
    await this.#liveUrlsLoading;
  }

  async #readLiveUrls() {
    const list = await this.#read(this.#work.list('readM3uLiveUrls', { directory: this.directory }));
    if (!list) return;
    const urls = new Map<number, string>();
    const slices = new TimeSlices();
    for (const [id, address] of list.items) {
      urls.set(id, address);
      if (urls.size % ADDRESSES_AT_ONCE === 0) await slices.rest();
    }
    this.#liveUrls = urls;
  }

  #read<Answer>(answer: Promise<Answer>) {
    return answer.catch((error) => {
      const { code } = toFailure(error);
      log('catalogue not read:', code);
      this.isDamaged ||= code === 'format' || code === 'no-file';
      return null;
    });
  }
}
