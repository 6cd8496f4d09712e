/*
 * Draws the hub, from which scans are started and channels are searched or reordered. The overview
 * state picks between progress, a full error with retry, and the ready content; a current search
 * then replaces the hub below the search field. Data lives in the channelHealth service and its
 * overview, history and pins parts, to which the components here subscribe separately, while edits
 * and scan requests go back through service calls and runScan. Wide and narrow layouts share the
 * same sections but arrange them differently, and only the narrow one offers dragging and pull to
 * refresh.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { GrowingList } from '#kit/lists/growing_list.tsx';
import { PullToRefresh } from '#kit/lists/pull_to_refresh.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { EmptyState } from '#kit/panels/panels.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useChannelHealth } from '../channel_health_services.ts';
import { channelHealthErrorText } from '../services/channel_health_service.ts';
import type { ChannelCategory, ChannelCategoryOverview } from '../services/records.ts';
import type { ChannelSearch } from '../stores/channel_health_store.ts';
import { CategoryHealthCard } from './category_health_card.tsx';
import { ChannelHealthRow, PinnedChannelCard } from './channel_row.tsx';
import { HealthTextField } from './health_text_field.tsx';
import { FailureBanner, Pill, Progress } from './marks.tsx';
import { ReorderList } from './reorder_list.tsx';
import { GlobalHealthCard, HealthHistoryCard, QuickOverviewCard } from './summary_cards.tsx';
import type { RunScan } from './use_run_scan.ts';
import { ViewFrame } from './view_frame.tsx';
import styles from './views.module.css';

/**
 * Counted from the last keystroke, since each change restarts the timer.
 */
const SEARCH_DELAY_MS = 500;
/**
 * In characters; a shorter text ends the search instead of starting one.
 */
const SHORTEST_QUERY = 2;

/** The hub: search, pinned channels, overall figures and the categories to scan. */
export function ChannelHealthView({ playlistName, runScan }: { playlistName: string; runScan: RunScan }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { channelHealth } = useChannelHealth();
  const { isWideLayout } = useLayoutMetrics();
  // The overview is a notifier of its own, so it is subscribed to separately from the service that
  // holds it.
  const state = useNotifier(channelHealth.overview, (overview) => overview.state);
  const search = useNotifier(channelHealth, (health) => health.currentSearch);
  // The header button for a sample scan needs both a wide layout and a ready overview. Narrow
  // layouts offer the same scan through the QuickOverviewCard inside the hub.
  return (
    <ViewFrame
      title={t('channelHealth.title')}
      playlistName={playlistName}
      onBack={() => close()}
      action={
        isWideLayout &&
        state.kind === 'ready' && (
          <ActionButton
            icon="speed"
            variant="primary"
            label={t('channelHealth.quickOverview')}
            onPress={() => runScan({ kind: 'sample' })}
          />
        )
      }
    >
      {state.kind === 'ready' ? (
        <>
          <SearchField />
          {search ? <SearchHits search={search} /> : <Hub overview={state.value} runScan={runScan} />}
        </>
      ) : state.kind === 'failed' ? (
        <EmptyState
          glyph="error"
          text={channelHealthErrorText(t, state.failure)}
          actions={[{ label: t('channelHealth.retry'), onPress: () => void channelHealth.refresh() }]}
        />
      ) : (
        <Progress text={t('channelHealth.loadingCategories')} />
      )}
    </ViewFrame>
  );
}

/**
 * Keeps the typed text locally and passes it to the service only after a pause. Typing "n", "ne"
 * and "new" in quick succession clears the search at "n", starts a timer at "ne" and replaces it
 * at "new", so a single search for "new" runs.
 */
function SearchField() {
  const { t } = useTranslation();
  const { channelHealth } = useChannelHealth();
  // Starts from the query the service still holds, so the field matches the hits below it when it
  // is mounted again, for instance after a visit to the scan results.
  const [text, setText] = useState(channelHealth.currentSearch?.query ?? '');
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Without this cleanup a search could still start up to half a second after the field has gone.
  useEffect(() => () => clearTimeout(timer.current), []);
  // The close button calls this too, with an empty text, and so takes the branch that clears at
  // once. The old timer is cancelled before either branch; otherwise an earlier query could bring
  // back a search that was just cleared.
  const change = (next: string) => {
    setText(next);
    clearTimeout(timer.current);
    if (next.length < SHORTEST_QUERY) channelHealth.clearSearch();
    else timer.current = setTimeout(() => void channelHealth.search(next), SEARCH_DELAY_MS);
  };
  return (
    <div className={styles.search}>
      <HealthTextField
        value={text}
        onChange={change}
        hint={t('channelHealth.searchPlaceholder')}
        trailing={
          <span className={styles.fieldEnd}>
            {text ? (
              <IconButton glyph="close" label={t('channelHealth.clearSearch')} onPress={() => change('')} />
            ) : (
              <AppIcon glyph="search" size={20} />
            )}
          </span>
        }
      />
    </div>
  );
}

function SearchHits({ search: { hits, failure } }: { search: ChannelSearch }) {
  const { t } = useTranslation();
  // An empty array is truthy, so a search that found nothing passes this test and reaches the
  // length check further down.
  if (!hits) return <Progress text={t('channelHealth.searching')} />;
  if (failure) return <EmptyState glyph="error" text={channelHealthErrorText(t, failure)} />;
  if (hits.length === 0)
    return (
      <EmptyState
        glyph="nothingFound"
        title={t('channelHealth.noChannelsFound')}
        text={t('channelHealth.tryDifferentKeyword')}
      />
    );
  // Hits are keyed by channel index, which therefore has to be unique within a result.
  return (
    <div className={styles.column}>
      <p className={styles.muted}>{t('channelHealth.resultCount', { count: hits.length })}</p>
      {hits.map((hit) => (
        <ChannelHealthRow key={hit.index} channel={hit} />
      ))}
    </div>
  );
}

