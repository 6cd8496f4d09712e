import { createLog } from '../log.ts';

/** What the application holds of a user, in the order in which it is forgotten. */
const PARTS = [
  'interactions',
  'providerClients',
  'streamHeaders',
  'activeProfile',
  'profiles',
  'playlists',
  'favourites',
  'calendar',
  'films',
  'series',
  'liveTv',
  'watchProgress',
  'bookmarks',
  'channelHealth',
  'notifications',
  'realtime',
  'settings',
  'cache',
] as const;
export type UserStatePart = (typeof PARTS)[number];
/** What is another one for each profile and playlist. */
const CONTENT: ReadonlySet<UserStatePart> = new Set([
  'favourites',
  'calendar',
  'films',
  'series',
  'liveTv',
  'watchProgress',
  'bookmarks',
  'channelHealth',
]);

const log = createLog('UserState');

/** Whoever holds something of the signed-in user says here how it is forgotten. */
export class UserState {
  readonly #resets = new Map<UserStatePart, (() => unknown)[]>();

  onReset(part: UserStatePart, reset: () => unknown) {
    this.#resets.set(part, [...(this.#resets.get(part) ?? []), reset]);
  }

  reset() {
    return this.#reset(PARTS);
  }

  /** For another profile or playlist of the same user. */
  resetContent() {
    return this.#reset(PARTS.filter((part) => CONTENT.has(part)));
  }

  /** One that fails does not keep the others from forgetting. */
  async #reset(parts: readonly UserStatePart[]) {
    for (const part of parts)
      for (const reset of this.#resets.get(part) ?? [])
        try {
          await reset();
        } catch (error) {
          log(`${part} could not be reset:`, error);
        }
  }
}
