import { setTimeout as pause } from 'node:timers/promises';
import { identifyTitle } from '#text/identify_title.ts';
import type { TitleName } from '#text/title_names.ts';
import { HOUR_MS, isYoungerThan, MINUTE_MS } from '../../durations.ts';
import { integerOf, recordOf, trimmedTextOf } from '../../unknown.ts';
import { Refused } from '../refused.ts';
import {
  type Kind,
  readDetails,
  readMembers,
  readPerson,
  readSummaries,
  rowsOf,
  type Summary,
  type TitleId,
  titleKey,
} from './film_records.ts';

export interface TmdbAddress {
  url: string;
  imagesUrl: string;
  key: string;
}

const MOST_REQUESTS = 8;
const REQUEST_MS = 8000;
const KEPT_MS = 6 * HOUR_MS;
/** After TMDB has said "too many requests". */
const BUSY_MS = 1000;
/** How long an old answer goes on counting when the database cannot renew it. */
const OLD_KEPT_MS = MINUTE_MS;
const MOST_KEPT = 3000;
const LANGUAGES = ['fr-FR', 'es-ES', 'ar-SA', 'pt-PT', 'pt-BR', 'en-US'];

/**
 * Sends the backend's requests to TMDB, or to the service that stands in for it, and caches what they return.
 */
export class FilmDatabase {
  readonly #address: () => TmdbAddress | undefined;
  readonly #kept = new Map<string, { value: Promise<unknown>; since: number; ms: number }>();
  readonly #waiting: { start: () => void; fail: (error: Refused) => void }[] = [];
  #running = 0;
  #answeredAt = 0;
  #failures = 0;

  /** Without an address every title is unknown. */
  constructor(address: () => TmdbAddress | undefined = () => undefined) {
    this.#address = address;
  }

  /** Film data in the language of an "Accept-Language" header. */
  inLanguage(accepted = '') {
    const language =
      LANGUAGES.find((known) => accepted.startsWith(known)) ??
      LANGUAGES.find((known) => accepted.startsWith(known.slice(0, 2))) ??
      // The device also asks what titles are called in the languages of its playlist.
      /^[a-z]{2}(?![a-z])/.exec(accepted)?.[0];
    return new FilmData(this, language ?? 'en-US');
  }

  /** How many requests have failed without an earlier answer to go by. */
  get failures() {
    return this.#failures;
  }

  image(path: string | undefined, size: string) {
    const imagesUrl = this.#address()?.imagesUrl.replace(/(\/t\/p)?\/*$/, '');
    return path && imagesUrl && `${imagesUrl}/t/p/${size}${path}`;
  }

  /** Asks whether the key is wrong. False without an answer. Never rejects. */
  async refusesKey() {
    const database = this.#address();
    if (!database) return false;
    const signal = AbortSignal.timeout(REQUEST_MS);
    const response = await fetch(addressOf(database, '/configuration'), { signal }).catch(() => undefined);
    await response?.body?.cancel().catch(() => {});
    return response?.status === 401;
  }

