/*
 * Lays out the page about one playlist's library: the overview card and the insights, with a
 * statistics card beside the overview in the wide layout. Opening the page loads the analytics,
 * and a refresh comes from the title bar button or from the error note. The analytics and the
 * library counts come from separate sources, so the parts below take both and must cope with
 * either one missing.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { PageFrame } from '#kit/pages/page_frame.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { LIBRARY_KINDS, type LibraryAnalytics, type LibraryKind } from '../../records/library_analytics.ts';
import type { BlockProps } from '../blocks/block_props.ts';
import { type LibraryCounts, useLibraryCounts } from '../blocks/library_counts.ts';
import { CardHeading, LoadingErrorNote, MonitoringCard, Pill, TrendChip } from '../cards.tsx';
import { clampPercent, formatCompactCount, NO_VALUE } from '../formats.ts';
import { BlockColumn, BlockRow } from '../page_layout.tsx';
import { TONES } from '../tones.ts';
import { LibraryInsightsSection } from './library_insights_section.tsx';
import { LibraryOverviewCard } from './library_overview_card.tsx';
import { KIND_GLYPHS, KIND_LABELS } from './library_rules.ts';

/** What a playlist's catalogue holds, as the backend has analysed it. */
export function LibraryDetailsScreen({
  monitor,
  details,
  initialKind,
}: BlockProps & { initialKind: LibraryKind | null }) {
  const { t } = useTranslation();
  const { isWideLayout: isWide } = useLayoutMetrics();
  // The error note depends on this state, while the value and the loading flag are read straight
  // from the same resource during the render.
  const state = useNotifier(monitor.analytics, (resource) => resource.state);
  // The void makes the effect return undefined. React would otherwise receive the promise where it
  // expects a cleanup function.
  useEffect(() => void monitor.analytics.load(), [monitor]);
  const { value: analytics, isLoading } = monitor.analytics;
  // Shared by the button and the error note. The button exists only in the wide layout, so in the
  // narrow one the note is the only thing here that calls it.
  const refresh = () => void monitor.analytics.refresh();
  const counts = useLibraryCounts(monitor, details);
  return (
    <PageFrame
      title={formatLine([t('libraryDetails.title'), isWide && details.name])}
      trailing={
        isWide && (
          <ActionButton icon="retry" label={t('libraryDetails.refresh')} busy={isLoading} onPress={refresh} />
        )
      }
    >
      <BlockColumn glow={isWide ? TONES.accent : undefined}>
        {'failure' in state && state.failure && <LoadingErrorNote onRetry={refresh} />}
        <BlockRow isUneven={isWide}>
          <LibraryOverviewCard
            analytics={analytics}
            libraryCounts={counts}
            isLoading={isLoading}
            initialFilter={initialKind}
            isWide={isWide}
          />
          {isWide && (
            <RemoteStop>
              <OverviewStatistics analytics={analytics} counts={counts} />
            </RemoteStop>
          )}
        </BlockRow>
        <LibraryInsightsSection analytics={analytics} isLoading={isLoading} isWide={isWide} />
      </BlockColumn>
    </PageFrame>
  );
}

/**
 * Draws one row for each kind, then guide coverage and metadata where they were measured. The
 * sizes come from the counts and the trends from the analytics, so a row can show a size without a
 * trend, or a trend beside a dash.
 */
function OverviewStatistics({
  analytics,
  counts,
}: {
  analytics: LibraryAnalytics | undefined;
  counts: LibraryCounts | null;
}) {
  const { t } = useTranslation();
  // The empty object lets the destructuring work before the analytics arrive, and each part is
  // then undefined.
  const { summary, epgCoverage, metadataCompleteness: metadata } = analytics ?? {};
  // Null means that nothing was measured and hides the row. A measured 0 is different from null,
  // so it still shows as 0%.
  const guide = epgCoverage?.total ? clampPercent(epgCoverage.percentage) : null;
  // The plain mean of three percentages: posters 90, plots 60 and ratings 45 give 195 / 3 = 65,
  // which falls short of 70 and gets the middle tone. Without analysed items it stays null and the
  // row is left out.
  const richness = metadata?.total
    ? Math.round((metadata.posterPercent + metadata.plotPercent + metadata.ratingPercent) / 3)
    : null;
  return (
    <MonitoringCard>
      <CardHeading glyph="analysis" title={t('library.overview')} />
      <hr />
      {LIBRARY_KINDS.map((kind) => (
        <CardHeading key={kind} glyph={KIND_GLYPHS[kind]} tone={TONES[kind]} title={t(KIND_LABELS[kind])}>
          <TrendChip delta={summary?.deltas[kind]} />
          <b>{counts ? formatCompactCount(counts[kind]) : NO_VALUE}</b>
        </CardHeading>
      ))}
      {guide !== null && (
        <>
          <hr />
          <CardHeading
            glyph="guide"
            tone={guide >= 75 ? '#34d399' : guide >= 50 ? '#fbbf24' : TONES.red}
            title={t('library.epg')}
          >
            <Pill>{guide}%</Pill>
          </CardHeading>
        </>
      )}
      {richness !== null && (
        <CardHeading
          glyph="facts"
          tone={richness >= 70 ? TONES.indigo : richness >= 40 ? '#fbbf24' : TONES.grey}
          title={t('library.metadata')}
        >
          <Pill>{richness}%</Pill>
        </CardHeading>
      )}
    </MonitoringCard>
  );
}