/**
 * Lays out the ready overview. Each card that starts a scan differs only in the request it gives
 * runScan: full from the global card, sample from the quick overview, category from a category
 * card.
 */
function Hub({ overview, runScan }: { overview: ChannelCategoryOverview; runScan: RunScan }) {
  const { channelHealth } = useChannelHealth();
  const { isWideLayout } = useLayoutMetrics();
  // May have no value, in which case the history card is left out and the rest still shows.
  const history = useNotifier(channelHealth.history, (resource) => resource.value);
  const { globalSummary } = overview;
  // Built once and placed by either layout. History needs a summary and at least two snapshots, so
  // a single scan draws no card. The double negation turns a total of 0 into false, because React
  // would print a bare 0.
  const summaries = (
    <>
      {history?.summary && history.snapshots.length >= 2 && (
        <RemoteStop>
          <HealthHistoryCard history={history} summary={history.summary} />
        </RemoteStop>
      )}
      {!!globalSummary?.total && (
        <GlobalHealthCard summary={globalSummary} onTap={() => runScan({ kind: 'full' })} />
      )}
    </>
  );
  // The wide layout has no QuickOverviewCard, as the frame's header holds that button, and no pull
  // to refresh.
  if (isWideLayout)
    return (
      <div className={styles.columns}>
        <aside className={styles.column}>
          {summaries}
          <PinnedSection />
        </aside>
        <div className={styles.column}>
          <Categories overview={overview} runScan={runScan} />
        </div>
      </div>
    );
  // The narrow layout is a single column with the pins first, ahead of the summaries.
  return (
    <div className={styles.rest}>
      <PullToRefresh onRefresh={() => channelHealth.refresh()}>
        <div className={styles.column}>
          <PinnedSection />
          {summaries}
          <QuickOverviewCard onTap={() => runScan({ kind: 'sample' })} />
          <Categories overview={overview} runScan={runScan} />
        </div>
      </PullToRefresh>
    </div>
  );
}

/**
 * Lists the pinned channels, with drag handles in the narrow layout only. A drop passes the
 * channel indexes in their new order to pins.reorder.
 */
function PinnedSection() {
  const { t } = useTranslation();
  const { pins } = useChannelHealth().channelHealth;
  const { isWideLayout } = useLayoutMetrics();
  // Subscribes to the list but reads the channels from pins itself, so the selector ignores its
  // argument.
  const channels = useNotifier(pins.list, () => pins.channels);
  // Leaves out the heading as well, so an empty section takes no room.
  if (channels.length === 0) return null;
  return (
    <>
      <h2>
        <AppIcon glyph="pinOn" size={18} colour="var(--accent-colour)" />
        {t('channelHealth.pinned', { count: channels.length })}
      </h2>
      {isWideLayout ? (
        channels.map((channel) => <PinnedChannelCard key={channel.index} channel={channel} />)
      ) : (
        <ReorderList
          items={channels}
          keyOf={({ index }) => index}
          onReorder={(indexes) => void pins.reorder(indexes)}
        >
          {(channel, handle) => <PinnedChannelCard channel={channel} handle={handle} />}
        </ReorderList>
      )}
    </>
  );
}

/**
 * Shows the category cards, in a plain grid when wide and in a reorderable list when narrow. The
 * category name serves as React key, as reorder key and as scan request, so names must be unique
 * within the overview.
 */
function Categories({
  overview: { categories },
  runScan,
}: {
  overview: ChannelCategoryOverview;
  runScan: RunScan;
}) {
  const { t } = useTranslation();
  const { channelHealth } = useChannelHealth();
  const { isWideLayout } = useLayoutMetrics();
  // Selects just the failure, giving null for every other kind of scan state.
  const scanFailure = useNotifier(channelHealth, ({ scan }) =>
    scan.kind === 'failed' ? scan.failure : null,
  );
  // A ready overview can carry a failure too. It goes into a banner above the categories that are
  // still usable, whereas the failed kind replaces the whole hub in ChannelHealthView.
  const loadFailure = useNotifier(channelHealth.overview, ({ state }) =>
    state.kind === 'ready' ? state.failure : null,
  );
  // With both present, the scan's failure is the one shown.
  const failure = scanFailure ?? loadFailure;
  // Takes a category and returns its tap handler, so that building a card does not start a scan.
  const scanOf =
    ({ name }: ChannelCategory) =>
    () =>
      runScan({ kind: 'category', name });
  return (
    <>
      <h2>
        {t('channelHealth.categories')}
        <Pill colour="var(--light-accent-colour)">{categories.length}</Pill>
      </h2>
      {failure && <FailureBanner failure={failure} />}
      {categories.length === 0 && <EmptyState glyph="categories" text={t('channelHealth.noCategories')} />}
      {isWideLayout ? (
        <div className={styles.grid}>
          <GrowingList items={categories}>
            {(category) => (
              <CategoryHealthCard key={category.name} category={category} onTap={scanOf(category)} />
            )}
          </GrowingList>
        </div>
      ) : (
        <ReorderList
          items={categories}
          keyOf={({ name }) => name}
          onReorder={(names) => channelHealth.reorderCategories(names)}
        >
          {(category, handle) => (
            <CategoryHealthCard category={category} onTap={scanOf(category)} handle={handle} />
          )}
        </ReorderList>
      )}
    </>
  );
}
