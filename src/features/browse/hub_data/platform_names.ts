import type { TitleQuery } from '#features/catalogue';
import type { CataloguePlatforms } from './catalogue_platforms.ts';

type Translations = NonNullable<TitleQuery['translations']>;

/** What the titles of the platform catalogue are called in the languages of the playlist. */
export class PlatformNames {
  readonly #byLanguage = new Map<string, CataloguePlatforms>();
  #languages: readonly string[] = [];

  constructor(
    private readonly catalogueIn: (language: string) => CataloguePlatforms,
    private readonly onChange: () => void,
  ) {}

  /** Loads the platform catalogue in each of these languages, unless it is there. */
  ensureLoaded(languages: readonly string[]) {
    this.#languages = languages;
    for (const language of languages) {
      let platforms = this.#byLanguage.get(language);
      if (!platforms) {
        platforms = this.catalogueIn(language);
        platforms.subscribe(this.onChange);
        this.#byLanguage.set(language, platforms);
      }
      void platforms.ensureCatalogueLoaded();
    }
  }

  /** One for each language, null while it is loading. */
  get catalogues() {
    return this.#languages.map((language) => this.#byLanguage.get(language)?.catalogue ?? null);
  }

  /** By TMDB id. */
  translations(): ReadonlyMap<number, Translations> {
    const translations = new Map<number, Translations[number][]>();
    for (const [at, catalogue] of this.catalogues.entries()) {
      const language = this.#languages[at]!;
      const items = catalogue ? [...catalogue.platforms.values(), catalogue.short].flat() : [];
      for (const { tmdbId, title, titleKey: key } of new Map(
        items.map((item) => [item.tmdbId, item]),
      ).values())
        translations.set(tmdbId, [...(translations.get(tmdbId) ?? []), { language, title, key }]);
    }
    return translations;
  }

  dispose() {
    for (const platforms of this.#byLanguage.values()) platforms.dispose();
  }
}
