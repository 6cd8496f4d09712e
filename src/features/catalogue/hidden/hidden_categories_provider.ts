import { ChangeNotifier } from '../../../core/change_notifier.ts';

export type HiddenCategoryKind = 'live' | 'movies' | 'series';
export type HiddenCategories = Readonly<Record<HiddenCategoryKind, ReadonlySet<string>>>;

const NOTHING_HIDDEN: HiddenCategories = { live: new Set(), movies: new Set(), series: new Set() };

/** What one profile hides of one playlist. */
export class HiddenCategoriesProvider extends ChangeNotifier {
  #current = NOTHING_HIDDEN;
  #playlistId: string | null = null;

  get playlistId() {
    return this.#playlistId;
  }

  hiddenCategoryCount(kind: HiddenCategoryKind) {
    return this.#current[kind].size;
  }

  isCategoryHidden(kind: HiddenCategoryKind, categoryId: string | null, categoryIds: readonly string[]) {
    const hidden = this.#current[kind];
    if (hidden.size === 0) return false;
    return (categoryId !== null && hidden.has(categoryId)) || categoryIds.some((id) => hidden.has(id));
  }

  /** Merged categories carry all of their ids: "3,9". */
  anyCategoryHidden(kind: HiddenCategoryKind, categoryIdText: string | null) {
    return (categoryIdText ?? '').split(',').some((id) => this.#current[kind].has(id.trim()));
  }

  /** The catalogue providers call it whenever they serve another playlist. */
  setHiddenCategoriesPlaylist(playlistId: string | null) {
    if (playlistId === this.#playlistId) return;
    this.#playlistId = playlistId;
    void this.loadHiddenCategories();
  }

  async loadHiddenCategories() {
    this.#current = NOTHING_HIDDEN;
    this.notifyListeners();
  }
}
