/*
 * Shows the application's version in a single row, with a note that holds an optional hint and the
 * TMDB attribution.
 */
import { useTranslation } from 'react-i18next';
import { usePlaylists } from '#features/playlists';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useNotifier } from '#kit/use_notifier.ts';

export function AboutPanel() {
  const { t } = useTranslation();
  // Drops everything from the first plus sign on: "2.4.1+87" becomes "2.4.1". A version that is
  // not known stays undefined.
  const version = useKit().device.appVersionString?.split('+')[0];
  // The last part of a translation key under `common.`. When it is empty or missing, its paragraph
  // is left out.
  const filmKeyHint = useNotifier(usePlaylists().playlists, (playlists) => playlists.filmKeyHint);
  return (
    <RowPage>
      <RowGroup
        note={
          <>
            {filmKeyHint && (
              <p>
                {t(`common.${filmKeyHint}`)}
                <br />
                <br />
              </p>
            )}
            {t('common.tmdbAttribution')}
          </>
        }
      >
        <OptionRow icon="update" iconColour="#64748b" label={t('common.version')} value={version} />
      </RowGroup>
    </RowPage>
  );
}
