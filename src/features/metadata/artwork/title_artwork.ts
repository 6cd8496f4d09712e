import { isObject, type Row, textOf, yearOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, orNull } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import type { Files } from '#platform/platform.ts';
import { Memo } from '../memo.ts';
import { contentKey, type TmdbTitle, tmdbKind } from '../records/title_kind.ts';
import type { TmdbApi } from '../tmdb/tmdb_api.ts';
import { releaseDateOf } from '../tmdb/tmdb_records.ts';
import type { ArtworkUrls } from './artwork_urls.ts';
import { lastsDays, SavedMap } from './saved_map.ts';
import { chooseTitleLogo, imageLanguageList } from './title_logo.ts';

/** What the header of a title page shows. */
export interface TmdbArtwork {
  /** The title's name in the viewer's language. Null in what earlier versions have stored. */
  readonly name: string | null;
  readonly backdropUrl: string | null;
  readonly logoUrl: string | null;
  readonly year: number | null;
}

/** Backdrop address, logo address, year and name. */
interface StoredArtwork {
  b?: string | undefined;
  l?: string | undefined;
  y?: string | undefined;
  n?: string | undefined;
}

interface TitleArtworkOptions {
  api: Pick<TmdbApi, 'get'>;
  artworkUrls: ArtworkUrls;
  files: Pick<Files, 'read' | 'write'>;
  language: () => string;
  /** Receives what TMDB says of a title in that language. */
  onDetails?: (title: TmdbTitle, details: Row, language: string) => void;
  /** Receives also what earlier runs have found. */
  onBackdrop?: (title: TmdbTitle, address: string) => void;
}

/** Backdrops and logos by TMDB id, kept per language and across restarts. No method fails. */
export class TitleArtwork {
  readonly #heroes: SavedMap<StoredArtwork>;
  readonly #requests = new Memo<StoredArtwork>(20);

  constructor(private readonly options: TitleArtworkOptions) {
    const { files } = options;
    this.#heroes = new SavedMap<StoredArtwork>({
      files,
      path: 'cache/tmdb_hero_art.json',
      mostEntries: 1500,
      saveDelayMs: 2000,
      lastsDays: ({ b, l }) => lastsDays(Boolean(b || l)),
      read: (json) => (isObject(json) ? storedArtwork(json.b, json.l, json.y, json.n) : null),
    });
  }

  async heroArtwork(tmdbId: number, kind: TitleKind): Promise<TmdbArtwork | null> {
    const { api, artworkUrls } = this.options;
    const language = this.options.language();
    const uiLanguage = language.split('-')[0]!.toLowerCase();
    const fetch = async () => {
      const details = await api.get(`/${tmdbKind(kind)}/${tmdbId}`, {
        language,
        append_to_response: 'images',
        include_image_language: imageLanguageList(uiLanguage),
      });
      this.options.onDetails?.({ kind, tmdbId }, details, language);
      const logo = chooseTitleLogo(
        isObject(details.images) ? details.images.logos : null,
        uiLanguage,
        details,
      );
      return storedArtwork(
        artworkUrls.tmdb(details.backdrop_path, 'w1280'),
        artworkUrls.tmdb(logo, 'w500'),
        yearOf(releaseDateOf(details)),
        details.title ?? details.name,
      );
    };
    const art = await this.#lookUp(this.#key(tmdbId, kind), fetch).catch(orNull);
    if (art?.b) this.options.onBackdrop?.({ kind, tmdbId }, art.b);
    return (
      art && {
        name: art.n ?? null,
        backdropUrl: art.b ?? null,
        logoUrl: art.l ?? null,
        year: yearOf(art.y),
      }
    );
  }

  dispose() {
    this.#heroes.dispose();
  }

  /** What is old serves once more, while it is asked for again. */
  async #lookUp(key: string, fetch: () => Promise<StoredArtwork>) {
    await this.#heroes.load();
    const known = this.#heroes.get(key);
    if (known && !this.#heroes.isOld(key)) return known;
    const fetched = this.#requests.get(key, fetch, () => 0);
    void fetched.then((art) => this.#heroes.set(key, art), ignoreExpectedFailure);
    return known ?? fetched;
  }

  #key(tmdbId: number, kind: TitleKind) {
    return `${contentKey(kind, tmdbId)}:${this.options.language()}`;
  }
}

const storedArtwork = (b: unknown, l: unknown, y: unknown, n: unknown): StoredArtwork => ({
  b: textOf(b) ?? undefined,
  l: textOf(l) ?? undefined,
  y: textOf(y) ?? undefined,
  n: textOf(n) ?? undefined,
});
