/*
 * Shows the size of the library as tiles and, below them, the content speed. The counts come from
 * `useLibraryCounts`, while the trends and the loading state come from the analytics of the
 * monitor, so numbers can appear before their trends do. The tiles and the button in the heading
 * open the same details screen through one shared hook.
 */
import { useTranslation } from 'react-i18next';
import { PLAYLIST_KINDS } from '#features/playlists';
import { SeeAllButton } from '#kit/controls/small_controls.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { LIBRARY_KINDS, type LibraryKind } from '../../records/library_analytics.ts';
import { MonitoringStatCard, Pill, Section, TileGrid, TrendChip } from '../cards.tsx';
import { formatCompactCount, NO_VALUE } from '../formats.ts';
import { LibraryDetailsScreen } from '../library/library_details_screen.tsx';
import { KIND_GLYPHS } from '../library/library_rules.ts';
import { TONES } from '../tones.ts';
import type { BlockProps } from './block_props.ts';
import { ContentSpeedScreen } from './content_speed_screen.tsx';
import { useLibraryCounts } from './library_counts.ts';

/**
 * Has the same keys as `LIBRARY_KINDS`, so a new kind needs a label here too.
 */
const LABELS = {
  channels: 'monitoring.liveTvChannels',
  movies: 'contentMessages.movies',
  series: 'monitoring.tvSeries',
} as const;

/** What the provider offers, and how quickly new films arrive. */
export function MonitoringDashboard(props: BlockProps) {
  const { t } = useTranslation();
  const openLibraryDetails = useOpenLibraryDetails(props);
  const { type } = props.details;
  // An unknown kind, or one without library details, leaves the heading without a button.
  const seeAll = type && PLAYLIST_KINDS[type].hasLibraryDetails && (
    <SeeAllButton label={t('monitoring.seeAll')} onTap={() => openLibraryDetails(null)} />
  );
  return (
    <>
      <Section title={t('monitoring.contentOverview')} trailing={seeAll}>
        <LibraryCountTiles {...props} />
      </Section>
      <Section title={t('monitoring.contentFreshness')}>
        <ContentSpeedScreen {...props} />
      </Section>
    </>
  );
}

/**
 * Draws a tile for each kind and one for the total. A tap on a kind opens the details with that
 * kind selected.
 */
export function LibraryCountTiles({ monitor, details }: BlockProps) {
  const { t } = useTranslation();
  const counts = useLibraryCounts(monitor, details);
  const openLibraryDetails = useOpenLibraryDetails({ monitor, details });
  const deltas = useNotifier(monitor.analytics, (analytics) => analytics.value?.summary.deltas);
  const isLoading = useNotifier(monitor.analytics, (analytics) => analytics.isLoading);
  // Without counts, a tile shimmers while analytics load and then falls back to the sign for no
  // value. A counted zero is a value and is formatted like any other.
  const show = (kind: LibraryKind | 'total') => {
    if (!counts) return isLoading ? <ShimmerBox width={64} height={28} /> : NO_VALUE;
    return formatCompactCount(counts[kind]);
  };
  // Names the unit only when streams were counted, so that they are not taken for titles.
  // Otherwise the tile has no unit.
  const unitOf = (kind: LibraryKind | 'total') =>
    counts?.areStreams ? t('library.streams', { count: counts[kind] }) : undefined;
  return (
    <TileGrid>
      {LIBRARY_KINDS.map((kind) => (
        <MonitoringStatCard
          key={kind}
          glyph={KIND_GLYPHS[kind]}
          tone={TONES[kind]}
          label={t(LABELS[kind])}
          value={show(kind)}
          unit={unitOf(kind)}
          badge={<TrendChip delta={deltas?.[kind]} />}
          onTap={() => openLibraryDetails(kind)}
        />
      ))}
      <MonitoringStatCard
        glyph="all"
        tone={TONES.indigo}
        label={t('monitoring.totalLibrary')}
        value={show('total')}
        unit={unitOf('total')}
        badge={<Pill>{t('library.all').toUpperCase()}</Pill>}
        onTap={() => openLibraryDetails(null)}
      />
    </TileGrid>
  );
}

/**
 * Returns a function that pushes the details screen with the given props. A kind of null opens it
 * without a selected kind, as the total tile and the heading do.
 */
function useOpenLibraryDetails(props: BlockProps) {
  const { navigator } = useScreen();
  return (kind: LibraryKind | null) => {
    lightHaptic();
    void navigator.push(<LibraryDetailsScreen {...props} initialKind={kind} />, fadeInRoute);
  };
}
