/*
 * Draws the cards that sum up channel health, from the history with its bars to the totals above a
 * list of scan results. They take records that are already read and hold no state of their own;
 * taps go to the caller. The wide and the narrow scan card share ScanTotal for the heading and
 * status bar. They differ below it, with a legend in one and tiles plus resolution counts in the
 * other, and in whether a cached result is marked.
 */
import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import {
  CHANNEL_STATUSES,
  type ChannelScanResult,
  type HealthHistory,
  type HealthHistorySummary,
  type HealthSnapshot,
  type StatusCounts,
} from '../services/records.ts';
import styles from './cards.module.css';
import { formatScanDuration, percentOf, STATUS_COLOURS, scoreColour } from './formats.ts';
import { IconSquare, Pill, QualityChip, ScorePill, StatusBar, StatusLegend } from './marks.tsx';
import { useCategoryName } from './use_category_name.ts';

/**
 * The summary is a prop of its own because it can be null inside a history, and the caller must
 * rule that out first. The trend picks both the icon and its colour: 'improving' takes the colour
 * of 'up', 'degrading' that of 'down', and any other text counts as unchanged.
 */
export function HealthHistoryCard({
  history: { snapshots, days },
  summary,
}: {
  history: HealthHistory;
  summary: HealthHistorySummary;
}) {
  const { t } = useTranslation();
  const categoryName = useCategoryName();
  const { formatDateLocalized } = useFormats();
  const { totalChannels, avgHealthScore, worstCategory, trend } = summary;
  // Positions of the snapshots that get a date under the bars; the word for "now" closes the axis.
  // Nine snapshots label 0 and 4, four label only 0. Position 0 is read in either case, so the
  // card needs a history with at least one snapshot.
  const labelled = snapshots.length >= 5 ? [0, snapshots.length >> 1] : [0];
  return (
    <section className={styles.card}>
      <div className={styles.heading}>
        <IconSquare glyph="channelHealth" />
        <span className={styles.text}>
          <strong>{t('channelHealth.healthOverview')}</strong>
          <small>{t('channelHealth.daysScans', { days, count: summary.dataPoints })}</small>
        </span>
        <ScorePill percent={summary.currentHealthScore} decimals={1} />
        <AppIcon
          glyph={trend === 'improving' ? 'improving' : trend === 'degrading' ? 'worsening' : 'unchanged'}
          colour={STATUS_COLOURS[trend === 'improving' ? 'up' : trend === 'degrading' ? 'down' : 'unknown']}
          size={18}
        />
      </div>
      <HealthHistoryBars snapshots={snapshots} />
      <div className={styles.axis}>
        {labelled.map((at) => (
          <small key={at}>{formatDateLocalized('d MMM', new Date(snapshots[at]!.scannedAt))}</small>
        ))}
        <small>{t('channelHealth.now')}</small>
      </div>
      <div className={styles.figures}>
        <span>
          <strong>{totalChannels < 1000 ? totalChannels : `${(totalChannels / 1000).toFixed(1)}k`}</strong>
          <small>{t('channelHealth.channels')}</small>
        </span>
        <span>
          <strong style={{ color: scoreColour(avgHealthScore) }}>{avgHealthScore.toFixed(1)}%</strong>
          <small>{t('channelHealth.avgUptime')}</small>
        </span>
        <span>
          <strong dir="auto" style={{ color: STATUS_COLOURS.down }}>
            {worstCategory === null ? '-' : categoryName(worstCategory)}
          </strong>
          <small>{t('channelHealth.worstCategory')}</small>
        </span>
      </div>
    </section>
  );
}

/**
 * One bar for each snapshot, in the order given. The height is the score held within 0 to 100, so
 * a stray value can't outgrow the row. Older bars are fainter: of ten, the first has opacity 0.7,
 * the sixth 0.7 + 0.3 * 5 / 10 = 0.85, and the last is set to 1. Above 40 snapshots the gap
 * shrinks to leave room for the bars.
 */
const HealthHistoryBars = ({ snapshots }: { snapshots: readonly HealthSnapshot[] }) => (
  <div className={styles.bars} style={{ gap: snapshots.length > 40 ? 0.5 : 1.5 }}>
    {snapshots.map(({ healthScore }, at) => (
      <i
        key={at}
        style={{
          height: `${Math.min(100, Math.max(0, healthScore))}%`,
          background: scoreColour(healthScore),
          opacity: at === snapshots.length - 1 ? 1 : 0.7 + (0.3 * at) / snapshots.length,
        }}
      />
    ))}
  </div>
);

