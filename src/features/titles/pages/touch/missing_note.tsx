import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { TmdbTitlePage } from '../../data/use_tmdb_title.ts';

const TEXTS = {
  checking: 'checkingPlaylist',
  // The backend can know that a title is there without knowing a stream that plays it.
  available: 'streamUnavailable',
  // Nobody has read the whole playlist, as with most portals.
  pending: 'notFoundInPlaylist',
  expected: 'notAvailableInPlaylist',
  unavailable: 'notAvailableInPlaylist',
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
  return (
    <>
      {availability === 'checking' ? <Spinner size={16} /> : <AppIcon glyph="information" size={16} />}
      <span>
        {t(`mediaDetail.${isReminderOn ? 'remindOn' : TEXTS[availability]}`)}
        {!!estimatedArrival &&
          ` ${t('mediaDetail.estimatedArrival')} ~${formatDateLocalized('yMMMMd', new Date(estimatedArrival))}`}
      </span>
    </>
  );
}
