import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { toFailure } from '#core/services/failure.ts';
import { Turns } from '#core/turns.ts';
import type { PreferencesStore } from '#platform/platform.ts';
import {
  HIDDEN_CATEGORY_KINDS,
  type HiddenCategories,
  type HiddenCategoryKind,
  NOTHING_HIDDEN,
  splitCategoryIds,
} from './hidden_categories.ts';
import type { HiddenCategoriesService, HiddenScope } from './hidden_categories_service.ts';

const PREFIX = 'hidden_categories.';

export interface HiddenCategoriesParts {
  service: Pick<HiddenCategoriesService, 'fetchHiddenCategories' | 'uploadHiddenCategories'>;
  preferences: PreferencesStore;
  currentProfileId: () => string | null;
}

/**
 * What the viewer hides of the playlist in use. Changes show at once; the backend hears of them in their order, and of
 * each for the profile and playlist that it was made in, whatever is in use by then.
 */
export class HiddenCategoriesProvider extends ChangeNotifier {
  readonly #parts: HiddenCategoriesParts;
  #current = NOTHING_HIDDEN;
  #playlistId: string | null = null;
  /** Whose choice `current` is. */
  #shown: string | null = null;
  #hasFailed = false;
  /** Sets that the backend has not confirmed, by scope and kind. */
  readonly #edits = new Map<string, ReadonlySet<string>>();
  readonly #turns = new Turns();
  readonly #users = new Latest();
  #user = this.#users.next();

  constructor(parts: HiddenCategoriesParts) {
    super();
    this.#parts = parts;
  }

  get current() {
    return this.#current;
  }
  get playlistId() {
    return this.#playlistId;
  }

  hiddenCategoryCount(kind: HiddenCategoryKind) {
    return this.#current[kind].size;
  }

  hasNoHiddenCategories() {
    return HIDDEN_CATEGORY_KINDS.every((kind) => this.#current[kind].size === 0);
  }

  isCategoryHidden(kind: HiddenCategoryKind, categoryId: string | null, categoryIds: readonly string[] = []) {
    const hidden = this.#current[kind];
    if (hidden.size === 0) return false;
    if (categoryIds.some((id) => hidden.has(id))) return true;
    return categoryId?.includes(',')
      ? this.anyCategoryHidden(kind, categoryId)
      : categoryId !== null && hidden.has(categoryId);
  }

  /** Of a merged category: "3,9". */
  anyCategoryHidden(kind: HiddenCategoryKind, categoryIdText: string | null) {
    const hidden = this.#current[kind];
    return hidden.size > 0 && splitCategoryIds(categoryIdText).some((id) => hidden.has(id));
  }

  /** A merged category that is hidden in part is shown whole. Resolves when the backend has answered. */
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

  /** Also to take back a change, with the set of before. */
  async replaceHiddenCategories(kind: HiddenCategoryKind, ids: ReadonlySet<string>) {
    const scope = this.#scope();
    if (!scope || nameOf(scope) !== this.#shown || isSameSet(ids, this.#current[kind])) return;
    const key = keyOf(scope, kind);
    const edit = new Set(ids);
    this.#edits.set(key, edit);
    this.#take(scope, { ...this.#current, [kind]: edit });
    await this.#turns.take(nameOf(scope), async () => {
      // A newer set of the same kind has a turn of its own.
      if (this.#edits.get(key) !== edit) return;
      const { service } = this.#parts;
      const answer = await service
        .uploadHiddenCategories(scope, kind, edit)
        .catch(noAnswer)
        // It may have refused: what it holds counts.
        .then((saved) => saved ?? service.fetchHiddenCategories(scope).catch(noAnswer));
      if (this.#edits.get(key) !== edit) return;
      this.#edits.delete(key);
      if (answer) this.#takeAnswer(scope, answer);
    });
  }

  /** The catalogue providers call it whenever they serve another playlist. */
  setHiddenCategoriesPlaylist(playlistId: string | null) {
    this.#playlistId = playlistId;
    return this.loadHiddenCategories();
  }

  /** For the profile and playlist in use: what the device knows at once, then what the backend says. */
  async loadHiddenCategories() {
    const scope = this.#scope();
    const name = scope && nameOf(scope);
    if (name === this.#shown && !this.#hasFailed) return;
    this.#hasFailed = false;
    if (name !== this.#shown) {
      this.#shown = name;
      this.#show(scope ? this.#stored(scope) : NOTHING_HIDDEN);
    }
    if (!scope) return;
    const user = this.#user;
    const answer = await this.#turns.take(nameOf(scope), () =>
      this.#parts.service.fetchHiddenCategories(scope).catch(noAnswer),
    );
    if (!user.isCurrent) return;
    if (answer) this.#takeAnswer(scope, answer);
    // The next load asks again.
    else if (name === this.#shown) this.#hasFailed = true;
  }

  /** Neither is what he changed sent in the name of another, nor does anything of it stay here. */
  async forgetUser() {
    const { preferences } = this.#parts;
    this.#user = this.#users.next();
    this.#edits.clear();
    const keys = preferences.keys().filter((key) => key.startsWith(PREFIX));
    await Promise.all([this.loadHiddenCategories(), ...keys.map((key) => preferences.remove(key))]);
  }

  /** What was changed since stays as the viewer left it. */
  #takeAnswer(scope: HiddenScope, answer: HiddenCategories) {
    const kept = HIDDEN_CATEGORY_KINDS.map((kind) => [
      kind,
      this.#edits.get(keyOf(scope, kind)) ?? answer[kind],
    ]);
    this.#take(scope, Object.fromEntries(kept));
  }

  /** Stores it for its own scope, and shows it when that is the one in use. */
  #take(scope: HiddenScope, hidden: HiddenCategories) {
    const { preferences } = this.#parts;
    const stored = this.#stored(scope);
    for (const kind of HIDDEN_CATEGORY_KINDS)
      if (!isSameSet(hidden[kind], stored[kind]))
        void preferences.set(keyOf(scope, kind), [...hidden[kind]].sort()).catch(toFailure);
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

  #scope(): HiddenScope | null {
    const profileId = this.#parts.currentProfileId();
    return profileId && this.#playlistId ? { profileId, playlistId: this.#playlistId } : null;
  }
}

const nameOf = ({ profileId, playlistId }: HiddenScope) => `${profileId}|${playlistId}`;
const keyOf = (scope: HiddenScope, kind: HiddenCategoryKind) => `${PREFIX}${nameOf(scope)}.${kind}`;

const isSameSet = (one: ReadonlySet<string>, other: ReadonlySet<string>) =>
  one === other || (one.size === other.size && [...one].every((id) => other.has(id)));

function noAnswer(error: unknown) {
  toFailure(error);
  return null;
}