export function GlobalHealthCard({
  summary,
  onTap,
}: {
  summary: StatusCounts & { total: number };
  onTap: () => void;
}) {
  const { t } = useTranslation();
  // Only 'up' counts towards the score: 80 up and 10 slow of 100 give 80. The same figure colours
  // the accent and the icon and fills the pill. The status bar below gets `unknown` overwritten
  // with 0, while the legend receives the real counts.
  const percent = percentOf(summary.up, summary.total);
  return (
    <button
      type="button"
      className={`${styles.card} ${styles.tinted}`}
      style={{ '--accent': scoreColour(percent) }}
      onClick={onTap}
    >
      <span className={styles.heading}>
        <IconSquare glyph="channelHealth" colour={scoreColour(percent)} />
        <span className={styles.text}>
          <strong>{t('channelHealth.globalHealth')}</strong>
          <small>{t('channelHealth.channelsScanned', { count: summary.total })}</small>
        </span>
        <ScorePill percent={percent} />
        <AppIcon glyph="chevronRight" size={20} colour="var(--muted-text-colour)" />
      </span>
      <StatusBar counts={{ ...summary, unknown: 0 }} />
      <StatusLegend counts={summary}>
        <b className={styles.link}>{t('channelHealth.viewAll')}</b>
      </StatusLegend>
    </button>
  );
}

/**
 * Holds no figures, so it takes the general accent colour where the global card uses the colour of
 * its score.
 */
export function QuickOverviewCard({ onTap }: { onTap: () => void }) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      className={`${styles.card} ${styles.tinted}`}
      style={{ '--accent': 'var(--accent-colour)' }}
      onClick={onTap}
    >
      <span className={styles.heading}>
        <IconSquare glyph="speed" />
        <span className={styles.text}>
          <strong>{t('channelHealth.quickOverview')}</strong>
          <small>{t('channelHealth.quickOverviewDesc')}</small>
        </span>
        <IconSquare glyph="forward" />
      </span>
    </button>
  );
}

/**
 * `showsCached` puts the cached mark in the place of the score, so the two never appear together.
 * The wide card passes false and shows the score even for a cached result. The whole result can go
 * to the status bar because it carries the four counts under their status names.
 */
function ScanTotal({ result, showsCached }: { result: ChannelScanResult; showsCached: boolean }) {
  const { t } = useTranslation();
  return (
    <>
      <div className={styles.heading}>
        <b className={styles.total}>{result.total}</b>
        <span className={styles.text}>
          <strong>{t('channelHealth.channels')}</strong>
          <small>{t('channelHealth.scannedIn', { duration: formatScanDuration(result.durationMs) })}</small>
        </span>
        {showsCached ? (
          <Pill colour="var(--pending-colour)">
            <AppIcon glyph="cached" size={14} />
            {t('channelHealth.cached')}
          </Pill>
        ) : (
          <ScorePill percent={percentOf(result.up, result.total)} />
        )}
      </div>
      <StatusBar counts={result} />
    </>
  );
}

/** The summary of a scan in the wide layout. */
export const ScanOverviewCard = ({ result }: { result: ChannelScanResult }) => (
  <section className={styles.card}>
    <ScanTotal result={result} showsCached={false} />
    <StatusLegend counts={result} />
  </section>
);

/**
 * The tiles follow the order of CHANNEL_STATUSES, and 'unknown' gets one only when it has
 * channels. A status serves as the key of the count, of the colour and of the translation, so a
 * new status needs all three.
 */
export function ScanSummaryCard({ result }: { result: ChannelScanResult }) {
  const { t } = useTranslation();
  // Fixes the order of the chips and drops labels that are absent or counted as 0. Counts of HD 12
  // and SD 0 leave only 'HD'; a label outside these four is not shown.
  const resolutions = ['4K', 'FHD', 'HD', 'SD'].filter((label) => result.resolutionCounts.get(label));
  return (
    <section className={styles.card}>
      <ScanTotal result={result} showsCached={result.fromCache} />
      <div className={styles.tiles}>
        {CHANNEL_STATUSES.filter((status) => status !== 'unknown' || result.unknown > 0).map((status) => (
          <span key={status} style={{ '--accent': STATUS_COLOURS[status] }}>
            <b>{result[status]}</b>
            {t(`channelHealth.${status}`)}
          </span>
        ))}
      </div>
      {resolutions.length > 0 && (
        <div className={styles.line}>
          <AppIcon glyph="quality" size={16} colour="var(--muted-text-colour)" />
          {resolutions.map((label) => (
            <span key={label} className={styles.line}>
              <QualityChip label={label} />
              <small>{result.resolutionCounts.get(label)}</small>
            </span>
          ))}
        </div>
      )}
    </section>
  );
}
