/*
 * Shows how reliable a playlist has been: summary figures, uptime bars and a list of outages. The
 * figures and the list take their data from one shared hook, which reads the monitor's outages
 * resource and falls back on the statistics in the details, so both describe the same period. The
 * uptime bars follow a separate resource with its own chosen period. Picking a period calls choose
 * on the matching resource, and the notifier subscriptions bring the new state back into the
 * render.
 */
import { useTranslation } from 'react-i18next';
import { DAY_MS } from '#core/days.ts';
import { isInValidation } from '#features/playlists';
import { SeeAllButton } from '#kit/controls/small_controls.tsx';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { isolate, useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { DowntimeItem } from '../../records/health.ts';
import {
  CardHeading,
  LoadingErrorNote,
  MonitoringCard,
  MonitoringStatCard,
  Notice,
  PeriodSelector,
  Pill,
  Section,
  TileGrid,
} from '../cards.tsx';
import { formatDays, NO_VALUE } from '../formats.ts';
import { outageImpact } from '../status_rules.ts';
import { TONES } from '../tones.ts';
import type { BlockProps } from './block_props.ts';
import styles from './blocks.module.css';
import { StatusHistoryBars } from './status_history_bars.tsx';

/** The reliability figures, the uptime bars and the outages, one below the other. */
export const OutageHistoryView = (props: BlockProps) => (
  <>
    <ReliabilitySection {...props} />
    <UptimeSection {...props} />
    <OutageSection {...props} shownCount={2} />
  </>
);

/**
 * Two periods are returned on purpose. chosenDays is what the user picked and drives the selector,
 * while days is what the figures cover and drives their labels. If 30 is picked while statistics
 * with a periodDays of 7 are still shown, chosenDays is 30 and days is 7.
 */
function useShownStats({ monitor: { outages }, details }: BlockProps) {
  const state = useNotifier(outages, (resource) => resource.state);
  const chosenDays = useNotifier(outages, (resource) => resource.days);
  // Until the resource is ready, the statistics that came with the details stand in, and those may
  // be missing too.
  const stats = state.kind === 'ready' ? state.value : details.availabilityStats;
  const isLoading = outages.isLoading;
  // A running load is never reported as failed. Afterwards, missing statistics count as a failure,
  // and so does a failure recorded in the state even when older figures are still there. The 'in'
  // test is needed because not each kind of state has a failure field.
  const hasFailed = !isLoading && (!stats || ('failure' in state && state.failure !== null));
  // Figures that stay after a failure keep the label of their own period.
  return { stats, isLoading, hasFailed, chosenDays, days: stats?.periodDays ?? chosenDays };
}

/**
 * Old figures stay visible under the veil during a load, and a missing one shows the placeholder.
 * This section gives no error message of its own; OutageSection does that for the statistics they
 * share.
 */
export function ReliabilitySection(props: BlockProps) {
  const { t, i18n } = useTranslation();
  const { stats, isLoading, days } = useShownStats(props);
  // Without statistics the tiles are grey, and without incidents they are green whatever tone was
  // passed. With 3 incidents the longest downtime turns red and the MTBF tile indigo.
  const toneOf = (troubled: string) =>
    !stats ? TONES.grey : stats.totalIncidents > 0 ? troubled : TONES.green;
  // The check mark needs a count of exactly 0, so statistics that have not arrived do not pass for
  // a clean record. The placeholder is chosen with ?? and not ||, which keeps a count of 0 visible
  // as a figure.
  return (
    <Section title={t('monitoring.reliability')}>
      <div className={styles.veiled} aria-busy={isLoading}>
        <RemoteStop>
          <TileGrid>
            <MonitoringStatCard
              glyph={stats?.totalIncidents === 0 ? 'checkCircle' : 'warning'}
              tone={toneOf(TONES.amber)}
              label={t('monitoring.incidents')}
              value={stats?.totalIncidents ?? NO_VALUE}
              badge={<Pill tone={TONES.indigo}>{formatDays(days, i18n.language)}</Pill>}
            />
            <MonitoringStatCard
              glyph="time"
              tone={toneOf(TONES.amber)}
              label={t('monitoring.avgDuration')}
              value={stats?.avgDowntimeDuration ?? NO_VALUE}
            />
            <MonitoringStatCard
              glyph="pending"
              tone={toneOf(TONES.red)}
              label={t('monitoring.maxDowntime')}
              value={stats?.longestDowntime ?? NO_VALUE}
            />
            <MonitoringStatCard
              glyph="autoRefresh"
              tone={toneOf(TONES.indigo)}
              label="MTBF"
              value={stats?.mtbf ?? NO_VALUE}
            />
          </TileGrid>
        </RemoteStop>
        {isLoading && (
          <div className={styles.veil}>
            <Spinner colour={TONES.indigo} />
          </div>
        )}
      </div>
    </Section>
  );
}

export function UptimeSection({ monitor: { uptime }, details }: BlockProps) {
  const { t } = useTranslation();
  const state = useNotifier(uptime, (resource) => resource.state);
  const days = useNotifier(uptime, (resource) => resource.days);
  // Idle counts as loading, because otherwise the error note would appear before the first request
  // has even begun.
  const isLoading = uptime.isLoading || state.kind === 'idle';
  // This is stricter than useShownStats: after a failure the old history is dropped and the retry
  // note takes its place.
  const history = state.kind === 'ready' && !state.failure ? state.value : null;
  // A loaded history gives the bars. While loading, a playlist still in validation gets an
  // explanation instead of a spinner. Neither loading nor having a history means failure, and the
  // retry refreshes the resource without choosing another period.
  return (
    <Section
      title={t('monitoring.uptimeLast7Days')}
      trailing={<PeriodSelector days={days} onSelect={(period) => uptime.choose(period)} />}
    >
      {isLoading || history ? (
        <MonitoringCard className={styles.uptime}>
          {history && !isLoading ? (
            <StatusHistoryBars history={history} />
          ) : isInValidation(details) ? (
            <Notice icon="pending" text={t('monitoring.statusValidating')} />
          ) : (
            <Notice icon={<Spinner colour={TONES.indigo} />} />
          )}
        </MonitoringCard>
      ) : (
        <LoadingErrorNote onRetry={() => uptime.refresh()} />
      )}
    </Section>
  );
}

export function OutageSection({ shownCount, ...props }: BlockProps & { shownCount: number }) {
  const { t } = useTranslation();
  const screen = useScreen();
  const { outages } = props.monitor;
  const { stats, hasFailed, chosenDays, days } = useShownStats(props);
  // An empty list can mean that there were no outages or that there are no statistics, so the
  // markup below tests stats as well before it claims a stable service.
  const items = stats?.downtimesList ?? [];
  const { formatDateLocalized } = useFormats();
  // The day subtracted below allows for a start just short of the full period. With days at 30 the
  // limit is 29 days: a check begun 3 days ago names its start date, one begun 29.5 days ago gets
  // the text for the whole period.
  const since = stats?.checkedSince ? new Date(stats.checkedSince) : null;
  // A playlist that was added lately has not been checked for the whole period.
  const stableText =
    since && Date.now() - since.getTime() < (days - 1) * DAY_MS
      ? t('monitoring.stableServiceSince', { time: formatDateLocalized('EEE d MMM, HH:mm', since) })
      : t('monitoring.stableServiceDays', { days });
  // The rows are handed over at the moment of the tap, so an open sheet keeps that list even if
  // the section behind it changes period.
  const showAll = () =>
    void showAdaptiveSheet(
      screen,
      <SheetPanel title={`${t('monitoring.allOutages')} (${items.length})`}>
        <OutageRows items={items} />
      </SheetPanel>,
      { maxWidth: 560 },
    );
  // When a load fails and no outages are known, the retry note stands alone, since a green card
  // would claim a stability that was not confirmed. Known outages stay visible below the note.
  // With 5 outages and a shownCount of 2, two rows appear, the button counts 3 more and the sheet
  // lists 5.
  return (
    <Section
      title={t('monitoring.outageHistory')}
      trailing={<PeriodSelector days={chosenDays} onSelect={(period) => outages.choose(period)} />}
    >
      {hasFailed && <LoadingErrorNote onRetry={() => outages.refresh()} />}
      {stats && (items.length > 0 || !hasFailed) && (
        <MonitoringCard tone={items.length > 0 ? TONES.red : TONES.green} className={styles.fill}>
          <CardHeading glyph="history" title={t('monitoring.lastNDays', { days })}>
            <Pill>{items.length}</Pill>
          </CardHeading>
          {items.length === 0 && (
            <MonitoringCard variant="tinted">
              <Notice
                icon="checkCircle"
                tone={TONES.green}
                text={t('monitoring.noOutageDetected')}
                detail={stableText}
              />
            </MonitoringCard>
          )}
          <OutageRows items={items.slice(0, shownCount)} />
          {items.length > shownCount && (
            <div className={styles.centred}>
              <SeeAllButton
                label={t('monitoring.seeMore', { count: items.length - shownCount })}
                onTap={showAll}
              />
            </div>
          )}
        </MonitoringCard>
      )}
    </Section>
  );
}

/**
 * The position serves as the key, which is enough because the rows hold no state of their own.
 */
const OutageRows = ({ items }: { items: readonly DowntimeItem[] }) =>
  items.map((item, index) => <OutageRow key={index} item={item} />);

function OutageRow({ item }: { item: DowntimeItem }) {
  const { t } = useTranslation();
  const { label, tone } = outageImpact(item);
  // The time range is passed to isolate as one piece, start and end together, apart from the date
  // and the duration. An empty reason falls back to the label for unknown.
  const { date, startTime, endTime, duration, reason } = item;
  return (
    <MonitoringCard variant="tinted" tone={tone} className={styles.row}>
      <CardHeading
        glyph="warning"
        title={reason || t('common.unknown')}
        subtitle={`${date} · ${isolate(`${startTime} - ${endTime}`)} · ${duration}`}
      >
        <Pill>{t(label)}</Pill>
      </CardHeading>
    </MonitoringCard>
  );
}
