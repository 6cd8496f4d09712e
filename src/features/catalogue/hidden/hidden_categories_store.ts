import { AskAgain } from '#core/ask_again.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { changesOf } from '#core/changes_of.ts';
import { Latest } from '#core/latest.ts';
import { BackendRefusal, isFinalRefusal } from '#core/net/response_envelope.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, rowOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, orNull } from '#core/services/failure.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { Turns } from '#core/turns.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { Preferences } from '#platform/platform.ts';
import type { Category } from '#provider/catalogue/records.ts';
import type { CategoryRow } from '#provider/catalogue/rows.ts';
import { splitCategoryIds } from '#text/category_merging.ts';
import { CategoriesByName } from './categories_by_name.ts';
import {
  HIDDEN_CATEGORY_KINDS,
  HIDDEN_KINDS,
  type HiddenCategories,
  type HiddenCategoryKind,
  NOTHING_HIDDEN,
} from './hidden_categories.ts';
import type { HiddenCategoriesService, HiddenScope } from './hidden_categories_service.ts';
import { findHidden, HiddenNames } from './hidden_names.ts';

const PREFIX = 'hidden_categories.';
/** Lists wait so long for what is hidden, on a device that does not know the profile yet. */
const FIRST_ANSWER_MS = 3000;
const NO_IDS: ReadonlySet<string> = new Set();

/** Whether each category that the viewer has touched is hidden. */
type Edit = Readonly<Partial<Record<string, boolean>>>;

/** The categories of the active playlist, as they are shown. */
export interface ReadCategories {
  readonly categories: readonly Category[];
  /** The list before. */
  readonly former: readonly Category[];
  /** By `performance.now()`. A stored copy is older than any. */
  readonly requestedAt: number;
  readonly readAgain: () => void;
}

export interface HiddenCategoriesParts {
  service: Pick<HiddenCategoriesService, 'fetchHiddenCategories' | 'uploadHiddenCategories'>;
  preferences: Preferences;
  currentProfileId: () => string | null;
}

/**
 * The categories that the viewer hides in the active playlist. Changes show at once. They are uploaded in
 * order, each for the profile and playlist in which it was made, even if another is active by then. What
 * cannot be uploaded is sent with the next load, also after a restart.
 */
export class HiddenCategoriesStore extends ChangeNotifier {
  readonly #parts: HiddenCategoriesParts;
  #current = NOTHING_HIDDEN;
  #playlistId: string | null = null;
  /** The profile and playlist that `current` belongs to. */
  #shown: string | null = null;
  #hasFailed = false;
  /** Changes that the backend has not confirmed, by scope and kind. */
  readonly #edits = new Map<string, Edit>();
  /** The categories of the active playlist, if some are parts of former ones. */
  readonly #divided = new Map<HiddenCategoryKind, readonly CategoryRow[]>();
  readonly #lists = new Map<
    HiddenCategoryKind,
    Pick<ReadCategories, 'requestedAt' | 'readAgain'> & { now: CategoriesByName; former: CategoriesByName }
  >();
  /** When the backend has sent another set than this device had, by scope and kind. */
  readonly #arrivals = new Map<string, number>();
  /** See `formerIds`. */
  readonly #formerIds = new Map<HiddenCategoryKind, ReadonlySet<string>>();
  readonly #formerForgottenAt = new Map<HiddenCategoryKind, number>();
  #firstAnswer: Promise<unknown> = Promise.resolve();
  readonly #again = new AskAgain({ ask: () => this.loadHiddenCategories({ force: true }) });
  readonly #names: HiddenNames;
  readonly #turns = new Turns();
  readonly #users = new Latest();
  #user = this.#users.next();

  constructor(parts: HiddenCategoriesParts) {
    super();
    this.#parts = parts;
    this.#names = new HiddenNames(parts.preferences);
  }

  get current() {
    return this.#current;
  }

  /**
   * Resolves when it is known what the profile hides, after three seconds at the latest. Only a device on which the
   * profile is new has to wait for the backend.
   */
  whenKnown() {
    return this.#firstAnswer;
  }

  /** Lets a failed request repeat itself until the returned function is called. */
  watch() {
    return this.#again.watch();
  }

