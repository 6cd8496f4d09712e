/*
 * Shows how large a library is and how its entries divide into qualities, with a row of buttons
 * that narrow both to one kind. The filter is the only state: the headline, the ring, the legend
 * and the card's tone are all derived from it on each render. Sizes come from the library counts
 * and qualities from the analytics, so either half can be shown without the other.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { ShimmerBox, ShimmerCircle } from '#kit/skeletons/shimmer.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { LIBRARY_KINDS, type LibraryAnalytics, type LibraryKind } from '../../records/library_analytics.ts';
import type { LibraryCounts } from '../blocks/library_counts.ts';
import { MonitoringCard, Tappable } from '../cards.tsx';
import { formatCompactCount, NO_VALUE } from '../formats.ts';
import { TONES } from '../tones.ts';
import styles from './library.module.css';
import {
  dominantQuality,
  KIND_GLYPHS,
  KIND_LABELS,
  knowsQualities,
  qualityCountsFor,
  qualityShares,
} from './library_rules.ts';
import { Ring } from './ring.tsx';

/** The size of the library and its quality mix, for all of it or for one kind. */
export function LibraryOverviewCard({
  analytics,
  libraryCounts,
  isLoading,
  initialFilter,
  isWide,
}: {
  analytics: LibraryAnalytics | undefined;
  libraryCounts: LibraryCounts | null;
  isLoading: boolean;
  initialFilter: LibraryKind | null;
  isWide: boolean;
}) {
  const { t } = useTranslation();
  // The prop only sets the first filter. After that the buttons decide, and a later change of the
  // prop has no effect.
  const [filter, setFilter] = useState(initialFilter);
  const counts = qualityCountsFor(analytics, filter);
  const qualities = qualityShares(analytics, filter);
  // The share check matters when nothing states a quality: the rule for ties still names FHD for
  // four zeros, and its share of 0 rejects it here. With 1000 entries, of which 300 are FHD, 200
  // HD and 100 4K, this is FHD with a share of 30.
  const dominant = qualities.find(({ key, share }) => share > 0 && key === dominantQuality(counts));
  // True for the first load only, so a refresh does not replace known figures with placeholders.
  const isWaiting = isLoading && !analytics;
  // Asks about the whole library, not the filter. A kind without stated qualities therefore keeps
  // its ring and legend, with a dash in the centre, and the card does not change its structure as
  // filters are tapped.
  const hasQualities = knowsQualities(analytics);
  const show = (kind: LibraryKind | null) =>
    libraryCounts ? formatCompactCount(libraryCounts[kind ?? 'total']) : NO_VALUE;
  // Tapping the selected kind goes back to the whole library. Tapping the button for everything
  // gives null in either case.
  const choose = (kind: LibraryKind | null) => {
    selectionHaptic();
    setFilter(kind === filter ? null : kind);
  };
  // The headline uses its own figure as key, so React mounts a new paragraph whenever the
  // formatted size changes.
  return (
    <MonitoringCard tone={dominant?.tone ?? 'transparent'} className={styles.overview}>
      <div className={styles.headline}>
        <p key={show(filter)}>
          <strong>{show(filter)}</strong>
          {libraryCounts?.areStreams
            ? t('library.streams', { count: libraryCounts[filter ?? 'total'] })
            : t(filter ? KIND_LABELS[filter] : 'library.items').toLowerCase()}
        </p>
        {isWaiting && <ShimmerCircle diameter={isWide ? 140 : 120} />}
        {!isWaiting && hasQualities && (
          <Ring size={isWide ? 140 : 120} stroke={isWide ? 10 : 8} arcs={qualities}>
            <b style={{ color: dominant?.tone }}>{dominant?.label ?? NO_VALUE}</b>
            {dominant && <small>{Math.round(dominant.share)}%</small>}
          </Ring>
        )}
      </div>
      <div className={styles.quarters}>
        {[null, ...LIBRARY_KINDS].map((kind) => (
          <Tappable key={kind} pressed={kind === filter} onTap={() => choose(kind)}>
            <div
              className={styles.filter}
              data-selected={kind === filter || undefined}
              style={{ '--tone': kind ? TONES[kind] : '#fff' }}
            >
              <AppIcon glyph={kind ? KIND_GLYPHS[kind] : 'all'} size={20} />
              <b>{show(kind)}</b>
              {t(kind === 'channels' ? 'library.live' : kind ? KIND_LABELS[kind] : 'library.all')}
            </div>
          </Tappable>
        ))}
      </div>
      {isWaiting && <ShimmerBox height={58} radius={12} />}
      {!isWaiting && hasQualities && (
        <div className={styles.quarters}>
          {qualities.map(({ label, tone, share }) => (
            <p key={label} className={styles.legend}>
              <small style={{ color: tone }}>{label}</small>
              <b>{Math.round(share)}%</b>
            </p>
          ))}
        </div>
      )}
    </MonitoringCard>
  );
}
