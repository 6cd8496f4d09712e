import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '../../../ui/kit/controls/icon_button.tsx';
import { NetworkImage } from '../../../ui/kit/images/network_image.tsx';
import { FormTextField } from '../../../ui/kit/input/form_text_field.tsx';
import { lightHaptic } from '../../../ui/kit/motion/haptics.ts';
import { Spinner } from '../../../ui/kit/motion/spinner.tsx';
import { useRoute } from '../../../ui/kit/navigation/route_context.ts';
import { SheetSurface } from '../../../ui/kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '../../../ui/kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '../../../ui/kit/screen_context.ts';
import { AppIcon } from '../../../ui/kit/theme/app_icon.tsx';
import { useNotifier } from '../../../ui/kit/use_notifier.ts';
import type { CountryItem } from '../services/tv_country_service.ts';
import { useSettings } from '../settings_services.ts';
import styles from './country_selector_sheet.module.css';

/** Lets the viewer choose the country of his channels. */
export const showCountrySelector = (screen: ScreenContext) =>
  showAdaptiveSheet(screen, <CountrySelectorSheet />, { maxWidth: 480, heightFactor: 0.7 });

function CountrySelectorSheet() {
  const { t } = useTranslation();
  const { countries } = useSettings();
  const { close } = useRoute();
  const [query, setQuery] = useState('');
  const isLoading = useNotifier(countries, (c) => c.countries).length === 0;
  const countryCode = useNotifier(countries, (c) => c.countryCode);
  useEffect(() => void countries.ensureCountriesLoaded(), [countries]);
  const found = countries.filterCountries(query);
  const select = ({ code }: CountryItem) => {
    lightHaptic();
    close();
    void countries.setTvCountry(code);
  };
  return (
    <SheetSurface label={t('countrySelector.tvCountry')} className={styles.sheet}>
      <header>
        <h2>{t('countrySelector.tvCountry')}</h2>
        <IconButton glyph="close" label={t('common.close')} onPress={() => close()} />
      </header>
      <div className={styles.search}>
        <FormTextField
          value={query}
          onChange={setQuery}
          hint={t('countrySelector.searchCountry')}
          action="done"
        />
      </div>
      {found.length === 0 ? (
        <div className={styles.nothing}>{isLoading ? <Spinner /> : t('countrySelector.nothingFound')}</div>
      ) : (
        // What is found is shown from its beginning.
        <div key={query} className={styles.countries}>
          {found.map((country) => (
            <TvCountryRow
              key={country.code}
              country={country}
              isCurrent={country.code === countryCode}
              isCentred={country.code === countryCode && query === ''}
              onSelect={() => select(country)}
            />
          ))}
        </div>
      )}
    </SheetSurface>
  );
}

const TvCountryRow = ({
  country: { code, name, flagUrl },
  isCurrent,
  isCentred,
  onSelect,
}: {
  country: CountryItem;
  isCurrent: boolean;
  isCentred: boolean;
  onSelect: () => void;
}) => (
  <button type="button" ref={isCentred ? showInMiddle : null} aria-pressed={isCurrent} onClick={onSelect}>
    <NetworkImage
      address={flagUrl}
      width={39}
      height={26}
      className={styles.flag}
      fallback={<AppIcon glyph="report" size={16} />}
    />
    <span className={styles.name}>
      {name}
      <small>{code}</small>
    </span>
    {isCurrent && <AppIcon glyph="checkCircle" size={22} colour="var(--light-accent-colour)" />}
  </button>
);

/** Moves the list alone: `scrollIntoView` would also pull at the sheet while it slides in. */
function showInMiddle(row: HTMLElement | null) {
  const list = row?.parentElement;
  if (list) list.scrollTop = row.offsetTop - (list.clientHeight - row.offsetHeight) / 2;
}