  /**
   * `read` gets an empty object for an unknown id. Any other failure throws and is not cached, unless an earlier
   * answer is there, which is then good enough.
   */
  async get<Value>(
    path: string,
    query: Record<string, string>,
    read: (body: Record<string, unknown>) => Value,
  ) {
    const database = this.#address();
    if (!database) return read({});
    const address = addressOf(database, path, query);
    const known = this.#kept.get(address);
    if (known && isYoungerThan(known.ms, known.since)) return known.value as Promise<Value>;
    const keep = (value: Promise<unknown>, ms: number) =>
      this.#kept.set(address, { value, since: Date.now(), ms });
    const fetched = this.#fetch(address).then(read);
    const value = known ? fetched.catch(() => known.value as Promise<Value>) : fetched;
    fetched.catch(() => {
      if (known) return void keep(known.value, OLD_KEPT_MS);
      this.#kept.delete(address);
      this.#failures++;
    });
    keep(value, KEPT_MS);
    if (this.#kept.size > MOST_KEPT) this.#kept.delete(this.#kept.keys().next().value!);
    return value;
  }

  async #fetch(address: string) {
    if (this.#running < MOST_REQUESTS) this.#running++;
    else await new Promise<void>((start, fail) => this.#waiting.push({ start, fail }));
    const startedAt = Date.now();
    try {
      const signal = AbortSignal.timeout(REQUEST_MS);
      let response = await fetch(address, { signal });
      // TMDB allows some 40 requests a second, and a home needs more.
      while (response.status === 429) {
        await response.body?.cancel();
        await pause(BUSY_MS, undefined, { signal });
        response = await fetch(address, { signal });
      }
      this.#answeredAt = Date.now();
      if (response.ok) return recordOf(await response.json());
      await response.body?.cancel();
      if (response.status === 404) return {};
    } catch {
      // Reported below. The error itself could quote the address, which contains the key.
      // A server that is silent, or refuses all, would keep those that wait for their turn just as long, one after the other.
      if (this.#answeredAt < startedAt) for (const { fail } of this.#waiting.splice(0)) fail(silence());
    } finally {
      const next = this.#waiting.shift();
      if (next) next.start();
      else this.#running--;
    }
    throw silence();
  }
}

const silence = () => new Refused(502, 'The film database does not answer');

const addressOf = ({ url, key }: TmdbAddress, path: string, query: Record<string, string> = {}) =>
  `${url.replace(/(\/3)?\/*$/, '')}/3${path}?${new URLSearchParams({ api_key: key, ...query })}`;

/** Film data in one language. Results are shared between callers and must not be changed. */
export class FilmData {
  readonly #database: FilmDatabase;
  /** Such as "fr-FR". */
  readonly language: string;
  readonly shortLanguage: string;
  readonly #alsoNamedIn: readonly string[];

  constructor(database: FilmDatabase, language: string, alsoNamedIn: readonly string[] = []) {
    this.#database = database;
    this.language = language;
    this.shortLanguage = language.slice(0, 2);
    this.#alsoNamedIn = alsoNamedIn.filter((code) => code !== this.shortLanguage);
  }

  get failures() {
    return this.#database.failures;
  }
  image = (path: string | undefined, size: string) => this.#database.image(path, size);

  /** The same data in another language, such as "de". */
  inLanguage = (language: string) => new FilmData(this.#database, language);

  /** The same data, whose lists also say what their titles are called in these languages. */
  alsoNamedIn = (languages: readonly string[]) => new FilmData(this.#database, this.language, languages);

  trending = (kind: Kind) => this.#list(`/trending/${kind}/week`, kind);
  topRated = (kind: Kind) => this.#list(`/${kind}/top_rated`, kind);
  search = (kind: Kind, query: string) =>
    this.#summaries(`/search/${kind}`, kind, { query, include_adult: 'false' });

  /** The title that a provider's name means. */
  async identify(kind: Kind, name: TitleName) {
    const search = (query: string, language?: string) =>
      (language ? this.inLanguage(language) : this).search(kind, query);
    return (await identifyTitle(name, search, this.shortLanguage))?.film;
  }

  /** The first pages of TMDB's "discover", most popular first. */
  async discover(kind: Kind, filters: Record<string, string>, pages = 1) {
    const fetchPage = (_: unknown, at: number) =>
      this.#list(`/discover/${kind}`, kind, { ...filters, page: String(at + 1) });
    return (await Promise.all(Array.from({ length: pages }, fetchPage))).flat();
  }

  async similar({ kind, tmdbId }: TitleId) {
    const recommended = await this.#list(`/${kind}/${tmdbId}/recommendations`, kind);
    return recommended.length > 0 ? recommended : this.#list(`/${kind}/${tmdbId}/similar`, kind);
  }

  details({ kind, tmdbId }: TitleId) {
    const query = {
      append_to_response: `credits,images,videos,keywords,translations${kind === 'movie' ? ',release_dates' : ''}`,
      include_image_language: `${this.shortLanguage},en,null`,
      include_video_language: `${this.shortLanguage},en`,
    };
    return this.#get(`/${kind}/${tmdbId}`, query, (body) => readDetails(body, kind, this.shortLanguage));
  }

  async person(id: number) {
    const fetchPerson = (films: FilmData) =>
      films.#get(`/person/${id}`, { append_to_response: 'combined_credits' }, readPerson);
    const person = await fetchPerson(this);
    const creditsOf = async (films: FilmData) => (await fetchPerson(films))?.credits ?? [];
    return person && { ...person, credits: await this.#translated(creditsOf) };
  }

  searchPeople(query: string) {
    return this.#get('/search/person', { query, include_adult: 'false' }, (body) =>
      readMembers(rowsOf(body.results)),
    );
  }

  async collection(id: number) {
    const fetchCollection = (films: FilmData) =>
      films.#get(`/collection/${id}`, {}, (body) => ({
        name: trimmedTextOf(body.name),
        backdropPath: trimmedTextOf(body.backdrop_path),
        parts: readSummaries(body.parts, 'movie').sort((a, b) =>
          (a.date ?? '9').localeCompare(b.date ?? '9'),
        ),
      }));
    const partsOf = async (films: FilmData) => (await fetchCollection(films)).parts;
    return { ...(await fetchCollection(this)), parts: await this.#translated(partsOf) };
  }

  genreNames(kind: Kind) {
    const read = ({ id, name }: Record<string, unknown>) => [integerOf(id) ?? 0, String(name)] as const;
    return this.#get(`/genre/${kind}/list`, {}, (body) => new Map(rowsOf(body.genres).map(read)));
  }

  #list(path: string, kind: Kind, query: Record<string, string> = {}) {
    return this.#translated((films) => films.#summaries(path, kind, query));
  }

  /**
   * Adds what the titles are called in the other languages, each of which costs one request for all of them.
   */
  async #translated<Title extends Summary>(
    fetch: (films: FilmData) => Promise<readonly Title[]>,
  ): Promise<Title[]> {
    const namesIn = async (language: string) => {
      const titles = (await optional(fetch(this.inLanguage(language)))) ?? [];
      return { language, names: new Map(titles.map((title) => [titleKey(title), title.title])) };
    };
    // The list itself is requested first, since requests may have to queue and the names can be missing.
    const [titles, translations] = await Promise.all([
      fetch(this),
      Promise.all(this.#alsoNamedIn.map(namesIn)),
    ]);
    return titles.map((title) => ({
      ...title,
      translations: translations.flatMap(({ language, names }) => {
        const name = names.get(titleKey(title));
        return name ? { language, title: name } : [];
      }),
    }));
  }

  #summaries(path: string, kind: Kind, query: Record<string, string> = {}) {
    return this.#get(path, query, (body) => readSummaries(body.results, kind));
  }

  #get<Value>(path: string, query: Record<string, string>, read: (body: Record<string, unknown>) => Value) {
    return this.#database.get(path, { language: this.language, ...query }, read);
  }
}

/** For parts that a response can do without: undefined when the film database failed. */
export const optional = <Value>(request: Promise<Value>) =>
  request.catch((error) => {
    if (error instanceof Refused) return undefined;
    throw error;
  });

/** The results of those requests that found something. */
export const allFound = async <Value>(requests: Promise<Value | undefined>[]) =>
  (await Promise.all(requests.map(optional))).filter((value) => value !== undefined) as Value[];
