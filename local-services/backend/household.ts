import type { Account } from '../accounts/accounts.ts';
import type { Records } from '../records.ts';

export interface Profile {
  id: string;
  userId: string;
  name: string;
  avatarUrl?: string;
  avatarId?: string;
  isMain: boolean;
  activePlaylistId?: string;
  position: number;
  createdAt: string;
  trackPreferences: Record<string, object>;
}

/** The stored data of one account. Its keys share a prefix, by which they are deleted with the account. */
export class Household {
  readonly accountId: string;
  readonly #createdAt: string;
  readonly #records: Records;

  constructor(records: Records, account: Pick<Account, 'id' | 'createdAt'>) {
    this.#records = records;
    this.accountId = account.id;
    this.#createdAt = account.createdAt;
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

  /** Removes the records whose names start with `prefix`, or only the chosen ones among them. */
  removeFrom(prefix: string, isChosen: (name: string) => boolean = () => true) {
    const own = `user/${this.accountId}/`;
    const keys = this.#records.keysFrom(own + prefix).filter((key) => isChosen(key.slice(own.length)));
    return Promise.all(keys.map((key) => this.#records.remove(key)));
  }

  /** The list is never empty, because every account has a main profile. */
  profiles(): Profile[] {
    const known = this.list<Profile>('profiles');
    const id = this.accountId;
    const main = { id, userId: id, name: 'Main', isMain: true, position: 0, createdAt: this.#createdAt };
    return known.length > 0 ? known : [{ ...main, trackPreferences: {} }];
  }

  async removeProfile(profileId: string) {
    const staying = this.profiles().filter((profile) => profile.id !== profileId);
    const own = this.#records.keysFrom(`user/${this.accountId}/profile/${profileId}/`);
    await Promise.all([this.put('profiles', staying), ...own.map((key) => this.#records.remove(key))]);
  }
}
