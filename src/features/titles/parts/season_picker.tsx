import { useTranslation } from 'react-i18next';
import type { SeasonPickerEntry } from '#features/launcher';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import styles from './season_picker.module.css';
import { Strip } from './sections.tsx';

/** A series that has only season 1 needs no picker. */
export const showSeasonPicker = (entries: readonly SeasonPickerEntry[]) =>
  entries.some(({ season }) => season !== 1);

/** One pill per season. A season that only another version has shows that version's name. */
export function SeasonPicker({
  entries,
  current,
  onSelect,
  variant,
}: {
  entries: readonly SeasonPickerEntry[];
  current: number;
  onSelect: (entry: SeasonPickerEntry) => void;
  /** `short` reads "S2". */
  variant: 'chip' | 'short';
}) {
  const { t } = useTranslation();
  return (
    <Strip gap={8}>
      {entries.map((entry) => {
        const { season, version } = entry;
        const isSelected = !version && season === current;
        const name = t('series.season', { num: season });
        return (
          <PressableSurface
            key={season}
            cornerRadius={999}
            pressed={isSelected}
            label={[name, version?.name].filter(Boolean).join(' ')}
            onTap={() => {
              selectionHaptic();
              onSelect(entry);
            }}
          >
            {() => (
              <span
                className={`${styles.pill} ${styles[variant] ?? ''}`}
                data-selected={isSelected || undefined}
              >
                {variant === 'short' ? `S${season}` : name}
                {version && <small>{version.name}</small>}
              </span>
            )}
          </PressableSurface>
        );
      })}
    </Strip>
  );
}
