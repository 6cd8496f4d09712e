import { bootUnsentTracksKey } from '#core/auth/boot_snapshot_keys.ts';
import { parseJson } from '#core/parse_json.ts';
import { rowOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Platform } from '#platform/platform.ts';
import type { Profile } from '../services/profile.ts';
import type { ProfileService } from '../services/profile_service.ts';
import { readTrackChoice, type TrackChoice } from '../services/track_choice.ts';

type ByStream = Readonly<Record<string, TrackChoice>>;

interface UnsentTrackChoicesParts {
  readonly service: Pick<ProfileService, 'updateProfile'>;
  readonly preferences: Platform['preferences'];
  readonly userId: () => string | null;
}

/** Audio and subtitles that viewers chose and the backend has not confirmed, also from before a restart. */
export class UnsentTrackChoices {
  #byProfile: ReadonlyMap<string, ByStream> = new Map();
  /** Whose choices these are. */
  #userId: string | null = null;

  constructor(private readonly parts: UnsentTrackChoicesParts) {}

  add(profileId: string, streamKey: string, choice: TrackChoice) {
    this.#keep(profileId, { ...this.#read().get(profileId), [streamKey]: choice });
  }

  /** The profile as its viewer has left it. */
  over(profile: Profile): Profile {
    const choices = this.#read().get(profile.id);
    if (!choices) return profile;
    return { ...profile, trackPreferences: { ...profile.trackPreferences, ...choices } };
  }

  forget(profileId: string) {
    this.#keep(profileId, {});
  }

  /** The backend would refuse the choices of deleted profiles for ever. */
  forgetAllBut(profiles: readonly Profile[]) {
    for (const profileId of this.#read().keys())
      if (!profiles.some(({ id }) => id === profileId)) this.forget(profileId);
  }

  /** What the backend does not accept now is kept for the next time. */
  async send() {
    for (const [profileId, sent] of this.#read()) {
      const isSent = await this.parts.service.updateProfile(profileId, { trackPreferences: sent });
      if (!isSent) continue;
      // The viewer may have chosen again in the meantime.
      const now = Object.entries(this.#read().get(profileId) ?? {});
      this.#keep(profileId, Object.fromEntries(now.filter(([key, choice]) => choice !== sent[key])));
    }
  }

  #read() {
    const userId = this.parts.userId();
    if (userId !== this.#userId) {
      this.#userId = userId;
      const stored = userId && parseJson(this.parts.preferences.getText(bootUnsentTracksKey(userId)));
      this.#byProfile = new Map(
        Object.entries(rowOf(stored)).map(([id, choices]) => [id, readChoices(choices)]),
      );
    }
    return this.#byProfile;
  }

  #keep(profileId: string, choices: ByStream) {
    const all = new Map(this.#read());
    if (Object.keys(choices).length > 0) all.set(profileId, choices);
    else all.delete(profileId);
    this.#byProfile = all;
    if (!this.#userId) return;
    const { preferences } = this.parts;
    const key = bootUnsentTracksKey(this.#userId);
    const written =
      all.size > 0 ? preferences.set(key, JSON.stringify(Object.fromEntries(all))) : preferences.remove(key);
    // They are sent all the same while the application runs.
    void written.catch(ignoreExpectedFailure);
  }
}

const readChoices = (value: unknown): ByStream =>
  Object.fromEntries(
    Object.entries(rowOf(value)).flatMap(([key, row]) => {
      const choice = readTrackChoice(row);
      return choice ? [[key, choice]] : [];
    }),
  );
