import { useTranslation } from 'react-i18next';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './next_up.module.css';
import { CALENDAR_FILTERS } from './next_up_list.ts';
import type { NextUp } from './use_next_up.ts';

const FILTER_TEXTS = {
  all: 'nextUpScreen.filterAll',
  sports: 'nextUpScreen.filterSports',
  vod: 'nextUpScreen.filterVod',
} as const;

export function NextUpFilterBar({ nextUp }: { nextUp: NextUp }) {
  const { t } = useTranslation();
  return (
    <div className={styles.filters}>
      {CALENDAR_FILTERS.map((filter) => (
        <PressableSurface
          key={filter}
          shape="button"
          cornerRadius={999}
          showRing={false}
          pressed={filter === nextUp.filter}
          onTap={() => {
            selectionHaptic();
            nextUp.setFilter(filter);
          }}
        >
          {(focused) => (
            <span
              className={styles.filter}
              data-state={focused ? 'focused' : filter === nextUp.filter ? 'selected' : undefined}
            >
              {t(FILTER_TEXTS[filter])}
            </span>
          )}
        </PressableSurface>
      ))}
    </div>
  );
}

export function NextUpLiveBadge({ count }: { count: number }) {
  const { t } = useTranslation();
  return count > 0 && <span className={styles.liveBadge}>{t('nextUpScreen.liveBadge', { count })}</span>;
}

export const NextUpSectionHeader = ({ text }: { text: string }) => (
  <h3 className={styles.sectionHeader}>
    <AppIcon glyph="date" size="1.2em" colour="var(--accent-colour)" />
    {text}
  </h3>
);

/** Later days fade a little. */
export const dayOpacity = (index: number) => Math.max(0.75, 1 - 0.06 * index);
