import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkGone, checkSuccess } from '#core/net/response_envelope.ts';
import type { WholeAnswer } from '#core/net/whole_answer.ts';
import { isObject } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';
import { type AvatarCatalogue, type Profile, readAvatars, readProfile } from './profile.ts';
import type { TrackChoice } from './track_choice.ts';

export interface ProfileChanges {
  name?: string;
  avatarId?: string;
  activePlaylistId?: string;
  /** An empty record makes the backend forget that title's choice. */
  trackPreferences?: Record<string, Partial<TrackChoice>>;
}

/** Short, because the viewer is waiting. A choice that does not arrive is sent again at the next start. */
const CHOICE_MS = 4000;
const log = createLog('ProfileService');

/** The profiles of the signed-in account, as the backend keeps them. */
export class ProfileService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post' | 'put' | 'delete'>) {}

  /** Fails when there is no usable list. */
  async getProfiles(): Promise<Profile[]> {
    const answer = await this.http.get('/profiles');
    const data = dataOf(answer);
    const rows = Array.isArray(data) ? data : isObject(data) ? (data.items ?? []) : null;
    if (!Array.isArray(rows)) throw new Failure('format', `profiles ${answer.status}`);
    return rows.map((row) => readProfile(row) ?? failFormat());
  }

  /** Returns null if the request fails. */
  async getActiveProfile() {
    return orNull('getActiveProfile', async () =>
      readProfile(dataOf(await this.http.get('/profiles/active'))),
    );
  }

  async setActiveProfile(id: string): Promise<Profile> {
    const options = { timeoutMs: CHOICE_MS };
    const answer = await this.http.put(pathTo('/profiles/:id/set-active', { id }), undefined, options);
    checkSuccess(answer);
    const profile = readProfile(dataOf(answer));
    if (!profile) throw new Failure('unavailable', `setActiveProfile failed: ${answer.text}`);
    return profile;
  }

  /** Sends only what is given; null when nothing was changed. */
  updateProfile(id: string, { name, avatarId, activePlaylistId, trackPreferences }: ProfileChanges) {
    return orNull('updateProfile', async () => {
      const changes = { name, avatarId, activePlaylistId, trackPreferences };
      return readProfile(dataOf(await this.http.put(pathTo('/profiles/:id', { id }), changes)));
    });
  }

  createProfile(name: string, avatarId?: string) {
    return orNull('createProfile', async () =>
      readProfile(dataOf(await this.http.post('/profiles', { name, avatarId }), [200, 201])),
    );
  }

  async deleteProfile(id: string) {
    return orNull('deleteProfile', async () => {
      checkGone(await this.http.delete(pathTo('/profiles/:id', { id })));
      return true;
    });
  }

  /** Returns an empty catalogue if the request fails. */
  async getAvatars(): Promise<AvatarCatalogue> {
    const data = await orNull('getAvatars', async () => dataOf(await this.http.get('/profiles/avatars')));
    return readAvatars(data);
  }
}

/** Null unless the call succeeded. */
function dataOf(answer: WholeAnswer, statuses = [200]): unknown {
  if (!statuses.includes(answer.status)) return null;
  const body = answer.json();
  return isObject(body) && body.success === true ? body.data : null;
}

function failFormat(): never {
  throw new Failure('format', 'profiles unavailable');
}

/** Returns null for an expected failure; bugs are still reported. */
async function orNull<Result>(name: string, ask: () => Promise<Result>): Promise<Result | null> {
  try {
    return await ask();
  } catch (error) {
    if (!(error instanceof Failure)) throw error;
    log(`❌ ${name} error:`, error);
    return null;
  }
}
