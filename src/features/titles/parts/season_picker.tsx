import { useTranslation } from 'react-i18next';
import type { SeasonPickerEntry } from '#features/launcher';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import type { SeriesDetail } from '#sources/catalogue/series_detail.ts';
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
  variant = 'large',
  detail,
}: {
  entries: readonly SeasonPickerEntry[];
  current: number;
  onSelect: (entry: SeasonPickerEntry) => void;
  /** `short` reads "S2". */
  variant?: 'large' | 'chip' | 'short';
  /** Adds the seasons' own names and their episode counts. */
  detail?: SeriesDetail | null | undefined;
}) {
  const { t } = useTranslation();
  return (
    <Strip gap={tvScaled(variant === 'large' ? 14 : 8)}>
      {entries.map((entry) => {
        const { season, source } = entry;
        const isSelected = !source && season === current;
        const ownName = source
          ? null
          : detail?.seasons.find(({ seasonNumber }) => seasonNumber === season)?.name;
        // "Season" alone is what a season without a name is read as.
        const name = ownName && ownName !== 'Season' ? ownName : t('series.season', { num: season });
        const count = detail?.episodesBySeason.get(season)?.length;
        const note = source ? source.name : count && `· ${count}`;
        return (
          <PressableSurface
            key={season}
            shape="button"
            showRing={false}
            cornerRadius={999}
            pressed={isSelected}
            label={[name, source?.name].filter(Boolean).join(' ')}
            onTap={() => {
              selectionHaptic();
              onSelect(entry);
            }}
          >
            {(focused) => (
              <span
                className={`${styles.pill} ${styles[variant] ?? ''}`}
                data-selected={isSelected || undefined}
                data-focused={focused || undefined}
              >
                {variant === 'short' ? `S${season}` : name}
                {note ? <small>{note}</small> : null}
              </span>
            )}
          </PressableSurface>
        );
      })}
    </Strip>
  );
}
