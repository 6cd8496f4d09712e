import { useEffect, useMemo } from 'react';
import { type HiddenCategoryKind, useCatalogue } from '#features/catalogue';
import { usePlaylists } from '#features/playlists';
import { useProfiles } from '#features/profiles';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Category } from '#provider/catalogue/records.ts';
import { labelCategories } from '#text/category_labels.ts';
import { groupCategoriesByLanguage } from '../services/category_groups.ts';

/**
 * The categories of one kind with their hidden state, for the editors of both layouts. Loads what is missing.
 */
export function useCategoryEditor(kind: HiddenCategoryKind) {
  const { liveTv, films, series, hiddenCategories } = useCatalogue();
  const stores = { live: liveTv, movies: films, series };
  const store = stores[kind];
  const playlist = useNotifier(usePlaylists().playlists, (p) => p.activePlaylist);
  const profileName = useNotifier(useProfiles().profiles, (p) => p.active?.name);
  const loaded = useNotifier(store, (p) => p.categories);
  const isLoading = useNotifier(store, (p) => p.isLoadingCategories);
  const hasFailed = useNotifier(store, (p) => p.failure !== null);
  useNotifier(hiddenCategories, (h) => h.current);

  const playlistId = playlist?.id ?? null;
  useEffect(() => {
    void hiddenCategories.setHiddenCategoriesPlaylist(playlistId);
    if (playlistId && store.categories.length === 0) void store.loadCategories();
  }, [hiddenCategories, store, playlistId]);

  const categories = useMemo(() => loaded.filter(({ id, name }) => id && name), [loaded]);
  const groups = useMemo(() => groupCategoriesByLanguage(categories), [categories]);
  const labelOf = useMemo(
    () => (kind === 'live' ? ({ name }: Category) => name : labelCategories(categories)),
    [kind, categories],
  );
  const countHidden = (of: readonly Category[], ofKind = kind) =>
    of.filter(({ id }) => hiddenCategories.anyCategoryHidden(ofKind, id)).length;
  return {
    categories,
    groups,
    /** What a category is called in Live TV, Films or Series. */
    labelOf,
    isLoading,
    /** Loads again what could not be loaded; null when nothing has failed. */
    retry:
      categories.length === 0 && !isLoading && hasFailed
        ? () => void store.loadCategories({ force: true })
        : null,
    /** Whose choices are being edited; null when there is neither a profile nor a playlist. */
    scope:
      profileName || playlist?.name ? { profile: profileName ?? '', playlist: playlist?.name ?? '' } : null,
    countHidden,
    isHidden: ({ id }: Category) => hiddenCategories.anyCategoryHidden(kind, id),
    hiddenCountOfKind(ofKind: HiddenCategoryKind) {
      const all = stores[ofKind].categories;
      return all.length > 0 ? countHidden(all, ofKind) : hiddenCategories.hiddenCategoryCount(ofKind);
    },
    /** Applies at once and saves in the background. Returns a function that undoes the change. */
    setHidden(of: readonly Category[], isHidden: boolean) {
      const before = hiddenCategories.hidden(kind);
      void hiddenCategories.setCategoriesHidden(
        kind,
        of.map(({ id }) => id),
        isHidden,
      );
      return hiddenCategories.createUndo(kind, before);
    },
  };
}
