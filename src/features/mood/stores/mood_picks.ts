import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';
import { entryOf } from '#features/catalogue';
import type { BackendTitle } from '#features/metadata';
import { type PictureFrame, type RowForm, rowForm } from '#kit/images/choose_picture.ts';
import { loadedFirst } from '#kit/images/loaded_first.ts';
import type { MoodContext } from '../mood_services.ts';
import { getMoodPick, type MoodRequest, RateLimited } from '../services/mood_pick.ts';
import { findTitleShortcut, looksLikeTitle } from '../services/title_shortcut.ts';

export type MoodState =
  | { readonly kind: 'loading'; readonly isAnswered: boolean }
  | { readonly kind: 'ready' | 'empty' | 'error' }
  | { readonly kind: 'rateLimited'; readonly seconds: number };

const INDEX_WAIT_MS = 2000;
/** The phone shows its progress bar full for this long. */
const FULL_BAR_MS = 400;
const REROLL_LOCK_MS = 2000;
/** The first one of these that has a picture leads. */
const MOST_LEADING = 5;
const PICTURES_WAIT_MS = 1000;
const OVERVIEW_WAIT_MS = 800;

/** How the card of the best pick draws its picture, in logical pixels. */
export interface LeadPicture {
  readonly frame: PictureFrame;
  readonly size: { readonly width: number; readonly height: number };
  /** Lists do not say what a film is about, so its provider is asked. */
  readonly hasOverview: boolean;
}

export const mediaTypeOf = ({ kind }: BackendTitle) => (kind === 'series' ? 'SERIES' : 'MOVIE');

/** The picks for one wish, for the result screens of both layouts. */
export class MoodPicks extends ChangeNotifier {
  #state: MoodState = { kind: 'loading', isAnswered: false };
  #received: readonly BackendTitle[] = [];
  #picks: readonly BackendTitle[] = [];
  #playlistMatch: BackendTitle | null = null;
  #isUnsorted = false;
  #isLeadPictured = false;
  #form: RowForm = 'upright';
  #countdown: ReturnType<typeof setTimeout> | undefined;
  #rerollLock: ReturnType<typeof setTimeout> | undefined;
  readonly #loads = new Latest();
  readonly #titleSearches = new Latest();

  constructor(
    private readonly context: MoodContext,
    private readonly request: MoodRequest,
    private readonly surface: 'phone' | 'tv',
    private readonly leadPicture: (form: RowForm) => LeadPicture,
  ) {
    super();
  }

  get state() {
    return this.#state;
  }
  /** Those of the last response that had any, without `playlistMatch` and what the viewer hides. */
  get picks() {
    return this.#picks;
  }
  /** The playlist's own title that the wish names. */
  get playlistMatch() {
    return this.#playlistMatch;
  }

  /** The playlist does not say which titles fit, so these are only its best ones. */
  get isUnsorted() {
    return this.#isUnsorted;
  }
  /** By the pictures that the picks came with. */
  get form() {
    return this.#form;
  }
  /** Whether the best pick has a picture. If not, none of the first ones has. */
  get isLeadPictured() {
    return this.#isLeadPictured;
  }

  /** For two seconds after a reroll with `isLocking`. */
  get isRerollLocked() {
    return this.#rerollLock !== undefined;
  }

