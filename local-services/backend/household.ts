import type { Account } from '../accounts/accounts.ts';
import type { Records } from '../records.ts';
import { reportBug } from '../report_bug.ts';

export interface Profile {
  id: string;
  userId: string;
  name: string;
  avatarUrl?: string;
  avatarId?: string;
  isMain: boolean;
  activePlaylistId?: string | undefined;
  position: number;
  createdAt: string;
  /** The languages that an earlier version has noted for titles. The others are in a record of their own. */
  trackPreferences: Record<string, object>;
}

/** The length that the editor allows. */
const LONGEST_NAME = 20;

/** The stored data of one account. Its keys share a prefix, by which they are deleted with the account. */
export class Household {
  readonly accountId: string;
  readonly #account: Account;
  readonly #records: Records;
  readonly #isOnlyRead: boolean;

  /** With `isOnlyRead`, for a call that only notes things on the way, writes never fail: what is lost is noted again. */
  constructor(records: Records, account: Account, isOnlyRead = false) {
    this.#records = records;
    this.accountId = account.id;
    this.#account = account;
    this.#isOnlyRead = isOnlyRead;
  }

  get<Value>(name: string) {
    return this.#records.get<Value>(`user/${this.accountId}/${name}`);
  }

  list<Row>(name: string) {
    return this.get<Row[]>(name) ?? [];
  }

  put(name: string, value: object | string | number) {
    return this.#settle(this.#records.put(`user/${this.accountId}/${name}`, value));
  }

  /** The values of all records whose names start with `prefix`. */
  listFrom<Row>(prefix: string) {
    const keys = this.#records.keysFrom(`user/${this.accountId}/${prefix}`);
    return keys.flatMap((key) => this.#records.get<Row>(key) ?? []);
  }

  remove(name: string) {
    return this.#settle(this.#records.remove(`user/${this.accountId}/${name}`));
  }

  /** Removes the records whose names start with `prefix`, or only the chosen ones among them. */
  removeFrom(prefix: string, isChosen: (name: string) => boolean = () => true) {
    const own = `user/${this.accountId}/`;
    const keys = this.#records.keysFrom(own + prefix).filter((key) => isChosen(key.slice(own.length)));
    return Promise.all(keys.map((key) => this.#settle(this.#records.remove(key))));
  }

  /**
   * The list is never empty, because every account has a main profile. Without a name of
   * its own it has the account's.
   */
  profiles(): Profile[] {
    const { id, createdAt, metadata } = this.#account;
    const { username, display_name, full_name } = metadata;
    const known = this.list<Profile>('profiles');
    const main: Profile = {
      id,
      userId: id,
      name: '',
      isMain: true,
      position: 0,
      createdAt,
      trackPreferences: {},
      ...known.find(({ isMain }) => isMain),
    };
    // Earlier versions stored "Main" for a profile without a name.
    if (!main.name || main.name === 'Main')
      main.name = String(username || display_name || full_name || '').slice(0, LONGEST_NAME);
    return known.length > 0 ? known.map((profile) => (profile.isMain ? main : profile)) : [main];
  }

  async removeProfile(profileId: string) {
    const staying = this.profiles().filter((profile) => profile.id !== profileId);
    await Promise.all([
      this.put('profiles', staying),
      this.removeFrom(`profile/${profileId}/`),
      this.removeFrom('playlist/', (name) => name.endsWith(`/${profileId}`)),
    ]);
  }

  #settle(written: Promise<void>) {
    return this.#isOnlyRead ? written.catch((error) => reportBug('not noted:', error)) : written;
  }
}
