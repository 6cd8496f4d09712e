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
  const channelCount = useNotifier(liveTv, (live) => live.channelsForSelectedCategory().length);
  return (
    <nav className={styles.panel}>
      <header>
        <i>
          <AppIcon glyph="liveTvOn" size={20} />
        </i>
        <div>
          <h2>{t('navigation.liveTv')}</h2>
          <p>{t('contentMessages.totalChannels', { count: channelCount })}</p>
        </div>
      </header>
      <h3>{t('playerControls.categories')}</h3>
      <div>
        <LazyList
          itemCount={choices.length}
          itemKey={(index) => `${choices[index]!.id}`}
          shownItem={choices.findIndex(({ id }) => id === selectedId)}
          itemExtent={48}
          spacing={2}
          padding={{ start: 2, end: 100 }}
          itemBuilder={(index) => {
            const choice = choices[index]!;
            return (
              <LiveCategoryTile
                choice={choice}
                isSelected={choice.id === selectedId}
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

function LiveCategoryTile({
  choice: { id, label, icon },
  isSelected,
  onTap,
}: {
  choice: CategoryChoice;
  isSelected: boolean;
  onTap: () => void;
}) {
  const { liveTv } = useLive();
  const count = useNotifier(liveTv, (live) => live.channelsForCategory(id).length);
  return (
    <button type="button" className={styles.tile} aria-pressed={isSelected} onClick={onTap}>
      {icon && <AppIcon glyph={icon} size={18} />}
      <span dir="auto">{label}</span>
      {count > 0 && <small>{count}</small>}
    </button>
  );
}
