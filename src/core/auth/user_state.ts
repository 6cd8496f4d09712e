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
  'notifications',
  'realtime',
  'settings',
  'cache',
] as const;
export type UserStatePart = (typeof PARTS)[number];

const log = createLog('UserState');

/** Whoever holds something of the signed-in user says here how it is forgotten. */
export class UserState {
  readonly #resets = new Map<UserStatePart, (() => unknown)[]>();

  onReset(part: UserStatePart, reset: () => unknown) {
    this.#resets.set(part, [...(this.#resets.get(part) ?? []), reset]);
  }

  /** One that fails does not keep the others from forgetting. */
  async reset() {
    for (const part of PARTS)
      for (const reset of this.#resets.get(part) ?? [])
        try {
          await reset();
        } catch (error) {
          log(`${part} could not be reset:`, error);
        }
  }
}
