/*
 * Supplies the shared building blocks of the touch pages: the scrolling frame with its back
 * button, the error message, titled sections, the availability badge and the list row. The frame
 * publishes its accent as a CSS variable, so children pick up the colour without a prop. The parts
 * keep no state of their own; the badge and the width test read theirs from hooks.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { FilmographyCredit } from '#features/metadata';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { FloatingBackButton } from '#kit/controls/floating_back_button.tsx';
import { useWindowSize } from '#kit/layout/window_size.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useIsAtHome } from '../../data/use_credits.ts';
import styles from './page_parts.module.css';

/**
 * The one threshold between the two layouts: a window 899 wide is compact and one of 900 is wide.
 * It is a hook, so call it at the top level of a component.
 */
export const useIsWidePage = () => useWindowSize().width >= 900;

/** A page that scrolls under its back button. Styles inside read its colour as `--page-accent`. */
export const ScrollingPage = ({ accent, children }: { accent: string; children: ReactNode }) => (
  <div className={styles.page} style={{ '--page-accent': accent }}>
    <FloatingBackButton />
    <main className={styles.scroller}>
      {/* Covers what scrolls under the button, also without other movements. */}
      <i className={styles.cover} data-moves />
      {children}
    </main>
  </div>
);

/**
 * `role="alert"` lets screen readers announce the text when it appears. All wording comes from the
 * caller, already translated.
 */
export const PageError = ({
  text,
  retryLabel,
  onRetry,
}: {
  text: string;
  retryLabel: string;
  onRetry: () => void;
}) => (
  <div className={styles.error} role="alert">
    <AppIcon glyph="error" size={48} colour="var(--error-colour)" />
    <p>{text}</p>
    <ActionButton variant="primary" label={retryLabel} onPress={onRetry} />
  </div>
);

/**
 * The title serves both as the visible heading and as the accessible name of the section, so it
 * must be plain text.
 */
export const PageSection = ({
  title,
  subtitle,
  children,
}: {
  title: string;
  subtitle?: string;
  children: ReactNode;
}) => (
  <section className={styles.section} aria-label={title}>
    <h2>
      {title}
      {subtitle && <small>{subtitle}</small>}
    </h2>
    {children}
  </section>
);

/** Lies in the upper corner of its positioned parent, unless it is `inline`. */
export function CreditAvailabilityBadge({
  credit,
  inline = false,
}: {
  credit: FilmographyCredit;
  inline?: boolean;
}) {
  // Being at home wins over a running check, so a credit with both shows the check mark and not
  // the spinner. With neither, nothing is drawn, and a missing film gets no mark of its own here.
  const { t } = useTranslation();
  const isAtHome = useIsAtHome()(credit);
  if (!isAtHome && !credit.isChecking) return null;
  return (
    <span
      className={`${styles.badge} ${inline ? '' : styles.corner}`}
      data-at-home={isAtHome || undefined}
      role="img"
      aria-label={t(isAtHome ? 'catalog.available' : 'actorFilmography.checking')}
    >
      {isAtHome ? <AppIcon glyph="check" size={12} /> : <Spinner size={12} stroke={2} />}
    </span>
  );
}

/** A row of a list: a picture, a title with details, and a chevron. */
export const ListRow = ({
  leading,
  title,
  isDimmed = false,
  onTap,
  children,
}: {
  leading: ReactNode;
  title: string;
  isDimmed?: boolean;
  onTap: () => void;
  /**
   * Ends up inside a button, as does `leading`, so neither may contain buttons or links of its
   * own. Dimming fades the title alone and leaves these details at full strength.
   */
  children: ReactNode;
}) => (
  <button type="button" className={styles.row} onClick={onTap}>
    <span className={styles.leading}>{leading}</span>
    <span className={styles.details}>
      <b dir="auto" style={{ opacity: isDimmed ? 0.55 : 1 }}>
        {title}
      </b>
      {children}
    </span>
    <AppIcon glyph="chevronRight" size={20} colour="#ffffff59" />
  </button>
);
