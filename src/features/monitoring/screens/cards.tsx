/*
 * Provides the building blocks from which the monitoring screens are put together: surfaces,
 * headings, tiles, pills, selectors and messages. Colour travels through the CSS variable --tone,
 * which a component sets on its own element and which nested parts inherit unless they set
 * another. Taps on tiles and chips go through PressableSurface. The components keep no state, so
 * selection and data belong to the caller.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './cards.module.css';
import { clampPercent, formatCompactCount, formatDays } from './formats.ts';
import { TONES } from './tones.ts';

/** The surface of all monitoring cards. Its `tone` colours the icon boxes, pills and bars inside it. */
export const MonitoringCard = ({
  tone,
  variant = 'elevated',
  isDimmed,
  className = '',
  children,
}: {
  /**
   * React leaves out a style that is undefined, so a card without a tone inherits the one around
   * it.
   */
  tone?: string | undefined;
  variant?: 'elevated' | 'outlined' | 'tinted';
  /** For a feature that this type of playlist lacks. */
  isDimmed?: boolean;
  /**
   * The default also covers an explicit undefined, which would otherwise end up as a word in the
   * class attribute.
   */
  className?: string | undefined;
  children: ReactNode;
}) => (
  <div
    className={`${styles.card} ${className}`}
    data-variant={variant}
    data-dimmed={isDimmed || undefined}
    style={{ '--tone': tone }}
  >
    {children}
  </div>
);

/**
 * Usually left without a tone by the components here, so that it takes the colour of the card or
 * heading around it.
 */
export const IconBox = ({ glyph, tone }: { glyph: Glyph; tone?: string | undefined }) => (
  <span className={styles.iconBox} style={{ '--tone': tone }}>
    <AppIcon glyph={glyph} size={20} />
  </span>
);

export const Pill = ({ tone, glyph, children }: { tone?: string; glyph?: Glyph; children: ReactNode }) => (
  <span className={styles.pill} style={{ '--tone': tone }}>
    {glyph && <AppIcon glyph={glyph} size={14} />}
    {children}
  </span>
);

/**
 * The percentage goes through clampPercent before it becomes a width, so callers can pass a raw
 * score. The tone is handed to CSS untouched and may therefore be a gradient.
 */
export const Bar = ({ percent, tone }: { percent: number; tone?: string }) => (
  <span className={styles.bar} style={{ '--tone': tone }}>
    <i style={{ width: `${clampPercent(percent)}%` }} />
  </span>
);

/** An icon, a title with an optional line below it, and whatever stands at the end. */
export const CardHeading = ({
  glyph,
  tone,
  title,
  subtitle,
  children,
}: {
  glyph: Glyph;
  /**
   * Set on the whole heading, so it reaches the icon box as well as pills passed as children.
   */
  tone?: string | undefined;
  title: string;
  subtitle?: string | undefined;
  children?: ReactNode;
}) => (
  <div className={styles.heading} style={{ '--tone': tone }}>
    <IconBox glyph={glyph} />
    <div>
      <h3>{title}</h3>
      {subtitle && <p>{subtitle}</p>}
    </div>
    {children}
  </div>
);

/** A titled part of a page. `trailing` stands at the end of the title's line. */
export const Section = ({
  title,
  glyph,
  trailing,
  children,
}: {
  /**
   * Doubles as the accessible name of the section, so it has to make sense when read alone.
   */
  title: string;
  glyph?: Glyph;
  trailing?: ReactNode;
  children: ReactNode;
}) => (
  <section className={styles.section} aria-label={title}>
    <header>
      {glyph && <AppIcon glyph={glyph} size={16} />}
      <h2>{title}</h2>
      {trailing}
    </header>
    {children}
  </section>
);

/**
 * PressableSurface takes a function as its child, hence the wrapper around children that are
 * ready-made.
 */
export const Tappable = ({
  onTap,
  pressed,
  children,
}: {
  onTap: () => void;
  pressed?: boolean;
  children: ReactNode;
}) => (
  <PressableSurface shape="list" showRing onTap={onTap} pressed={pressed}>
    {() => children}
  </PressableSurface>
);

/** Pointing at one tile dims the others. */
export const TileGrid = ({ isPaired, children }: { isPaired?: boolean; children: ReactNode }) => (
  <div className={styles.tiles} data-paired={isPaired || undefined}>
    {children}
  </div>
);

