/*
 * Lists the countries as a single choice and saves the one tapped. Both the list and the mark are
 * read from the countries store through useNotifier, so the screen keeps no copy of its own and
 * follows the store when loading or saving changes it.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { usePreferences } from '#features/preferences';
import { ChoiceRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';

/** The country whose channels the agenda names. */
export function TvCountryScreen() {
  const { t } = useTranslation();
  const { countries } = usePreferences();
  const screen = useScreen();
  const list = useNotifier(countries, (store) => store.countries);
  const chosen = useNotifier(countries, (store) => store.countryCode);
  // Asks for the list when the screen opens; the rows appear once the store has them.
  useEffect(() => void countries.ensureCountriesLoaded(), [countries]);

  // A failed save is reported by a falsy result, which becomes an error toast. The mark is left to
  // the store.
  async function choose(code: string) {
    if (!(await countries.setTvCountry(code))) showErrorToast(screen, t('settings.tv.playlist.actionError'));
  }

  return (
    <RowPage>
      <p>{t('tvV2.settings.playback.countryHelp')}</p>
      <RowGroup isChoice>
        {list.map(({ code, name, flagUrl }) => (
          <ChoiceRow
            key={code}
            icon={
              <NetworkImage
                address={flagUrl}
                width={28}
                height={21}
                fallback={<AppIcon glyph="language" />}
              />
            }
            label={name}
            chosen={code === chosen}
            onChoose={() => void choose(code)}
          />
        ))}
      </RowGroup>
    </RowPage>
  );
}
