import { toFailure } from '../../../core/services/failure.ts';
import type { PreferencesStore } from '../../../platform/platform.ts';
import type { LiveChannel } from '../../../sources/catalogue/records.ts';
import { favoriteKey } from '../../../text/channel_names.ts';
import { SUBTITLES_OFF, type TrackChoice } from '../../profiles/index.ts';

const AUDIO = 'live_audio_lang_channel_';
const SUBTITLES = 'live_sub_lang_channel_';

export interface ChannelLanguagesOptions {
  preferences: PreferencesStore;
  /** Whose choices count: the profile, else the user. Null while nobody is there. */
  scopeId: () => string | null;
}

/** In which languages a viewer watches each channel, whichever of its streams plays. */
export class ChannelLanguages {
  constructor(private readonly options: ChannelLanguagesOptions) {}

  load(channel: LiveChannel): TrackChoice {
    const audioLang = this.#load(AUDIO, channel);
    const subLang = this.#load(SUBTITLES, channel);
    return {
      ...(audioLang && { audioLang }),
      ...(subLang && { subLang }),
      subEnabled: Boolean(subLang) && subLang !== SUBTITLES_OFF,
    };
  }

  save(channel: LiveChannel, { audioLang, subLang }: TrackChoice) {
    this.#save(AUDIO, channel, audioLang);
    this.#save(SUBTITLES, channel, subLang);
  }

  #load(prefix: string, channel: LiveChannel) {
    const key = this.#key(prefix, channel);
    return key && this.options.preferences.getText(key);
  }
  #save(prefix: string, channel: LiveChannel, language: string | undefined) {
    const { preferences } = this.options;
    const key = this.#key(prefix, channel);
    if (key) void (language ? preferences.set(key, language) : preferences.remove(key)).catch(toFailure);
  }
  #key(prefix: string, channel: LiveChannel) {
    const scope = this.options.scopeId();
    return scope && `${prefix}${favoriteKey(channel)}_${scope}`;
  }
}
