/*
 * Draws one row per entry of `APP_LANGUAGES` and marks the one whose code equals the active
 * i18next language. No selection is stored here: a tap only asks `appLanguage` to change.
 */
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { ChoiceRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useSettings } from '../settings_services.ts';
import { APP_LANGUAGES } from './app_languages.ts';
import { Flag } from './flag.tsx';

/** A choice applies at once, to the interface and to all later requests. */
export function LanguageScreen() {
  const { appLanguage } = useSettings();
  // `useTranslation` renders this component again after a language change, and that is what moves
  // the mark to the new row.
  const { i18n } = useTranslation();
  return (
    <RowPage>
      <RowGroup isChoice>
        {APP_LANGUAGES.map(({ code, name }) => (
          <ChoiceRow
            key={code}
            icon={<Flag language={code} />}
            label={<span lang={code}>{name}</span>}
            chosen={code === i18n.language}
            onChoose={() => void appLanguage.change(code).catch(ignoreExpectedFailure)}
          />
        ))}
      </RowGroup>
    </RowPage>
  );
}
