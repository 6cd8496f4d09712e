import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { liveCategoryEntries } from '../../live_categories.ts';
import { useLive } from '../../live_services.ts';

export interface CategoryChoice {
  readonly id: string | null;
  readonly label: string;
  /** Null for the provider's own categories. */
  readonly icon: Glyph | null;
}

/** Returns the categories with translated labels, and the selected one. */
export function useCategoryChoices() {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const categories = useNotifier(liveTv, (live) => live.visibleLiveCategories());
  const hasRecents = useNotifier(liveTv, (live) => live.recentChannels().length > 0);
  const selectedId = useNotifier(liveTv, (live) => live.selectedCategoryId);
  const choices = useMemo(
    () =>
      liveCategoryEntries(categories, { hasRecents }).map(({ id, name }): CategoryChoice => {
        if (name !== undefined) return { id, label: name, icon: null };
        if (id === 'recents') return { id, label: t('liveTv.recents'), icon: 'history' };
        if (id === 'favorites') return { id, label: t('playerControls.favorites'), icon: 'favouriteOn' };
        return { id, label: t('playerControls.all'), icon: 'all' };
      }),
    [categories, hasRecents, t],
  );
  const select = useCallback((id: string | null) => void liveTv.selectLiveCategory(id), [liveTv]);
  return { choices, selectedId, select };
}
