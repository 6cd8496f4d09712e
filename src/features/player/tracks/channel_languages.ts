import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { SUBTITLES_OFF, type TrackChoice } from '#features/profiles';
import type { Preferences } from '#platform/platform.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { favouriteKeys } from '#text/channels/stored_key.ts';

const AUDIO = 'live_audio_lang_channel_';
const SUBTITLES = 'live_sub_lang_channel_';

export interface ChannelLanguagesOptions {
  preferences: Preferences;
  /** The profile id, else the user id. Null when signed out. */
  scopeId: () => string | null;
}

/**
 * Remembers the audio and subtitle language per channel, across its streams. A track without a language
 * is remembered by its label.
 */
export class ChannelLanguages {
  constructor(private readonly options: ChannelLanguagesOptions) {}

  load(channel: LiveChannel): TrackChoice {
    const audio = this.#load(AUDIO, channel);
    const subtitle = this.#load(SUBTITLES, channel);
    return {
      ...(audio && { audioLang: audio, audioTitle: audio }),
      ...(subtitle && { subLang: subtitle, subTitle: subtitle }),
      subEnabled: Boolean(subtitle) && subtitle !== SUBTITLES_OFF,
    };
  }

  save(channel: LiveChannel, { audioLang, audioTitle, subLang, subTitle }: TrackChoice) {
    this.#save(AUDIO, channel, audioLang ?? audioTitle);
    this.#save(SUBTITLES, channel, subLang ?? subTitle);
  }

  #load(prefix: string, channel: LiveChannel) {
    for (const key of this.#keys(prefix, channel)) {
      const language = this.options.preferences.getText(key);
      if (language !== undefined) return language;
    }
    return undefined;
  }
  #save(prefix: string, channel: LiveChannel, word: string | undefined) {
    const { preferences } = this.options;
    const [own, ...former] = this.#keys(prefix, channel);
    if (own && word) void preferences.set(own, word).catch(ignoreExpectedFailure);
    for (const key of word || !own ? former : [own, ...former])
      void preferences.remove(key).catch(ignoreExpectedFailure);
  }
  #keys(prefix: string, channel: LiveChannel) {
    const scope = this.options.scopeId();
    return scope ? favouriteKeys(channel).map((key) => `${prefix}${key}_${scope}`) : [];
  }
}
