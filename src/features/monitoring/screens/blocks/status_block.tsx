/*
 * Shows the present state of a playlist: its status, three key metrics and how stable it has been.
 * The narrow block and the wide header share the title and the metrics but differ in their frame,
 * and the stability card is exported so that it can also be placed on its own. An account override
 * takes precedence over the measured status in the title, and in the narrow block it also decides
 * the background. Everything is derived from the details on each render, with no state kept here.
 */
import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { DetailedPlaylist } from '../../records/detailed_playlist.ts';
import { Bar, CardHeading, MonitoringCard, Pill, Section } from '../cards.tsx';
import { NO_VALUE } from '../formats.ts';
import {
  accountOverride,
  lastDowntimeText,
  monitoringStatusColor,
  monitoringStatusLabel,
  pausedNotice,
  stabilityHeadline,
  stabilityLabel,
} from '../status_rules.ts';
import { TONES } from '../tones.ts';
import styles from './status_block.module.css';

interface Props {
  details: DetailedPlaylist;
}

/**
 * Indexed by details.status, so a new status needs an entry here. The entries 'expired' and
 * 'blocked' are also chosen by the account override.
 */
const GRADIENTS = {
  online: 'linear-gradient(#10b981, #047857 60%)',
  offline: 'linear-gradient(135deg, #ef4444, #991b1b)',
  warning: 'linear-gradient(135deg, #d97706, #92400e)',
  pending: 'linear-gradient(135deg, #3b82f6, #1e40af)',
  maintenance: 'linear-gradient(135deg, #8b5cf6, #5b21b6)',
  validating: 'linear-gradient(135deg, #0ea5e9, #075985)',
  expired: 'linear-gradient(135deg, #6b7280, #374151)',
  blocked: 'linear-gradient(135deg, #991b1b, #450a0a)',
};
/**
 * Indexed by the trend that stabilityHeadline returns. The const assertion keeps labels and glyphs
 * literal, as t() and Pill expect.
 */
const TRENDS = {
  improving: { label: 'monitoring.trendImproving', glyph: 'improving', tone: TONES.green },
  worsening: { label: 'monitoring.trendWorsening', glyph: 'worsening', tone: TONES.red },
  stable: { label: 'monitoring.trendStable', glyph: 'unchanged', tone: TONES.indigo },
} as const;

/** The provider's state at a glance, for the narrow layout. */
export function MonitoringStatusBlock({ details }: Props) {
  const { t } = useTranslation();
  const override = accountOverride(details);
  const stability = stabilityLabel(details.health);
  // The override wins over the status: a playlist that is online but whose override has isExpired
  // set gets 'expired', and another override gets 'blocked'. The status is used when there is no
  // override.
  const gradient = GRADIENTS[override ? (override.isExpired ? 'expired' : 'blocked') : details.status];
  // The bar stays at 0 when there is no stability label, even if health carries a score, so that
  // it never contradicts the placeholder text above it. Its tone is a gradient and not a colour,
  // so the style of the bar must use it as a background.
  return (
    <>
      <div className={styles.status} style={{ background: gradient }}>
        <div className={styles.top}>
          <StatusTitle details={details} caption={t('monitoring.status')} />
          {override && <AppIcon glyph={override.glyph} size={48} className={styles.overrideIcon} />}
        </div>
        <div className={styles.panel}>
          <StatusMetrics details={details} />
          <p className={styles.stability}>
            {t('monitoring.stability')} <b>{stability ? t(stability) : NO_VALUE}</b>
          </p>
          <Bar
            percent={stability ? (details.health?.stability.score ?? 0) : 0}
            tone={`linear-gradient(90deg, ${TONES.green}, ${TONES.indigo})`}
          />
        </div>
      </div>
      <Section title={t('monitoring.streamHealth')}>
        <StabilityCard details={details} />
      </Section>
    </>
  );
}

/**
 * Leaves out the stability card that the narrow block includes, so a wide page has to place
 * StabilityCard itself.
 */
export function WideStatusHeader({ details }: Props) {
  const { t } = useTranslation();
  return (
    <div className={styles.wide} style={{ '--tone': monitoringStatusColor(details.status) }}>
      <StatusTitle details={details} caption={t('monitoring.statusHeader')} />
      <StatusMetrics details={details} />
    </div>
  );
}

function StatusTitle({ details, caption }: Props & { caption: string }) {
  const { t } = useTranslation();
  const override = accountOverride(details);
  const notice = pausedNotice(details);
  // The status role makes screen readers announce a change of the text. The empty string sets the
  // data-long attribute for override labels, and undefined removes it. The pill for a pause is
  // independent of the override, so both can appear.
  return (
    <div className={styles.title}>
      <small>{caption}</small>
      <strong role="status" data-long={override ? '' : undefined}>
        {override ? t(override.label) : monitoringStatusLabel(t, details.status)}
      </strong>
      {notice && (
        <Pill tone="#fff" glyph={notice.glyph}>
          {t(notice.label)}
        </Pill>
      )}
    </div>
  );
}

function StatusMetrics({ details: { health, networkMetrics, responseTime, qualityScore } }: Props) {
  const { t } = useTranslation();
  const { formatDecimal } = useFormats();
  // A missing value must be undefined here, not null, because the unit below is hidden by a test
  // against undefined. That is why a ping of 0 or null is turned into undefined. With a
  // responseTime of 0 and a ping of 45 the middle entry reads 45 ms under the ping label; with
  // both at 0 it shows the placeholder without a unit.
  const metrics = [
    [t('monitoring.uptime'), health ? formatDecimal(health.uptime) : undefined, '%'],
    // What a viewer waits for. A ping only says how far away the server is.
    responseTime
      ? [t('channelHealth.latency'), responseTime, 'ms']
      : [t('monitoring.ping'), networkMetrics?.pingMs || undefined, 'ms'],
    [t('monitoring.score'), formatDecimal(qualityScore), '/10'],
  ] as const;
  // The unit is the React key, which works as long as the three units differ. The fixed direction
  // keeps the number ahead of its unit in right-to-left languages.
  return (
    <dl className={styles.metrics}>
      {metrics.map(([label, value, unit]) => (
        <div key={unit}>
          <dt>{label}</dt>
          <dd dir="ltr">
            {value ?? NO_VALUE}
            {value !== undefined && <small>{unit}</small>}
          </dd>
        </div>
      ))}
    </dl>
  );
}

export function StabilityCard({ details }: Props) {
  const { t } = useTranslation();
  const { health } = details;
  const { title, detail, glyph, tone, trend } = stabilityHeadline(t, details);
  const stability = stabilityLabel(health);
  // Without health data the card shrinks to its heading, which stabilityHeadline can supply from
  // the details alone. The trend pill appears only when that headline names a trend.
  return (
    <MonitoringCard tone={tone}>
      <CardHeading glyph={glyph} title={title} subtitle={detail}>
        {trend && (
          <Pill tone={TRENDS[trend].tone} glyph={TRENDS[trend].glyph}>
            {t(TRENDS[trend].label)}
          </Pill>
        )}
      </CardHeading>
      {health && (
        <>
          <hr />
          <ul className={styles.lines}>
            <li>
              <AppIcon glyph="history" size={16} />
              {lastDowntimeText(t, health)}
            </li>
            <li>
              <AppIcon glyph="shield" size={16} />
              {`${t('monitoring.stability')} · ${stability ? t(stability) : NO_VALUE}`}
            </li>
          </ul>
        </>
      )}
    </MonitoringCard>
  );
}
