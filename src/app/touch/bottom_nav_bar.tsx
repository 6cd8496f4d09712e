/*
 * Draws the tabs it is given and reports a press through `onSelect`; the parent owns the selection
 * and passes it back as `selected`. The only state here serves the animation: it holds the first
 * selected tab until the selection changes for the first time.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { MainTab } from '#core/services/destinations.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './bottom_nav_bar.module.css';
import { type ShownTab, TAB_LOOKS } from './main_tabs.ts';

/** Floats over the lower edge of the pages. Only the selected item has room for its name. */
export function BottomNavBar({
  tabs,
  selected,
  onSelect,
}: {
  tabs: readonly ShownTab[];
  selected: MainTab;
  onSelect: (tab: MainTab) => void;
}) {
  const { t } = useTranslation();
  // The initially selected item is not animated.
  const [still, setStill] = useState<MainTab | null>(selected);
  // Setting state during rendering makes React render again at once, so the still style is gone
  // before the new selection is painted. It is never set again: going from A to B and back to A
  // animates both times.
  if (still && still !== selected) setStill(null);
  // Four tabs get at most 480px and five get 640px, through a property that the stylesheet reads.
  return (
    <nav className={styles.bar} style={{ '--widest': tabs.length < 5 ? '480px' : '640px' }}>
      {tabs.map(({ name, Badge }) => {
        const { label, icon, selectedIcon } = TAB_LOOKS[name];
        const isSelected = name === selected;
        return (
          <button
            key={name}
            type="button"
            className={`${styles.item} ${still ? styles.still : ''}`}
            aria-label={t(label)}
            aria-current={isSelected ? 'page' : undefined}
            onClick={() => {
              // Pressing the current tab does nothing, not even a haptic.
              if (isSelected) return;
              lightHaptic();
              onSelect(name);
            }}
          >
            <span className={styles.icon}>
              <AppIcon glyph={isSelected ? selectedIcon : icon} size="100%" />
              {Badge && <Badge />}
            </span>
            <span className={styles.label}>{t(label)}</span>
          </button>
        );
      })}
    </nav>
  );
}
