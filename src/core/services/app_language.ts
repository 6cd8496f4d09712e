import type { Platform } from '#platform/platform.ts';
import { Latest } from '../latest.ts';
import { createLog } from '../log.ts';
import { type CacheManager, LOCALE_MARKER } from '../storage/cache_manager.ts';
import { cacheKey } from '../storage/cache_type.ts';
import { ignoreExpectedFailure } from './failure.ts';

/** In the order in which they are offered. */
export const LANGUAGES = ['fr', 'en', 'pt-PT', 'pt-BR', 'es', 'ar'] as const;
export type Language = (typeof LANGUAGES)[number];

/** The language codes used in requests for film and series data. */
const METADATA_LANGUAGES = {
  fr: 'fr-FR',
  en: 'en-US',
  'pt-PT': 'pt-PT',
  'pt-BR': 'pt-BR',
  es: 'es-ES',
  ar: 'ar-SA',
} satisfies Record<Language, string>;

const IS_CHOSEN = 'is_manual_language_choice';
const CHOICE = 'user_language_preference';
/** These responses contain texts in the language of their request. */
const LOCALISED = ['explorer', 'calendar', 'favorites'] as const;
const log = createLog('Language');

export interface AppLanguageParts {
  readonly platform: Pick<Platform, 'preferences'>;
  readonly cache: CacheManager;
  /** Rejects when the texts cannot be loaded. */
  readonly loadTexts: (code: Language) => Promise<unknown>;
  /** Shows texts that have been loaded, at once. */
  readonly showTexts: (code: Language) => void;
  /**
   * Runs when texts and `code` have changed. What is cached in the former language is
   * shown until it is replaced.
   */
  readonly onChanged?: () => void;
}

/** The language of texts, of backend answers ("Accept-Language") and of film data. */
export class AppLanguage {
  #code: Language = 'en';
  readonly #changes = new Latest();
  #marking: Promise<unknown> = Promise.resolve();

  constructor(private readonly parts: AppLanguageParts) {}

  get code() {
    return this.#code;
  }

  get metadataLanguage() {
    return METADATA_LANGUAGES[this.#code];
  }

  /**
   * Uses the stored choice, or else the device's language. `code` is set at once; the promise resolves when
   * data cached in another language no longer counts as fresh.
   */
  start(deviceLocale: string) {
    const { preferences } = this.parts.platform;
    const choice = preferences.getFlag(IS_CHOSEN) ? preferences.getText(CHOICE) : undefined;
    return this.#use(choice === undefined ? languageOfDevice(deviceLocale) : languageOfCode(choice));
  }

  /**
   * Switches texts and requests together, keeps the choice, and reloads what depends on it. If the texts
   * cannot be loaded, it rejects and nothing changes. Of several choices in a row the last one counts.
   */
  async change(code: Language) {
    const { platform, loadTexts, showTexts, onChanged } = this.parts;
    const change = this.#changes.next();
    await loadTexts(code);
    if (!change.isCurrent) return;
    const marking = this.#use(code);
    showTexts(code);
    await Promise.all([
      marking,
      platform.preferences.set(CHOICE, code),
      platform.preferences.set(IS_CHOSEN, true),
    ]);
    if (change.isCurrent) onChanged?.();
  }

  #use(code: Language) {
    this.#code = code;
    // Runs in sequence, so that the last choice's marker is written last.
    this.#marking = this.#marking.then(() => this.#outdateOtherLanguages(code)).catch(ignoreExpectedFailure);
    return this.#marking;
  }

  async #outdateOtherLanguages(code: Language) {
    const { cache } = this.parts;
    const stamp = await cache.readMarker(LOCALE_MARKER);
    if (stamp === code) return;
    if (stamp !== null) {
      log(`${stamp} → ${code}: what was cached in the old language is to be replaced`);
      await Promise.all(LOCALISED.map((type) => cache.outdateCachedByPrefix(cacheKey(type))));
    }
    await cache.writeMarker(LOCALE_MARKER, code);
  }
}

/** Parses a stored code, which must match exactly. */
export function languageOfCode(code: string): Language {
  if (code === 'pt') return 'pt-PT';
  return LANGUAGES.find((language) => language === code) ?? 'en';
}

/** `deviceLocale` as systems write it: "pt-AO", "es-MX". */
export function languageOfDevice(deviceLocale: string): Language {
  const { language, region } = readLocale(deviceLocale);
  if (language === 'pt') return region === 'BR' ? 'pt-BR' : 'pt-PT';
  return LANGUAGES.find((known) => known === language) ?? 'en';
}

function readLocale(text: string): { language: string; region?: string | undefined } {
  try {
    return new Intl.Locale(text);
  } catch {
    // Systems without a language say "C" or nothing at all.
    return { language: 'en' };
  }
}
