import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useLive } from '../../live_services.ts';

export interface CategoryChoice {
  /** The argument of `selectLiveCategory`. */
  readonly id: string | null;
  readonly label: string;
  /** Null for the provider's own categories. */
  readonly icon: Glyph | null;
}

/**
 * Returns recent channels (if any), favourites, all channels and the provider's
 * categories, and the selected one.
 */
export function useCategoryChoices() {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const categories = useNotifier(liveTv, (live) => live.visibleLiveCategories());
  const hasRecents = useNotifier(liveTv, (live) => live.recentChannels().length > 0);
  const selectedId = useNotifier(liveTv, (live) => live.selectedCategoryId);
  const choices = useMemo(
    (): readonly CategoryChoice[] => [
      ...(hasRecents ? [{ id: 'recents', label: t('liveTv.recents'), icon: 'history' } as const] : []),
      { id: 'favorites', label: t('playerControls.favorites'), icon: 'favouriteOn' },
      { id: null, label: t('playerControls.all'), icon: 'all' },
      ...categories.map(({ id, name }) => ({ id, label: name, icon: null })),
    ],
    [categories, hasRecents, t],
  );
  const select = useCallback((id: string | null) => void liveTv.selectLiveCategory(id), [liveTv]);
  return { choices, selectedId, select };
}
