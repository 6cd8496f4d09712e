/*
 * Turns `SUBTITLE_SIZES` into choices and marks the one that the playback preferences hold. A tap
 * writes to the preferences only, and the mark moves once they notify the component of the new
 * size.
 */
import { useTranslation } from 'react-i18next';
import { SUBTITLE_SIZES } from '#features/preferences';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlayerServices } from '../../player_services.ts';
import { SmallChoices } from './small_choices.tsx';
import styles from './subtitle_sizes.module.css';

/** The size applies to all subtitles on this device. */
export function SubtitleSizes() {
  const { t } = useTranslation();
  const { playbackPreferences } = usePlayerServices();
  const current = useNotifier(playbackPreferences, ({ subtitleSize }) => subtitleSize);
  return (
    <section className={styles.sizes} aria-label={t('subtitleSize.title')}>
      <h3>{t('subtitleSize.title')}</h3>
      <SmallChoices
        choices={SUBTITLE_SIZES.map((size) => ({
          key: size,
          label: size.toUpperCase(),
          isChosen: size === current,
          // The result is dropped, so the row does not wait for it.
          choose: () => void playbackPreferences.setSubtitleSize(size),
        }))}
      />
    </section>
  );
}
