/*
 * Draws a small status pill that says whether a title can be found in the playlist, with its
 * wording and icon depending on the variant.
 */
import { useTranslation } from 'react-i18next';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { Availability } from '../data/title_view.ts';
import styles from './availability_chip.module.css';

/**
 * There is no glyph for "checking", because that status shows a spinner instead.
 */
const GLYPHS = {
  available: 'check',
  expected: 'expected',
  unavailable: 'close',
  pending: 'pending',
} as const;

/** Whether the playlist has the title. `eyebrow` is the tinted form above a title's name. */
export function AvailabilityChip({
  availability,
  estimatedArrival = 0,
  variant = 'chip',
}: {
  availability: Availability;
  /**
   * Milliseconds, as `Date` takes them. Read only when the status is "expected".
   */
  estimatedArrival: number | undefined;
  variant?: 'chip' | 'eyebrow';
}) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const label = () => {
    // The tilde marks the date as an estimate.
    if (availability === 'expected') return `~${formatDateLocalized('d MMM', new Date(estimatedArrival))}`;
    // The chip has a text for each status, so the translation keys must match the status names.
    if (variant === 'chip' || availability === 'checking') return t(`mediaDetail.${availability}`);
    // The eyebrow knows just two answers here: "pending" reads the same as "unavailable", namely
    // not in the playlist.
    return t(availability === 'available' ? 'mediaDetail.availableInPlaylist' : 'mediaDetail.notInPlaylist');
  };
  // The eyebrow carries an icon only beside an expected date.
  const hasIcon = variant === 'chip' || availability === 'expected';
  return (
    <span className={`${styles.pill} ${styles[variant]}`} data-status={availability} role="status">
      {availability === 'checking' ? (
        <Spinner size={14} />
      ) : (
        hasIcon && <AppIcon glyph={GLYPHS[availability]} size={tvScaled(14)} />
      )}
      {label()}
    </span>
  );
}
