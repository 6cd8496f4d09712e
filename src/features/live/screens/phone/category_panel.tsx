import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { LazyList } from '#kit/lists/lazy_list.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useLive } from '../../live_services.ts';
import { type CategoryChoice, useCategoryChoices } from './category_choices.ts';
import styles from './category_panel.module.css';

/** The categories beside the channels, where there is room for them. */
export function CategoryPanel() {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const { choices, selectedId, select } = useCategoryChoices();
  const channels = useNotifier(liveTv, (live) => live.channelsForSelectedCategory());
  const recents = useNotifier(liveTv, (live) => live.recentChannels());
  const favorites = useNotifier(liveTv, (live) => live.favoriteChannels());
  const counts = useMemo(() => {
    const found = new Map<string | null, number>();
    for (const { categoryId } of channels) found.set(categoryId, (found.get(categoryId) ?? 0) + 1);
    return found.set(null, channels.length).set('recents', recents.length).set('favorites', favorites.length);
  }, [channels, recents, favorites]);
  return (
    <nav className={styles.panel}>
      <header>
        <i>
          <AppIcon glyph="liveTvOn" size={20} />
        </i>
        <div>
          <h2>{t('navigation.liveTv')}</h2>
          <p>{t('contentMessages.totalChannels', { count: channels.length })}</p>
        </div>
      </header>
      <h3>{t('playerControls.categories')}</h3>
      <div>
        <LazyList
          itemCount={choices.length}
          itemExtent={48}
          spacing={2}
          padding={{ start: 2, end: 100 }}
          itemBuilder={(index) => {
            const choice = choices[index]!;
            return (
              <LiveCategoryTile
                choice={choice}
                isSelected={choice.id === selectedId}
                count={counts.get(choice.id) ?? 0}
                onTap={() => {
                  selectionHaptic();
                  select(choice.id);
                }}
              />
            );
          }}
        />
      </div>
    </nav>
  );
}

const LiveCategoryTile = ({
  choice: { label, icon },
  isSelected,
  count,
  onTap,
}: {
  choice: CategoryChoice;
  isSelected: boolean;
  count: number;
  onTap: () => void;
}) => (
  <button type="button" className={styles.tile} aria-pressed={isSelected} onClick={onTap}>
    {icon && <AppIcon glyph={icon} size={18} />}
    <span dir="auto">{label}</span>
    {count > 0 && <small>{count}</small>}
  </button>
);
