/*
 * Small display pieces that the channel health views share: pills, chips, status bars, logos, a
 * failure banner and a progress notice. They hold no state and draw what their props say. Colours
 * mostly travel as the CSS variable --accent, set inline here and left to the stylesheet to apply,
 * so one class serves every status or score.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ChannelMonogram } from '#features/catalogue';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { ErrorBox } from '#kit/panels/panels.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import type { Failure } from '#platform/contract.ts';
import { channelHealthErrorText, ScanCooldownError } from '../services/channel_health_service.ts';
import {
  CHANNEL_STATUSES,
  type ChannelSearchHit,
  type ChannelStatus,
  type StatusCounts,
} from '../services/records.ts';
import { STATUS_COLOURS, scoreColour, statusColour } from './formats.ts';
import styles from './marks.module.css';

/**
 * The Record type makes the compiler demand a glyph for each status, so adding a status breaks the
 * build here until it has one.
 */
export const STATUS_GLYPHS: Record<ChannelStatus, Glyph> = {
  up: 'check',
  slow: 'pending',
  down: 'close',
  unknown: 'unknown',
};
/**
 * Keys must match the label exactly, case included; any other label gets the grey fallback in
 * QualityChip.
 */
const QUALITY_COLOURS = new Map([
  ['4K', '#c77dd6'],
  ['FHD', '#42a5f5'],
  ['HD', '#06d6a0'],
  ['Atmos', '#ffb627'],
  ['5.1', '#26c6da'],
]);

export const Pill = ({ colour, children }: { colour: string; children: ReactNode }) => (
  <span className={styles.pill} style={{ '--accent': colour }} dir="auto">
    {children}
  </span>
);

/**
 * Tests for null and not for falsiness, so a score of 0 still shows. The colour is chosen before
 * rounding: 92.46 with one decimal reads "92.5%" in the colour for up.
 */
export const ScorePill = ({ percent, decimals = 0 }: { percent: number | null; decimals?: number }) =>
  percent !== null && <Pill colour={scoreColour(percent)}>{percent.toFixed(decimals)}%</Pill>;

export const IconSquare = ({ glyph, colour = 'var(--accent-colour)' }: { glyph: Glyph; colour?: string }) => (
  <span className={styles.square} style={{ '--accent': colour }}>
    <AppIcon glyph={glyph} size={20} />
  </span>
);

/**
 * A null or empty label draws no chip, so callers can pass optional fields straight in.
 */
export const QualityChip = ({ label }: { label: string | null }) =>
  label && (
    <b className={styles.quality} style={{ '--accent': QUALITY_COLOURS.get(label) ?? '#9096b8' }}>
      {label}
    </b>
  );

/** One segment per status, as wide as its count. */
export const StatusBar = ({
  counts,
  isThin = false,
}: {
  /**
   * Statuses may be missing. A missing or zero count gives no segment, and the rest share the
   * width: 6 up, 3 slow and 1 down fill 60, 30 and 10 percent.
   */
  counts: Partial<StatusCounts>;
  isThin?: boolean;
}) => (
  <span className={styles.bar} style={{ height: isThin ? 4 : 8 }}>
    {CHANNEL_STATUSES.map(
      (status) =>
        !!counts[status] && (
          <i key={status} style={{ flex: counts[status], background: STATUS_COLOURS[status] }} />
        ),
    )}
  </span>
);

/**
 * Lists three statuses and leaves out unknown, so the numbers shown can add up to less than the
 * total.
 */
export function StatusLegend({ counts, children }: { counts: StatusCounts; children?: ReactNode }) {
  const { t } = useTranslation();
  return (
    <span className={styles.legend}>
      {(['up', 'slow', 'down'] as const).map((status) => (
        <span key={status}>
          <i style={{ background: STATUS_COLOURS[status] }} />
          {counts[status]} {t(`channelHealth.${status}`)}
        </span>
      ))}
      {children}
    </span>
  );
}

/**
 * The badge needs a status, so a channel without a result has none, while "unknown" gets its own
 * glyph.
 */
export const ChannelLogo = ({
  channel: { name, logoUrl, status },
  size = 40,
}: {
  channel: ChannelSearchHit;
  /**
   * Outer edge in pixels. Image and monogram are both 6 smaller, so the default 40 leaves 34 for
   * them.
   */
  size?: number;
}) => (
  <span className={styles.logo} style={{ width: size, height: size }}>
    <NetworkImage
      address={logoUrl}
      width={size - 6}
      height={size - 6}
      fit="contain"
      fallback={<ChannelMonogram channel={{ name }} width={size - 6} height={size - 6} />}
      loading={null}
    />
    {status && (
      <i style={{ background: statusColour(status) }}>
        <AppIcon glyph={STATUS_GLYPHS[status]} size={10} />
      </i>
    )}
  </span>
);

export function FailureBanner({ failure }: { failure: Failure }) {
  const { t } = useTranslation();
  // Only a cooldown error carries a waiting time. With 45 seconds left the text ends in " (45s)";
  // the number stays as it was when the failure was made, since nothing here counts down.
  const seconds = failure instanceof ScanCooldownError ? failure.cooldownRemainingSeconds : 0;
  return <ErrorBox text={channelHealthErrorText(t, failure) + (seconds > 0 ? ` (${seconds}s)` : '')} />;
}

/**
 * The status role lets screen readers announce the text without moving the focus.
 */
export const Progress = ({ text, note }: { text: string; note?: string | undefined }) => (
  <div className={styles.progress} role="status">
    <Spinner size={32} />
    <p>{text}</p>
    {note && <small>{note}</small>}
  </div>
);
