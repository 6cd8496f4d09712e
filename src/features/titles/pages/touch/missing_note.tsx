/*
 * Picks the line of text that fits the availability of a title that cannot play, and adds the
 * estimated arrival where it applies.
 */
import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { TmdbTitlePage } from '../../data/use_tmdb_title.ts';

const TEXTS = {
  loading: 'checkingPlaylist',
  streamless: 'streamUnavailable',
  missing: 'notAvailableInPlaylist',
  unknown: 'notFoundInPlaylist',
} as const;

/** Says why the title cannot be watched, and until when. */
export function MissingNote({
  page: { facts, availability },
  isReminderOn,
}: {
  page: TmdbTitlePage;
  isReminderOn: boolean;
}) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const { estimatedArrival } = facts;
  // Leaves just the four keys of `TEXTS`, which the lookup below needs for its types. A reminder
  // that is on replaces the text in all four cases, while the date is added for `missing` alone.
  if (availability === 'playable' || availability === 'failed' || availability === 'notFound') return null;
  return (
    <>
      {availability === 'loading' ? <Spinner size={16} /> : <AppIcon glyph="information" size={16} />}
      <span>
        {t(`mediaDetail.${isReminderOn ? 'remindOn' : TEXTS[availability]}`)}
        {availability === 'missing' &&
          !!estimatedArrival &&
          ` ${t('mediaDetail.estimatedArrival')} ~${formatDateLocalized('yMMMMd', new Date(estimatedArrival))}`}
      </span>
    </>
  );
}
