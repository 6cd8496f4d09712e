import { useDeferredValue, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { genreKeyOf, genreLabel } from '#features/metadata';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { animationsDisabled } from '#kit/motion/reduced_motion.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './browser_controls.module.css';

interface ChoiceProps {
  label: string;
  selected: boolean;
  onTap: () => void;
}

/** An entry of the browsers' side panel. */
export const SideNavItem = ({
  label,
  icon,
  count = 0,
  selected,
  onTap,
}: ChoiceProps & { icon?: Glyph | undefined; count?: number | undefined }) => (
  <PressableSurface shape="list" cornerRadius={10} showRing={false} pressed={selected} onTap={onTap}>
    {(focused) => (
      <span
        className={styles.navItem}
        data-selected={selected || undefined}
        data-focused={focused || undefined}
      >
        {icon && <AppIcon glyph={icon} size="1.7em" className={styles.navIcon} />}
        <span dir="auto">{label}</span>
        {count > 0 && <small>{count}</small>}
      </span>
    )}
  </PressableSurface>
);

export function SortChip({ label, icon, selected, onTap }: ChoiceProps & { icon: Glyph }) {
  const tap = () => {
    selectionHaptic();
    onTap();
  };
  return (
    <PressableSurface shape="button" cornerRadius={20} showRing={false} pressed={selected} onTap={tap}>
      {(focused) => (
        <span
          className={styles.sortChip}
          data-selected={selected || undefined}
          data-focused={focused || undefined}
        >
          <AppIcon glyph={icon} size="1.15em" />
          {label}
        </span>
      )}
    </PressableSurface>
  );
}

/** More tabs than are in view beside the selected one. */
const FIRST_TABS = 20;

/**
 * Text tabs for touch and mouse. Known genre names are translated, and the selected
 * tab scrolls to the middle.
 */
export function GenreTabRow({
  tabs,
  selectedId,
  leadingLabel,
  onSelected,
}: {
  tabs: readonly { id: string; label: string }[];
  /** Null selects the leading tab. */
  selectedId: string | null;
  leadingLabel: string;
  onSelected: (id: string | null) => void;
}) {
  const { t } = useTranslation();
  const { pageEdgePadding } = useLayoutMetrics();
  const row = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the selected tab is found in the document
  useEffect(() => {
    const tab = row.current!.querySelector('[aria-selected="true"]')?.getBoundingClientRect();
    if (!tab) return;
    const view = row.current!.getBoundingClientRect();
    const left = tab.left - view.left - (view.width - tab.width) / 2;
    if (left !== 0) row.current!.scrollBy({ left, behavior: animationsDisabled() ? 'instant' : 'smooth' });
  }, [selectedId]);

  // Lists have hundreds of categories. Those out of view are drawn after the page below.
  const first = tabs.findIndex(({ id }) => id === selectedId) + FIRST_TABS;
  const shown = useDeferredValue(Number.POSITIVE_INFINITY, first);

  // A category that is called "28" is not TMDB's genre of that number.
  const translate = (label: string) => (/\D/.test(label) && genreKeyOf(label) ? genreLabel(t, label) : label);
  const select = (id: string | null) => {
    selectionHaptic();
    onSelected(id);
  };
  return (
    <div ref={row} role="tablist" className={styles.genreTabs} style={{ paddingInline: pageEdgePadding }}>
      <GenreTabLabel label={leadingLabel} selected={selectedId === null} onTap={() => select(null)} />
      {tabs.slice(0, shown).map(({ id, label }) => (
        <GenreTabLabel
          key={id}
          label={translate(label)}
          selected={id === selectedId}
          onTap={() => select(id)}
        />
      ))}
    </div>
  );
}

const GenreTabLabel = ({ label, selected, onTap }: ChoiceProps) => (
  <button type="button" role="tab" aria-selected={selected} className={styles.genreTab} onClick={onTap}>
    {label}
  </button>
);
