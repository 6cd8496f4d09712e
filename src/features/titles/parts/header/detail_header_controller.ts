import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import type { TitleKind } from '#core/titles.ts';
import type { TmdbArtwork } from '#features/metadata';
import { isSameName } from '#text/title_keys.ts';
import {
  buildImageGallery,
  type ImageCandidates,
  type IsTmdbImage,
  type TmdbImageGallery,
  usableUrls,
  withArtworkBackdrop,
  withPoster,
} from './image_gallery.ts';

const INSTANT_MS = 150;
const DEADLINE_MS = 1500;
const LATE_LOGO_MS = 4000;

/** What a page knows of its title so far. Candidates are listed best first. */
export interface DetailHeaderData {
  readonly tmdbId: number | null | undefined;
  readonly kind: TitleKind;
  /** What the page calls the title; blank until it is known. A logo with another name would change it. */
  readonly name: string;
  /** The page's own requests have ended, with or without success. */
  readonly detailsSettled: boolean;
  readonly backdropCandidates: ImageCandidates;
  readonly posterCandidates: ImageCandidates;
  /** TMDB's backdrop goes first, and the gallery waits for it. */
  readonly preferArtworkBackdrop: boolean;
  readonly logoTitleAllowed: boolean;
  readonly logoUrl?: string | null | undefined;
}

export interface DetailHeaderState {
  readonly gallery: TmdbImageGallery | null;
  /** Null while the title is shown as text. */
  readonly logoUrl: string | null;
  readonly ready: boolean;
  /** Everything was cached, so the header appears without an animation. */
  readonly revealInstantly: boolean;
  readonly imagesSettled: boolean;
}

export type HeroImageRole = 'backdrop' | 'poster' | 'logo';

/** Neither request may reject. A backdrop that loads as an upright picture is none. */
export interface HeaderSources {
  fetchArtwork(tmdbId: number, kind: TitleKind): Promise<TmdbArtwork | null>;
  preload(url: string, role: HeroImageRole): Promise<boolean>;
  isTmdbImage: IsTmdbImage;
}