export function MonitoringStatCard({
  glyph,
  tone,
  label,
  value,
  unit,
  badge,
  onTap,
}: {
  glyph: Glyph;
  tone: string;
  label: string;
  /**
   * Sits in a bdi element so that its text direction cannot disturb the unit next to it. A value
   * of 0 is displayed, because it is not tested for truth.
   */
  value: ReactNode;
  unit?: string | undefined;
  badge?: ReactNode;
  /**
   * Decides two things together: the hint about details inside the card and the pressable surface
   * around it. Without it the card is plain content and offers nothing to press.
   */
  onTap?: () => void;
}) {
  const { t } = useTranslation();
  const card = (
    <MonitoringCard variant="outlined" tone={tone} className={styles.stat}>
      <div>
        <IconBox glyph={glyph} />
        {badge}
      </div>
      <p>{label}</p>
      <strong>
        <bdi>{value}</bdi>
        {unit && <small className={styles.unit}>{unit}</small>}
      </strong>
      {onTap && <small>{t('monitoring.viewDetails')}</small>}
    </MonitoringCard>
  );
  return onTap ? <Tappable onTap={onTap}>{card}</Tappable> : card;
}

/** How a count has changed. Nothing is shown when it has not. */
export const TrendChip = ({ delta = 0 }: { delta: number | undefined }) =>
  delta !== 0 && (
    <Pill tone={delta > 0 ? TONES.green : TONES.red} glyph={delta > 0 ? 'improving' : 'worsening'}>
      <bdi dir="ltr">{(delta > 0 ? '+' : '-') + formatCompactCount(Math.abs(delta))}</bdi>
    </Pill>
  );

/**
 * The chips offer 7 and 30 days. With another value in days neither is marked as selected, and the
 * selection moves only when the caller passes new days back.
 */
export function PeriodSelector({ days, onSelect }: { days: number; onSelect: (days: number) => unknown }) {
  const { language } = useTranslation().i18n;
  return (
    <div className={styles.periods}>
      {[7, 30].map((period) => (
        <Chip key={period} isSelected={period === days} onTap={() => onSelect(period)}>
          {formatDays(period, language)}
        </Chip>
      ))}
    </div>
  );
}

export const Chip = ({
  isSelected,
  onTap,
  children,
}: {
  isSelected: boolean;
  /**
   * The result is ignored, and the unknown return type lets callers pass functions that return
   * something, such as a resource's choose.
   */
  onTap: () => unknown;
  children: ReactNode;
}) => (
  <PressableSurface
    cornerRadius={9}
    pressed={isSelected}
    onTap={() => {
      // The haptic comes first, so the touch is answered before the handler starts its work. It
      // also fires on a chip that is already selected.
      selectionHaptic();
      onTap();
    }}
  >
    {() => (
      <span className={styles.chip} data-selected={isSelected || undefined}>
        {children}
      </span>
    )}
  </PressableSurface>
);

/** A centred message in place of content: loading, empty or failed. */
export const Notice = ({
  icon,
  text,
  detail,
  tone,
  children,
}: {
  /**
   * A string is read as a glyph name and anything else is rendered as it is, such as a spinner.
   * Strings are excluded from the node type so that plain text cannot be mistaken for a glyph.
   */
  icon: Glyph | Exclude<ReactNode, string>;
  text?: string;
  detail?: string;
  /**
   * Becomes the text colour itself and not --tone, so it colours the texts along with the icon.
   */
  tone?: string;
  children?: ReactNode;
}) => (
  <div className={styles.notice} style={{ color: tone }}>
    {typeof icon === 'string' ? <AppIcon glyph={icon as Glyph} size={30} /> : icon}
    {text && <p>{text}</p>}
    {detail && <small>{detail}</small>}
    {children}
  </div>
);

/** One line that says that a request failed while the rest of the page stays. */
export function LoadingErrorNote({ onRetry }: { onRetry: () => unknown }) {
  const { t } = useTranslation();
  // The alert role has screen readers announce the message when it appears. The void operator
  // discards what onRetry returns, so a retry that fails has to report that through its own state.
  return (
    <MonitoringCard variant="tinted" tone={TONES.alarm} className={styles.errorNote}>
      <AppIcon glyph="error" size={20} colour={TONES.alarm} />
      <p role="alert">{t('monitoring.loadingError')}</p>
      <ActionButton variant="text" label={t('monitoring.retry')} onPress={() => void onRetry()} />
    </MonitoringCard>
  );
}
