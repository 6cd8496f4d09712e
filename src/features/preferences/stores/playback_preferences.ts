import { ChangeNotifier } from '#core/change_notifier.ts';
import type { Preferences } from '#platform/platform.ts';

export const SUBTITLE_SIZES = ['xs', 's', 'm', 'l', 'xl'] as const;
export type SubtitleSize = (typeof SUBTITLE_SIZES)[number];
export const PREFERRED_AUDIO_LANGUAGES = ['auto', 'fr', 'en', 'pt', 'original'] as const;
export type PreferredAudioLang = (typeof PREFERRED_AUDIO_LANGUAGES)[number];
export const PREFERRED_SUBTITLE_LANGUAGES = ['off', 'fr', 'en', 'pt'] as const;
export type PreferredSubtitleLang = (typeof PREFERRED_SUBTITLE_LANGUAGES)[number];

const SUBTITLE_SIZE = 'subtitle_size';
const AUDIO = 'playback_pref_audio_lang';
const SUBTITLES = 'playback_pref_subtitle_lang';
const SLEEP = 'playback_pref_default_sleep_min';

/** The playback defaults, which apply until the viewer changes something in the player. */
export class PlaybackPreferences extends ChangeNotifier {
  readonly #preferences: Preferences;

  constructor(preferences: Preferences) {
    super();
    this.#preferences = preferences;
  }

  get subtitleSize(): SubtitleSize {
    return this.#oneOf(SUBTITLE_SIZES, SUBTITLE_SIZE) ?? 'm';
  }

  get preferredAudioLang(): PreferredAudioLang {
    return this.#oneOf(PREFERRED_AUDIO_LANGUAGES, AUDIO) ?? 'auto';
  }

  get preferredSubtitleLang(): PreferredSubtitleLang {
    return this.#oneOf(PREFERRED_SUBTITLE_LANGUAGES, SUBTITLES) ?? 'off';
  }

  /** 0 for none. */
  get defaultSleepMinutes() {
    return this.#preferences.getInteger(SLEEP) ?? 0;
  }

  setSubtitleSize(size: SubtitleSize) {
    return this.#set(SUBTITLE_SIZE, size);
  }

  setPreferredAudioLang(language: PreferredAudioLang) {
    return this.#set(AUDIO, language);
  }

  setPreferredSubtitleLang(language: PreferredSubtitleLang) {
    return this.#set(SUBTITLES, language);
  }

  setDefaultSleepMinutes(minutes: number) {
    return this.#set(SLEEP, minutes);
  }

  #oneOf<Word extends string>(known: readonly Word[], key: string) {
    const stored = this.#preferences.getText(key);
    return known.find((word) => word === stored);
  }

  /** Takes effect at once; resolves when the value is stored. */
  #set(key: string, value: string | number) {
    const isStored = this.#preferences.set(key, value);
    this.notifyListeners();
    return isStored;
  }
}
