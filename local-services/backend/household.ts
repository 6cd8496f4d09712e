import { randomUUID } from 'node:crypto';
import type { Records } from '../records.ts';

export interface Profile {
  id: string;
  userId: string;
  name: string;
  avatarId?: string;
  isMain: boolean;
  activePlaylistId?: string;
  position: number;
  createdAt: string;
  trackPreferences: Record<string, object>;
}

/** All that one account keeps. Deleting the account deletes these records by their common beginning. */
export class Household {
  readonly accountId: string;
  readonly #records: Records;

  constructor(records: Records, accountId: string) {
    this.#records = records;
    this.accountId = accountId;
  }

  get<Value>(name: string) {
    return this.#records.get<Value>(`user/${this.accountId}/${name}`);
  }

  list<Row>(name: string) {
    return this.get<Row[]>(name) ?? [];
  }

  put(name: string, value: object | string | number) {
    return this.#records.put(`user/${this.accountId}/${name}`, value);
  }

  /** With the main one first, which every account has. */
  profiles(): Profile[] {
    const known = this.list<Profile>('profiles');
    if (known.length > 0) return known;
    const main: Profile = {
      id: randomUUID(),
      userId: this.accountId,
      name: 'Main',
      isMain: true,
      position: 0,
      createdAt: new Date().toISOString(),
      trackPreferences: {},
    };
    void this.put('profiles', [main]).catch(reportUnsaved);
    return [main];
  }

  async removeProfileData(profileId: string) {
    const keys = this.#records.keysFrom(`user/${this.accountId}/profile/${profileId}/`);
    await Promise.all(keys.map((key) => this.#records.remove(key)));
  }
}

/** The next read makes another one, so nothing is lost but its number. */
const reportUnsaved = (error: unknown) => console.error('[services] profile not stored:', error);