  /**
   * Ids that were hidden until the provider or another device has changed them. The list that is shown may still go by
   * them, so they count until `forgetFormerIds` is called.
   */
  formerIds(kind: HiddenCategoryKind): ReadonlySet<string> {
    return this.#formerIds.get(kind) ?? NO_IDS;
  }

  /** Called before a list is shown that goes by the present ids. */
  forgetFormerIds(kind: CatalogueKind) {
    this.#keepFormer(HIDDEN_KINDS[kind], [], { isSilent: true });
    this.#formerForgottenAt.set(HIDDEN_KINDS[kind], performance.now());
  }

  hiddenCategoryCount(kind: HiddenCategoryKind) {
    return this.#current[kind].size;
  }

  /** Takes the id of a merged category, such as "3,9". */
  anyCategoryHidden(kind: HiddenCategoryKind, categoryIdText: string | null) {
    const hidden = this.#current[kind];
    return hidden.size > 0 && splitCategoryIds(categoryIdText).some((id) => hidden.has(id));
  }

  /** Toggling a partly hidden merged category shows all of it. Resolves when the backend has responded. */
  toggleHiddenCategories(kind: HiddenCategoryKind, categoryIdText: string) {
    return this.setCategoriesHidden(kind, [categoryIdText], !this.anyCategoryHidden(kind, categoryIdText));
  }

  async setCategoriesHidden(kind: HiddenCategoryKind, categoryIdTexts: readonly string[], isHidden: boolean) {
    const next = new Set(this.#current[kind]);
    for (const id of categoryIdTexts.flatMap(splitCategoryIds))
      if (isHidden) next.add(id);
      else next.delete(id);
    await this.replaceHiddenCategories(kind, next);
  }

  async replaceHiddenCategories(kind: HiddenCategoryKind, ids: ReadonlySet<string>) {
    const scope = this.#scope();
    if (scope && nameOf(scope) === this.#shown) await this.#replace(scope, kind, ids);
  }

  /**
   * Returns a function that restores the present set for this profile and playlist,
   * whichever are active by then.
   */
  createUndo(kind: HiddenCategoryKind) {
    const scope = this.#scope();
    const ids = this.#current[kind];
    const user = this.#user;
    return async () => {
      if (scope && user.isCurrent) await this.#replace(scope, kind, ids);
    };
  }

  async #replace(scope: HiddenScope, kind: HiddenCategoryKind, ids: ReadonlySet<string>) {
    const hidden = nameOf(scope) === this.#shown ? this.#current : this.#stored(scope);
    if (isSameSet(ids, hidden[kind])) return;
    const key = keyOf(scope, kind);
    const touched = [...hidden[kind], ...ids];
    const flags = (set: ReadonlySet<string>): Edit =>
      Object.fromEntries(touched.map((id) => [id, set.has(id)]));
    this.#edits.set(key, { ...this.#edits.get(key), ...changesOf(flags(hidden[kind]), flags(ids)) });
    this.#learnNames(scope, kind, ids);
    this.#take(scope, { ...hidden, [kind]: new Set(ids) });
    this.#storeEdits(scope);
    await this.#turns.take(nameOf(scope), () => this.#upload(scope, kind));
  }

  /** Uploads the newest edit of this kind, if there is one that the backend has not confirmed. */
  async #upload(scope: HiddenScope, kind: HiddenCategoryKind) {
    const { service } = this.#parts;
    const key = keyOf(scope, kind);
    const edit = this.#edits.get(key);
    if (!edit) return;
    let answer: HiddenCategories | null;
    try {
      // The call replaces the whole set, in which another device may have hidden more.
      const held = await service.fetchHiddenCategories(scope);
      // A newer edit has a turn of its own, and after a sign-out there is none.
      if (this.#edits.get(key) !== edit) return;
      answer = await service.uploadHiddenCategories(scope, kind, edited(held[kind], edit));
    } catch (error) {
      if (!isFinalRefusal(error)) {
        ignoreExpectedFailure(error);
        this.#hasFailed ||= nameOf(scope) === this.#shown;
        return;
      }
      answer = await service.fetchHiddenCategories(scope).catch(orNull);
    }
    if (this.#edits.get(key) !== edit) return;
    this.#edits.delete(key);
    this.#storeEdits(scope);
    if (answer) this.#applyResponse(scope, answer);
  }

  #storeEdits(scope: HiddenScope) {
    const { preferences } = this.#parts;
    const edits = HIDDEN_CATEGORY_KINDS.flatMap((kind) => {
      const edit = this.#edits.get(keyOf(scope, kind));
      return edit ? [[kind, edit]] : [];
    });
    const key = unsentKeyOf(scope);
    const written =
      edits.length > 0
        ? preferences.set(key, JSON.stringify(Object.fromEntries(edits)))
        : preferences.remove(key);
    void written.catch(ignoreExpectedFailure);
  }

  /** Takes up the edits of an earlier run. */
  #restoreEdits(scope: HiddenScope) {
    const { preferences } = this.#parts;
    const unsent = rowOf(parseJson(preferences.getText(unsentKeyOf(scope))));
    // An earlier version stored only the kinds that had changed. Whatever the viewer had hidden stays hidden.
    const unsentKinds = preferences.getTexts(unsentKeyOf(scope)) ?? [];
    const stored = this.#stored(scope);
    for (const kind of HIDDEN_CATEGORY_KINDS) {
      const edit = unsentKinds.includes(kind)
        ? Object.fromEntries([...stored[kind]].map((id) => [id, true]))
        : unsent[kind];
      if (isObject(edit) && !this.#edits.has(keyOf(scope, kind)))
        this.#edits.set(
          keyOf(scope, kind),
          Object.fromEntries(Object.entries(edit).map(([id, isHidden]) => [id, isHidden === true])),
        );
    }
  }