  start() {
    return Promise.all([this.#findPlaylistMatch(), this.#load(false)]);
  }

  /** With `isLocking`, further presses are ignored for two seconds. */
  async reroll({ isLocking = false } = {}) {
    if (this.#state.kind === 'loading' || (isLocking && this.isRerollLocked)) return;
    if (isLocking)
      this.#rerollLock = setTimeout(() => {
        this.#rerollLock = undefined;
        this.notifyListeners();
      }, REROLL_LOCK_MS);
    await this.#load(true);
  }

  /** Ends what is running. `start` works again afterwards, as React's strict mode needs it to. */
  stop() {
    clearTimeout(this.#countdown);
    clearTimeout(this.#rerollLock);
    this.#rerollLock = undefined;
    this.#loads.cancel();
    this.#titleSearches.cancel();
  }

  async #findPlaylistMatch() {
    const { films, series } = this.context;
    const wish = this.request.prompt ?? '';
    const search = this.#titleSearches.next();
    if (!looksLikeTitle(wish)) return;
    const find = () => {
      this.#playlistMatch = findTitleShortcut(this.context, wish);
      this.#choose();
      this.notifyListeners();
    };
    find();
    if (this.#playlistMatch) return;
    await Promise.all([films.ensureSearchPool(), series.ensureSearchPool()]).catch(ignoreExpectedFailure);
    // A late match must not move what the television has focused.
    if (search.isCurrent && (this.surface === 'phone' || this.#picks.length === 0)) find();
  }

  async #load(reroll: boolean) {
    const { catalogueMatcher, interactions } = this.context;
    const load = this.#loads.next();
    clearTimeout(this.#countdown);
    this.#show({ kind: 'loading', isAnswered: false });
    const answer = await getMoodPick(this.context, this.request, reroll).catch(toFailure);
    if (!load.isCurrent) return;
    const [best] = 'picks' in answer ? answer.picks : [];
    if (!('picks' in answer) || !best) {
      // The television keeps what it shows.
      if (this.surface === 'tv' && (this.#picks.length > 0 || this.#playlistMatch))
        this.#show({ kind: 'ready' });
      else if (answer instanceof RateLimited) this.#countDown(answer.retryAfter);
      else this.#show({ kind: 'picks' in answer ? 'empty' : 'error' });
      return;
    }

    this.#show({ kind: 'loading', isAnswered: true });
    const { picks, isUnsorted } = answer;
    const warming = catalogueMatcher.warmTitleIndex(picks.map(({ title }) => title));
    // The television sorts the picks by availability, so it needs the index before it shows them.
    if (this.surface === 'tv') await waitAtMost(INDEX_WAIT_MS, warming, undefined);
    const [{ received, form, isLeadPictured }] = await Promise.all([
      this.#withPictureInFront(picks),
      this.surface === 'phone' && pause(FULL_BAR_MS),
    ]);
    if (!load.isCurrent) return;
    this.#received = received;
    this.#isUnsorted = isUnsorted;
    this.#isLeadPictured = isLeadPictured;
    this.#form = form;
    this.#choose();
    this.#show({ kind: this.#picks.length > 0 || this.#playlistMatch ? 'ready' : 'empty' });
    interactions.trackInteraction({
      tmdbId: best.tmdbId ?? 0,
      interactionType: 'MOOD_PICK',
      mediaType: mediaTypeOf(best),
      metadata: {
        mood: this.request.mood,
        reroll,
        count: picks.length,
        ...(this.surface === 'tv' && { surface: 'tv_v2' }),
      },
    });
  }

  /** The picture is there when the picks are shown, and nothing moves after that. */
  async #withPictureInFront(picks: readonly BackendTitle[]) {
    const { catalogueMatcher, images } = this.context;
    const shown = picks.filter((pick) => !catalogueMatcher.hides(pick));
    const isListed = (pick: BackendTitle) => catalogueMatcher.availability(pick) === 'listed';
    const listed = this.surface === 'tv' ? shown.filter(isListed) : [];
    const leading = (listed.length > 0 ? listed : shown).slice(0, MOST_LEADING);
    const options = { count: MOST_LEADING, withinMs: PICTURES_WAIT_MS };
    const form = rowForm(picks, false);
    const { hasOverview, ...lead } = this.leadPicture(form);
    const [first] = await loadedFirst(this.context, leading, { ...options, ...lead });
    if (!first) return { received: picks, form, isLeadPictured: false };
    const isLeadPictured = [first.posterUrl, first.backdropUrl].some(
      (address) => address && images.shapeOf(address) !== null,
    );
    const described = hasOverview ? await this.#describe(first) : first;
    return { received: [described, ...picks.filter((pick) => pick !== first)], form, isLeadPictured };
  }

  async #describe(pick: BackendTitle): Promise<BackendTitle> {
    const { films, catalogueMatcher } = this.context;
    const film = pick.kind === 'movie' && !pick.overview && entryOf(catalogueMatcher.find(pick));
    if (!film) return pick;
    const asked = films.details(film.id).next().catch(ignoreExpectedFailure);
    const detail = (await waitAtMost(OVERVIEW_WAIT_MS, asked, undefined))?.value;
    if (!detail) return pick;
    return { ...pick, overview: detail.plot, backdropUrl: pick.backdropUrl ?? detail.backdropUrl };
  }

  #choose() {
    const { catalogueMatcher } = this.context;
    const match = this.#playlistMatch;
    const tileOf = (title: BackendTitle) => entryOf(catalogueMatcher.find(title));
    const named = match && tileOf(match);
    const isNamed = (pick: BackendTitle) => {
      const tile = named && tileOf(pick);
      if (tile) return tile.id === named.id && tile.kind === named.kind;
      return !!pick.tmdbId && pick.tmdbId === match?.tmdbId && pick.kind === match.kind;
    };
    this.#picks = this.#received.filter((pick) => !isNamed(pick) && !catalogueMatcher.hides(pick));
  }

  #countDown(seconds: number) {
    this.#show({ kind: 'rateLimited', seconds });
    this.#countdown = setTimeout(
      () => (seconds > 1 ? this.#countDown(seconds - 1) : void this.#load(false)),
      1000,
    );
  }

  #show(state: MoodState) {
    this.#state = state;
    this.notifyListeners();
  }
}
