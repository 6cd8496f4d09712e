/*
 * Shows one scan from the moment it starts: a progress note while its state is 'scanning', then
 * the summary, filter bar and channel list once it is 'done'. The outer component owns the filter
 * and hands it to Results, which derives the visible rows from the scan result and that filter.
 * Changes in the filter bar travel back up through `onFilter`. Rescan goes out through `runScan`
 * and back goes to the store, so this view changes only when a new scan state comes in as a prop.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { LazyList } from '#kit/lists/lazy_list.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { useChannelHealth } from '../channel_health_services.ts';
import type { ChannelScanResult } from '../services/records.ts';
import { type ResultFilter, ScannedChannels } from '../services/scanned_channels.ts';
import type { ScanState } from '../stores/channel_health_store.ts';
import { ChannelFilterBar } from './channel_filter_bar.tsx';
import { ChannelHealthRow } from './channel_row.tsx';
import { Progress } from './marks.tsx';
import { ScanOverviewCard, ScanSummaryCard } from './summary_cards.tsx';
import { useCategoryName } from './use_category_name.ts';
import type { RunScan } from './use_run_scan.ts';
import { ViewFrame } from './view_frame.tsx';
import styles from './views.module.css';

export function ScanResultsView({
  scan,
  playlistName,
  runScan,
}: {
  /**
   * Keeps only the states that carry a target, 'scanning' and 'done'. The caller has to deal with
   * 'idle' and 'failed' before rendering this view.
   */
  scan: Extract<ScanState, { target: unknown }>;
  playlistName: string;
  runScan: RunScan;
}) {
  const { t } = useTranslation();
  const categoryName = useCategoryName();
  const { channelHealth } = useChannelHealth();
  const { isWideLayout } = useLayoutMetrics();
  // Held here and not in Results, because Results unmounts while a rescan runs and would lose the
  // chosen sort order.
  const [filter, setFilter] = useState<ResultFilter>({ statusFilter: null, sortKey: 'name', filterText: '' });
  const { target } = scan;
  // Clears the status and text so that an old filter can't hide the new results, but keeps the
  // order: 'down' sorted by 'status' becomes all statuses sorted by 'status'.
  const rescanCurrentView = () => {
    setFilter({ ...filter, statusFilter: null, filterText: '' });
    runScan(target, true);
  };
  const rescan = { label: t('channelHealth.rescan'), onPress: rescanCurrentView };
  return (
    <ViewFrame
      title={
        target.kind === 'category'
          ? categoryName(target.name)
          : t(target.kind === 'full' ? 'channelHealth.allChannels' : 'channelHealth.quickOverview')
      }
      playlistName={playlistName}
      onBack={() => channelHealth.resetScanView()}
      action={
        scan.kind === 'done' &&
        (isWideLayout ? <ActionButton icon="retry" {...rescan} /> : <IconButton glyph="retry" {...rescan} />)
      }
    >
      {scan.kind === 'done' ? (
        <Results result={scan.result} filter={filter} onFilter={setFilter} />
      ) : target.kind === 'full' ? (
        <Progress text={t('channelHealth.loadingResults')} />
      ) : (
        <Progress
          text={
            target.kind === 'category'
              ? t('channelHealth.scanningCategory', { name: categoryName(target.name) })
              : t('channelHealth.scanningChannels')
          }
          note={t('channelHealth.scanEstimate')}
        />
      )}
    </ViewFrame>
  );
}

function Results({
  result,
  filter,
  onFilter,
}: {
  result: ChannelScanResult;
  filter: ResultFilter;
  onFilter: (filter: ResultFilter) => void;
}) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  // Tied to the result alone, so that a filter change reuses the sorted lists and prepared words.
  // A rescan or a merged probe brings a new result object and starts them afresh.
  const scanned = useMemo(() => new ScannedChannels(result.results), [result]);
  const channels = useMemo(() => scanned.visible(filter), [scanned, filter]);
  return (
    <>
      <div className={styles.summary}>
        {isWideLayout ? <ScanOverviewCard result={result} /> : <ScanSummaryCard result={result} />}
        <ChannelFilterBar filter={filter} showUnknown={result.unknown > 0} onChange={onFilter} />
      </div>
      <div className={styles.rest}>
        {channels.length > 0 ? (
          <LazyList
            itemCount={channels.length}
            itemKey={(at) => `${channels[at]!.index}`}
            itemExtent={64}
            spacing={8}
            padding={{ start: 0, end: 24 }}
            itemBuilder={(index) => <ChannelHealthRow channel={channels[index]!} />}
          />
        ) : (
          <EmptyState glyph="nothingFound" text={t('channelHealth.noMatchFilters')} />
        )}
      </div>
    </>
  );
}
