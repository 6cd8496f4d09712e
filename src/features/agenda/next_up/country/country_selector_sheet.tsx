/*
 * Lists the countries and closes its route with the code of the one tapped, which is the value the
 * opener awaits. The close button closes it with no value, so the opener can tell a dismissal from
 * a choice. The flag component is shared with the button that opens this list.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { usePreferences } from '#features/preferences';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import styles from './country.module.css';

/** Closes with the code of the chosen country. The television's form has no search field. */
export function CountrySelectorSheet() {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { countries } = usePreferences();
  const { close } = useRoute();
  // Marks the current row with a check. The initial focus does not follow it: the first row of the
  // filtered list takes that.
  const current = useNotifier(countries, (store) => store.countryCode);
  // Each keystroke renders again and filters the store's list anew. On television nothing changes
  // the query, because the field is not drawn.
  const [query, setQuery] = useState('');
  const content = (
    <div className={styles.selector}>
      <header>
        <h2>{t('countrySelector.tvCountry')}</h2>
        <IconButton glyph="close" label={t('common.close')} onPress={() => close()} />
      </header>
      {!isTvDevice && (
        <FormTextField
          value={query}
          onChange={setQuery}
          hint={t('countrySelector.searchCountry')}
          action="done"
        />
      )}
      <div className={styles.list}>
        {countries.filterCountries(query).map(({ code, name, flagUrl }, index) => (
          <PressableSurface
            key={code}
            shape="bare"
            cornerRadius={12}
            showRing={false}
            autofocus={index === 0}
            pressed={code === current}
            onTap={() => close(code)}
          >
            {(focused) => (
              <span
                className={styles.row}
                data-focused={focused || undefined}
                data-current={code === current || undefined}
              >
                <CountryFlag address={flagUrl} width={32} />
                <span>
                  {name} <small>{code}</small>
                </span>
                {code === current && <AppIcon glyph="checkCircle" size="1.5em" />}
              </span>
            )}
          </PressableSurface>
        ))}
      </div>
    </div>
  );
  // The television's opener already wraps the content in a dialog of its own, so the surface is
  // added for the other devices alone.
  return isTvDevice ? content : <SheetSurface label={t('countrySelector.tvCountry')}>{content}</SheetSurface>;
}

/**
 * Draws a flag at a fixed ratio of height to width, with a globe-like glyph sized to match when
 * there is no picture.
 */
export function CountryFlag({ address, width }: { address: string | null | undefined; width: number }) {
  // Height and fallback derive from the scaled width, so they grow together. At a scale of 1, a
  // width of 32 gives a height of 24 (23.68 rounded) and a glyph of 17.6.
  const scaled = width * useTvScaleFactor();
  return (
    <NetworkImage
      address={address}
      width={scaled}
      height={Math.round(scaled * 0.74)}
      className={styles.flag}
      fallback={<AppIcon glyph="language" size={scaled * 0.55} colour="#ffffff8a" />}
    />
  );
}
