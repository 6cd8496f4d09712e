import { useTranslation } from 'react-i18next';
import type { Language } from '#core/services/app_language.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useSettings } from '../settings_services.ts';
import { APP_LANGUAGES } from './app_languages.ts';
import { Flag } from './flag.tsx';
import styles from './language_screen.module.css';

/** A choice applies at once, to the interface and to all later requests. */
export function LanguageScreen() {
  const services = useSettings();
  const { i18n } = useTranslation();
  const choose = (code: Language) => {
    if (code === i18n.language) return;
    lightHaptic();
    void services.appLanguage.change(code).catch(ignoreExpectedFailure);
  };
  return (
    <div className={styles.languages} role="radiogroup">
      {APP_LANGUAGES.map(({ code, name }) => (
        // biome-ignore lint/a11y/useSemanticElements: the whole card is the choice
        <button
          key={code}
          type="button"
          role="radio"
          aria-checked={code === i18n.language}
          lang={code}
          onClick={() => choose(code)}
        >
          <Flag language={code} />
          <span className={styles.check}>
            <AppIcon glyph="check" size={16} />
          </span>
          <span className={styles.name}>{name}</span>
        </button>
      ))}
    </div>
  );
}