/** Turns pictures that arrive at different times, or never, into one header that does not flicker. */
export class DetailHeaderController extends ChangeNotifier {
  #state: DetailHeaderState = {
    gallery: null,
    logoUrl: null,
    ready: false,
    revealInstantly: false,
    imagesSettled: false,
  };
  #data: DetailHeaderData | undefined;
  #artwork: { tmdbId: number; hasArrived: boolean; value: TmdbArtwork | null } | undefined;
  /** Whether each picture has loaded; undefined while it is loading. */
  readonly #loaded = new Map<string, boolean | undefined>();
  /** Advances only at the three moments that matter. */
  #ageMs = 0;
  readonly #runs = new Latest();
  #run: { readonly isCurrent: boolean } = { isCurrent: false };

  constructor(private readonly sources: HeaderSources) {
    super();
  }

  get state() {
    return this.#state;
  }

  /** Starts the deadlines. Returns a function that stops them and drops whatever is still loading. */
  start() {
    this.#run = this.#runs.next();
    this.#artwork = undefined;
    this.#loaded.clear();
    const timers = [INSTANT_MS, DEADLINE_MS, LATE_LOGO_MS].map((ageMs) =>
      setTimeout(() => {
        this.#ageMs = ageMs;
        this.#refresh();
      }, ageMs),
    );
    return () => {
      this.#runs.cancel();
      for (const timer of timers) clearTimeout(timer);
    };
  }

  refreshHeader(data: DetailHeaderData) {
    this.#data = data;
    this.#refresh();
  }

  #refresh(hasLearned = false) {
    const data = this.#data;
    if (!data || !this.#run.isCurrent) return;
    this.#requestArtwork(data);
    const old = this.#state;
    const chosen = this.#chooseGallery(data);
    const gallery = chosen ?? null;
    const logo = this.#chooseLogo(data);
    const imagesSettled = chosen !== undefined && this.#hasBackdropSettled(gallery?.backdropUrls ?? []);
    const hasPosterSettled = !gallery?.posterUrl || this.#load(gallery.posterUrl, 'poster') !== undefined;
    const ready =
      old.ready || this.#ageMs >= DEADLINE_MS || (imagesSettled && hasPosterSettled && logo !== undefined);
    const next = {
      gallery,
      logoUrl: logo ?? null,
      ready,
      revealInstantly: old.ready ? old.revealInstantly : ready && this.#ageMs < INSTANT_MS,
      imagesSettled,
    };
    const keys = Object.keys(next) as (keyof DetailHeaderState)[];
    if (!hasLearned && keys.every((key) => next[key] === old[key])) return;
    this.#state = next;
    this.notifyListeners();
  }

  #requestArtwork({ tmdbId, kind }: DetailHeaderData) {
    if (!tmdbId || tmdbId < 0 || tmdbId === this.#artwork?.tmdbId) return;
    const request = { tmdbId, hasArrived: false, value: null };
    this.#artwork = request;
    void this.sources.fetchArtwork(tmdbId, kind).then((value) => {
      if (this.#artwork !== request) return;
      this.#artwork = { tmdbId, hasArrived: true, value };
      this.#refresh();
    });
  }

  /** Returns undefined while better pictures may still arrive, and null when there are none. */
  #chooseGallery(data: DetailHeaderData) {
    const { isTmdbImage } = this.sources;
    const { gallery } = this.#state;
    const artwork = this.#artwork?.value?.backdropUrl;
    if (gallery?.backdropUrls.length) {
      const current = withPoster(gallery, data.posterCandidates, isTmdbImage);
      return artwork ? withArtworkBackdrop(current, artwork) : current;
    }

    const own = usableUrls(data.backdropCandidates);
    const canBuild = gallery || own.some(isTmdbImage) || (data.preferArtworkBackdrop && artwork);
    const awaitsArtwork = data.preferArtworkBackdrop && this.#artwork?.hasArrived === false;
    if (!canBuild && this.#ageMs < DEADLINE_MS && (!data.detailsSettled || awaitsArtwork)) return undefined;
    const backdrops = data.preferArtworkBackdrop ? [artwork, ...own] : [...own, artwork];
    const built = buildImageGallery(backdrops, data.posterCandidates, isTmdbImage);
    return built?.backdropUrls.length ? built : (gallery ?? built);
  }

  /** Returns undefined while it is open whether the title is a logo, and null for text. */
  #chooseLogo(data: DetailHeaderData) {
    if (this.#state.logoUrl) return this.#state.logoUrl;
    if (!data.logoTitleAllowed || this.#ageMs >= LATE_LOGO_MS) return null;
    const artwork = this.#artwork?.value;
    const [candidate] = usableUrls([artwork ? artwork.logoUrl : data.logoUrl]);
    if (!data.name.trim()) return undefined;
    if (artwork?.name && !isSameName(artwork.name, data.name)) return null;
    if (!candidate) return artwork || data.detailsSettled ? null : undefined;
    const isLoaded = this.#load(candidate, 'logo');
    if (isLoaded === undefined) return undefined;
    return isLoaded ? candidate : null;
  }

  /** Tries the backdrops one after the other, until one loads. */
  #hasBackdropSettled(urls: readonly string[]) {
    for (const url of urls) {
      const isLoaded = this.#load(url, 'backdrop');
      if (isLoaded !== false) return isLoaded === true;
    }
    return true;
  }

  #load(url: string, role: HeroImageRole) {
    const key = `${role} ${url}`;
    if (!this.#loaded.has(key)) {
      const run = this.#run;
      this.#loaded.set(key, undefined);
      void this.sources.preload(url, role).then((isLoaded) => {
        if (!run.isCurrent) return;
        this.#loaded.set(key, isLoaded);
        // What the page draws depends on it, even if its state is the same.
        this.#refresh(true);
      });
    }
    return this.#loaded.get(key);
  }
}
