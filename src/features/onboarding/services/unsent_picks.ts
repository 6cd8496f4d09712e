import { parseJson } from '#core/parse_json.ts';
import { isObject, rowOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { type FollowSuggestion, parseFollowSuggestion } from '#features/agenda';
import { type FavouriteItem, readFavourite, writeFavourite } from '#features/library';
import type { ArtworkUrls } from '#features/metadata';
import type { Preferences } from '#platform/platform.ts';

/** What the viewer has picked in a wizard: a favourite, or a team, competition or player to follow. */
export type Picked = FavouriteItem | FollowSuggestion;

/** What identifies a pick. */
type PickKey =
  | Pick<FavouriteItem, 'kind' | 'tmdbId'>
  | (Pick<FollowSuggestion, 'source' | 'entityType'> & { readonly externalId: string | null });

export interface UnsentPicksOptions {
  preferences: Preferences;
  urls: ArtworkUrls;
  currentUserId: () => string | null;
  /** The account's profiles, as far as they are known. */
  profileIds: () => readonly string[];
  activeProfileId: () => string | null;
  /** Sends it for that profile. Resolves to whether the backend has it now; never rejects. */
  send: (profileId: string, picked: Picked) => Promise<boolean>;
}

const PREFIX = 'unsent_pick';
/** The backend refuses some picks for good, such as one follow too many. */
const KEPT_MS = 7 * 24 * 3600 * 1000;

/**
 * The picks that the backend has not got yet. Each has a preference of its own, so that they outlive the
 * application, and a sign-out until the same account is back.
 */
export class UnsentPicks {
  #sending: Promise<void> | null = null;

  constructor(private readonly options: UnsentPicksOptions) {}

  /** Without a profile they go to the one that is active when they are sent. */
  keep(profileId: string | null, picks: readonly Picked[]) {
    for (const picked of picks) {
      const written = isFollow(picked) ? { follow: picked } : { favourite: writeFavourite(picked) };
      const text = JSON.stringify({ profileId, keptAt: Date.now(), ...written });
      void this.options.preferences.set(this.#keyOf(profileId, picked), text).catch(ignoreExpectedFailure);
    }
  }

  forget(profileId: string | null, picked: PickKey) {
    this.#remove(this.#keyOf(profileId, picked));
  }

  /** For what the viewer has taken away again. The backend may have had it all the time. */
  forgetRemoved(removed: PickKey) {
    for (const profileId of [this.options.activeProfileId(), null]) this.forget(profileId, removed);
  }

  /** Tries all of them once. Calls at the same time share one round. */
  send() {
    this.#sending ??= this.#sendAll().finally(() => {
      this.#sending = null;
    });
    return this.#sending;
  }

  async #sendAll() {
    const { preferences, urls, currentUserId, profileIds, activeProfileId, send } = this.options;
    const user = currentUserId();
    if (!user) return;
    for (const key of preferences.keys().filter((each) => each.startsWith(`${PREFIX}_${user}_`))) {
      const row = rowOf(parseJson(preferences.getText(key)));
      const picked = isObject(row.favourite)
        ? readFavourite(row.favourite, urls)
        : parseFollowSuggestion(row.follow);
      const profileId = row.profileId ?? activeProfileId();
      // For a profile that it does not know, the backend would give them to the main one.
      const owner = profileIds().find((id) => id === profileId);
      const isSent = picked && owner && (await send(owner, picked));
      if (currentUserId() !== user) return;
      if (isSent || !(Date.now() - Number(row.keptAt) < KEPT_MS)) this.#remove(key);
    }
  }

  #remove(key: string) {
    void this.options.preferences.remove(key).catch(ignoreExpectedFailure);
  }

  #keyOf(profileId: string | null, picked: PickKey) {
    const name =
      'externalId' in picked
        ? `${picked.source}_${picked.entityType}_${picked.externalId}`
        : `${picked.kind}_${picked.tmdbId}`;
    return [PREFIX, this.options.currentUserId(), profileId, name].join('_');
  }
}

export const isFollow = (picked: Picked): picked is FollowSuggestion => 'externalId' in picked;
