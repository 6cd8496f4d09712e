/*
 * Offers the languages as a row of radio buttons, whose shared name makes them one group for the
 * arrow keys.
 */
import { Fragment } from 'react';
import { useTranslation } from 'react-i18next';
import { LANGUAGES } from '#core/services/app_language.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { useAccounts } from '../../../accounts_services.ts';
import styles from './auth_language_strip.module.css';

export function AuthLanguageStrip() {
  const { t, i18n: texts } = useTranslation();
  const { appLanguage } = useAccounts();
  // The checked button follows the language i18next reports, so the mark moves once the change has
  // taken effect. The label takes the last two letters: "de" gives "DE", "pt-BR" gives "BR".
  return (
    <div className={styles.strip} role="radiogroup" aria-label={t('auth.language')}>
      {LANGUAGES.map((language, index) => (
        <Fragment key={language}>
          {index > 0 && <i aria-hidden>|</i>}
          <label lang={language}>
            <input
              type="radio"
              name="language"
              checked={texts.language === language}
              onChange={() => void appLanguage.change(language).catch(ignoreExpectedFailure)}
            />
            {/* The two variants of Portuguese are labelled with their country codes. */}
            {language.slice(-2).toUpperCase()}
          </label>
        </Fragment>
      ))}
    </div>
  );
}
