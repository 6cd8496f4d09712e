import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { SUBTITLES_OFF, type TrackChoice } from '#features/profiles';
import type { Preferences } from '#platform/platform.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { favouriteKeys } from '#text/channels/stored_key.ts';

const AUDIO = 'live_audio_lang_channel_';
const SUBTITLES = 'live_sub_lang_channel_';
/** Beside the language, for a channel that has several tracks of it. */
const AUDIO_TITLE = 'live_audio_title_channel_';
const SUBTITLE_TITLE = 'live_sub_title_channel_';

export interface ChannelLanguagesOptions {
  preferences: Preferences;
  /** The profile id, else the user id. Null when signed out. */
  scopeId: () => string | null;
}

/**
 * Remembers the sound and the subtitles per channel, across its streams. The title of a track without a language takes
 * its place.
 */
export class ChannelLanguages {
  constructor(private readonly options: ChannelLanguagesOptions) {}

  load(channel: LiveChannel): TrackChoice {
    const audio = this.#load(AUDIO, channel);
    const subtitle = this.#load(SUBTITLES, channel);
    return {
      ...(audio && { audioLang: audio, audioTitle: this.#load(AUDIO_TITLE, channel) ?? audio }),
      ...(subtitle && { subLang: subtitle, subTitle: this.#load(SUBTITLE_TITLE, channel) ?? subtitle }),
      subEnabled: Boolean(subtitle) && subtitle !== SUBTITLES_OFF,
    };
  }

  save(channel: LiveChannel, { audioLang, audioTitle, subLang, subTitle }: TrackChoice) {
    this.#save(AUDIO, channel, audioLang ?? audioTitle);
    this.#save(SUBTITLES, channel, subLang ?? subTitle);
    this.#save(AUDIO_TITLE, channel, audioLang && audioTitle);
    this.#save(SUBTITLE_TITLE, channel, subLang && subTitle);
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