  /**
   * Earlier versions took a group such as "Animation;Kids" for one category. A part of it is hidden now if every
   * group that names it was.
   */
  divideGroups(kind: CatalogueKind, categories: readonly CategoryRow[]) {
    this.#divided.set(HIDDEN_KINDS[kind], categories);
    this.#carryOverGroups();
  }

  #carryOverGroups() {
    for (const [kind, categories] of this.#divided) {
      const hidden = this.#current[kind];
      const known = new Set(categories.map(({ category_id }) => category_id));
      const parts = categories.filter(({ group_ids = [] }) => group_ids.length > 0);
      const former = new Set(parts.flatMap(({ group_ids = [] }) => group_ids.filter((id) => !known.has(id))));
      if (![...hidden].some((id) => former.has(id))) continue;
      const hiddenParts = parts.filter(({ group_ids = [] }) => group_ids.every((id) => hidden.has(id)));
      const kept = [...hidden].filter((id) => !former.has(id));
      const ids = new Set([...kept, ...hiddenParts.map(({ category_id }) => category_id)]);
      void this.replaceHiddenCategories(kind, ids);
    }
  }

  /** The catalogue stores call this before they show a list of categories. What is hidden moves with its name. */
  followCategories(kind: CatalogueKind, { categories, former, ...list }: ReadCategories) {
    const hiddenKind = HIDDEN_KINDS[kind];
    const [now, before] = [new CategoriesByName(categories), new CategoriesByName(former)];
    this.#lists.set(hiddenKind, { ...list, now, former: before });
    this.#followNames(hiddenKind);
  }

  #followNames(kind: HiddenCategoryKind) {
    const scope = this.#scope();
    const list = this.#lists.get(kind);
    if (!scope || nameOf(scope) !== this.#shown || !list) return;
    // Another device may have changed the numbers for a newer list than this one.
    if (list.requestedAt < (this.#arrivals.get(keyOf(scope, kind)) ?? Number.NEGATIVE_INFINITY)) {
      this.#lists.set(kind, { ...list, readAgain() {} });
      return list.readAgain();
    }
    const hidden = this.#current[kind];
    const kept = this.#names.of(keyOf(scope, kind));
    const { ids, places } = findHidden(hidden, kept, list);
    // What still has its id was shown again on another device.
    const former = [...this.formerIds(kind)].filter((id) => !places.get(id)?.includes(id));
    // A list that has not waited for these categories goes by their ids already.
    const isListOlder = list.requestedAt > (this.#formerForgottenAt.get(kind) ?? Number.NEGATIVE_INFINITY);
    if (isListOlder) former.push(...[...hidden].filter((id) => !ids.has(id)));
    this.#keepFormer(kind, former);
    const known = [...ids].map((id) => [id, list.now.nameOf(id) ?? kept.names[id]]);
    this.#names.keep(keyOf(scope, kind), Object.fromEntries(known.filter(([, name]) => name !== undefined)));
    void this.#replace(scope, kind, ids);
  }

  /** They are stored, because the next start may show the same list. */
  #keepFormer(kind: HiddenCategoryKind, ids: readonly string[], { isSilent = false } = {}) {
    const scope = this.#scope();
    if (!scope || isSameSet(new Set(ids), this.formerIds(kind))) return;
    this.#formerIds.set(kind, new Set(ids));
    const { preferences } = this.#parts;
    const key = formerKeyOf(scope, kind);
    void (ids.length > 0 ? preferences.set(key, [...ids]) : preferences.remove(key)).catch(
      ignoreExpectedFailure,
    );
    if (!isSilent) this.notifyListeners();
  }

  /** What the viewer hides is called as they see it. */
  #learnNames(scope: HiddenScope, kind: HiddenCategoryKind, ids: ReadonlySet<string>) {
    const { names, isVoid } = this.#names.of(keyOf(scope, kind));
    const now = scope.playlistId === this.#playlistId ? this.#lists.get(kind)?.now : undefined;
    const added = [...ids].filter((id) => !this.#current[kind].has(id) && now?.nameOf(id) !== undefined);
    if (added.length > 0 && !isVoid)
      this.#names.keep(keyOf(scope, kind), {
        ...names,
        ...Object.fromEntries(added.map((id) => [id, now!.nameOf(id)!])),
      });
  }

  /** Called when the playlist leads to another provider: only names count there. */
  forgetNumbers(playlistId: string) {
    if (playlistId === this.#playlistId) this.#lists.clear();
    const { preferences } = this.#parts;
    const ends = HIDDEN_CATEGORY_KINDS.map((kind) => `|${playlistId}.${kind}`);
    for (const key of preferences.keys()) {
      if (!key.startsWith(PREFIX) || !ends.some((end) => key.endsWith(end))) continue;
      const { names } = this.#names.of(key);
      const hidden = (preferences.getTexts(key) ?? []).map((id) => [id, names[id] ?? '']);
      this.#names.keep(key, Object.fromEntries(hidden), true);
    }
  }

  /** The catalogue stores call this whenever the playlist changes. */
  setHiddenCategoriesPlaylist(playlistId: string | null) {
    if (playlistId !== this.#playlistId) {
      this.#divided.clear();
      this.#lists.clear();
    }
    this.#playlistId = playlistId;
    return this.loadHiddenCategories();
  }

  /**
   * Shows the stored choice of the active profile and playlist at once, then the backend's. With `force` the
   * backend is asked again, because another device may have changed it.
   */
  async loadHiddenCategories({ force = false } = {}) {
    const scope = this.#scope();
    const name = scope && nameOf(scope);
    if (name === this.#shown && !this.#hasFailed && !force) return;
    this.#hasFailed = false;
    if (name !== this.#shown) {
      this.#shown = name;
      this.#formerForgottenAt.clear();
      this.#formerIds.clear();
      if (scope)
        for (const kind of HIDDEN_CATEGORY_KINDS)
          this.#formerIds.set(kind, new Set(this.#parts.preferences.getTexts(formerKeyOf(scope, kind))));
      this.#again.reset();
      this.#show(scope ? this.#stored(scope) : NOTHING_HIDDEN);
      for (const kind of HIDDEN_CATEGORY_KINDS) this.#followNames(kind);
    }
    if (!scope) {
      this.#firstAnswer = Promise.resolve();
      return;
    }
    const load = this.#loadFromBackend(scope);
    this.#firstAnswer = this.#isKnown(scope) ? Promise.resolve() : waitAtMost(FIRST_ANSWER_MS, load, null);
    await load;
  }

  async #loadFromBackend(scope: HiddenScope) {
    const user = this.#user;
    this.#restoreEdits(scope);
    let failure: unknown;
    const answer = await this.#turns.take(nameOf(scope), async () => {
      // Otherwise the backend's older sets would undo the viewer's changes.
      for (const kind of HIDDEN_CATEGORY_KINDS) await this.#upload(scope, kind);
      return this.#parts.service.fetchHiddenCategories(scope).catch((error) => {
        failure = error;
        // A host that lacks the call hides nothing. What was hidden on this device stays hidden.
        const isMissing = error instanceof BackendRefusal && error.status === 404;
        return isMissing && !this.#isKnown(scope) ? NOTHING_HIDDEN : orNull(error);
      });
    });
    if (!user.isCurrent) return;
    if (answer) {
      this.#applyResponse(scope, answer);
      this.#carryOverGroups();
    }
    if (nameOf(scope) !== this.#shown) return;
    if (answer) this.#again.reset();
    else {
      // The next load retries, too.
      this.#hasFailed = true;
      this.#again.failed(failure);
    }
  }

  /**
   * Called at sign-out. Drops pending edits, so that they are not sent for the next
   * user, and the stored copies.
   */
  async forgetUser() {
    const { preferences } = this.#parts;
    this.#user = this.#users.next();
    this.#edits.clear();
    const keys = preferences.keys().filter((key) => key.startsWith(PREFIX));
    await Promise.all([this.loadHiddenCategories(), ...keys.map((key) => preferences.remove(key))]);
  }

  /** Edits made since the request take precedence over its response. */
  #applyResponse(scope: HiddenScope, answer: HiddenCategories) {
    const stored = this.#stored(scope);
    const kept = HIDDEN_CATEGORY_KINDS.map((kind) => {
      const key = keyOf(scope, kind);
      const ids = edited(answer[kind], this.#edits.get(key));
      if (!isSameSet(ids, stored[kind])) this.#arrivals.set(key, performance.now());
      if (nameOf(scope) === this.#shown)
        this.#keepFormer(kind, [...this.formerIds(kind), ...[...stored[kind]].filter((id) => !ids.has(id))]);
      return [kind, ids];
    });
    this.#take(scope, Object.fromEntries(kept));
    for (const kind of HIDDEN_CATEGORY_KINDS) this.#followNames(kind);
  }

  /** Stores the sets under their own scope, and shows them if that scope is active. */
  #take(scope: HiddenScope, hidden: HiddenCategories) {
    const { preferences } = this.#parts;
    const stored = this.#stored(scope);
    const isNew = !this.#isKnown(scope);
    for (const kind of HIDDEN_CATEGORY_KINDS)
      if (isNew || !isSameSet(hidden[kind], stored[kind]))
        void preferences.set(keyOf(scope, kind), [...hidden[kind]].sort()).catch(ignoreExpectedFailure);
    if (nameOf(scope) === this.#shown) this.#show(hidden);
  }

  #show(hidden: HiddenCategories) {
    if (HIDDEN_CATEGORY_KINDS.every((kind) => isSameSet(hidden[kind], this.#current[kind]))) return;
    this.#current = hidden;
    this.notifyListeners();
  }

  #stored(scope: HiddenScope): HiddenCategories {
    const read = (kind: HiddenCategoryKind) => new Set(this.#parts.preferences.getTexts(keyOf(scope, kind)));
    return { live: read('live'), movies: read('movies'), series: read('series') };
  }

  /** Whether this device has ever heard what the profile hides. Empty sets are stored, too. */
  #isKnown(scope: HiddenScope) {
    return HIDDEN_CATEGORY_KINDS.some(
      (kind) => this.#parts.preferences.getTexts(keyOf(scope, kind)) !== undefined,
    );
  }

  #scope(): HiddenScope | null {
    const profileId = this.#parts.currentProfileId();
    return profileId && this.#playlistId ? { profileId, playlistId: this.#playlistId } : null;
  }
}

const edited = (ids: ReadonlySet<string>, edit: Edit = {}) =>
  new Set([...ids, ...Object.keys(edit)].filter((id) => edit[id] ?? true));

const nameOf = ({ profileId, playlistId }: HiddenScope) => `${profileId}|${playlistId}`;
const unsentKeyOf = (scope: HiddenScope) => `${PREFIX}${nameOf(scope)}.unsent`;
const formerKeyOf = (scope: HiddenScope, kind: HiddenCategoryKind) => `${keyOf(scope, kind)}.former`;
const keyOf = (scope: HiddenScope, kind: HiddenCategoryKind) => `${PREFIX}${nameOf(scope)}.${kind}`;

const isSameSet = (one: ReadonlySet<string>, other: ReadonlySet<string>) =>
  one === other || (one.size === other.size && [...one].every((id) => other.has(id)));
