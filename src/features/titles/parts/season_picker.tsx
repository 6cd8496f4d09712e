import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import type { SeasonPickerEntry } from '#features/launcher';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import styles from './season_picker.module.css';
import { Strip } from './sections.tsx';

/** A series that has only season 1 needs no picker. */
export const showSeasonPicker = (entries: readonly SeasonPickerEntry[]) =>
  entries.some(({ season }) => season !== 1);

/** "Season 2", or what the provider calls its specials. */
export const seasonName = (t: TFunction, { season, name }: Pick<SeasonPickerEntry, 'season' | 'name'>) =>
  name ?? t('series.season', { num: season });

/** "Season 2 · 8" */
export const seasonLabel = (t: TFunction, entry: SeasonPickerEntry) =>
  `${seasonName(t, entry)} · ${entry.episodeCount}`;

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
  /** `short` reads "S2". What stands above the list tells the number of episodes. */
  variant: 'chip' | 'short';
}) {
  const { t } = useTranslation();
  return (
    <Strip gap={8}>
      {entries.map((entry) => {
        const { season, version } = entry;
        const isSelected = !version && season === current;
        return (
          <PressableSurface
            key={season}
            cornerRadius={999}
            pressed={isSelected}
            label={[seasonName(t, entry), version?.name].filter(Boolean).join(' ')}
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
                {variant === 'short' ? (entry.name ?? `S${season}`) : seasonLabel(t, entry)}
                {version && <small>{version.name}</small>}
              </span>
            )}
          </PressableSurface>
        );
      })}
    </Strip>
  );
}
