import { Resource } from '#core/resource.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { shuffled } from '#core/shuffled.ts';
import type { FollowEditor, FollowTileData } from '#features/agenda';
import {
  curatedFilmIds,
  curatedPeopleIds,
  curatedSeriesIds,
  type FavouriteItem,
  type FavouriteKind,
  type FavouritesService,
} from '#features/library';
import type { Picked, UnsentPicks } from '../services/unsent_picks.ts';

/** The taste steps, in their order. */
export const PICKED_KINDS = ['movie', 'series', 'actor'] as const;
export const MOST_PICKS = 10;
export const FEWEST_PICKS = { movie: 3, series: 3, actor: 2 };
export const FEWEST_FOLLOWS = 1;
const PREFETCHED_IDS = 30;

/** Where the picks of one profile go. */
export interface TasteTarget {
  /** The backend offers what it knows for the playlist in use. */
  playlistId(): string | null;
  readonly service: Pick<FavouritesService, 'getCuratedItems' | 'searchVod' | 'searchFavouriteTeams'>;
  /** Null while it is not known yet. */
  profileId(): string | null;
  /** Keeps the picks until the backend has them. */
  readonly unsent: Pick<UnsentPicks, 'keep' | 'forget'>;
  /** Resolves to whether the backend has it. */
  addFavouriteItem(item: FavouriteItem): Promise<boolean>;
  removeFavouriteItem(tmdbId: number, kind: FavouriteKind): Promise<unknown>;
  /** Runs after the picks of each step have been saved. */
  reload?(): Promise<unknown>;
}

/** What the taste steps of one wizard offer, and the saving of their picks, which outlives the steps. */
export class TastePicks {
  readonly candidates: Record<FavouriteKind, Resource<readonly FavouriteItem[]>>;
  readonly #picked = new Map<FavouriteKind, readonly FavouriteItem[]>();
  #followed: readonly FollowTileData[] = [];
  readonly #follows = new Map<string, NonNullable<Awaited<ReturnType<FollowEditor['follow']>>>>();
  #saved: Promise<unknown> = Promise.resolve();

  constructor(readonly target: TasteTarget) {
    const listOf = (ids: readonly number[], type: 'movie' | 'tv' | 'person') =>
      new Resource<readonly FavouriteItem[]>({
        scope: () => `${type} ${target.playlistId()}`,
        async fetch(_, signal) {
          const ask = (wanted: readonly number[]) => target.service.getCuratedItems(wanted, type, signal);
          const first = await ask(ids.slice(0, PREFETCHED_IDS)).catch(ignoreExpectedFailure);
          return shuffled(first?.length ? first : await ask(ids));
        },
      });
    this.candidates = {
      movie: listOf(curatedFilmIds, 'movie'),
      series: listOf(curatedSeriesIds, 'tv'),
      actor: listOf(curatedPeopleIds, 'person'),
    };
  }

  /** Resolves when everything handed to `save` so far has been sent. */
  get saved() {
    return this.#saved;
  }

  prefetchCuratedLists() {
    for (const list of Object.values(this.candidates)) void list.load();
  }

  /** What was last saved of this kind. The viewer can return to a step and change it. */
  pickedOf(kind: FavouriteKind) {
    return this.#picked.get(kind) ?? [];
  }

  /** The teams, competitions and players that were last followed. */
  get followed() {
    return this.#followed;
  }

  /**
   * Follows these and no others of the ones that the wizard has offered, behind the picks of earlier steps.
   */
  follow(tiles: readonly FollowTileData[], editor: Pick<FollowEditor, 'follow' | 'unfollow'>) {
    const isIn = (list: readonly FollowTileData[]) => (tile: FollowTileData) =>
      list.some(({ key }) => key === tile.key);
    const dropped = this.#followed.filter((tile) => !isIn(tiles)(tile));
    const added = tiles.filter((tile) => !isIn(this.#followed)(tile));
    this.#followed = tiles;
    const requestsOf = (list: typeof tiles) => list.flatMap(({ request }) => request ?? []);
    const forget = this.#keep(requestsOf(added), requestsOf(dropped));
    this.#saved = this.#saved.then(async () => {
      for (const { key } of dropped) {
        const follow = this.#follows.get(key);
        if (follow) await editor.unfollow(follow);
      }
      for (const { key, request, badgeUrl } of added) {
        const follow = request && (await editor.follow(request, badgeUrl));
        if (!follow) continue;
        this.#follows.set(key, follow);
        forget(request);
      }
    });
  }

  /**
   * Sends the picks one after the other, behind those of earlier steps. One that
   * fails does not stop the rest.
   */
  save(kind: FavouriteKind, items: readonly FavouriteItem[]) {
    const dropped = this.pickedOf(kind).filter((old) => items.every(({ tmdbId }) => tmdbId !== old.tmdbId));
    this.#picked.set(kind, items);
    const forget = this.#keep(items, dropped);
    this.#saved = this.#saved.then(async () => {
      for (const { tmdbId } of dropped)
        if (tmdbId) await this.target.removeFavouriteItem(tmdbId, kind).catch(ignoreExpectedFailure);
      for (const item of items)
        if (await this.target.addFavouriteItem(item).catch(ignoreExpectedFailure)) forget(item);
      await this.target.reload?.();
    });
  }

  /** Returns the function that says which ones have been sent. */
  #keep(picks: readonly Picked[], dropped: readonly Picked[]) {
    const { unsent } = this.target;
    const profileId = this.target.profileId();
    const forget = (picked: Picked) => unsent.forget(profileId, picked);
    dropped.forEach(forget);
    unsent.keep(profileId, picks);
    return forget;
  }
}
