import type { ParseKeysWithoutVariables } from 'i18next';
import { type CSSProperties, type UIEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { LANGUAGES, type Language } from '#core/services/app_language.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { lightHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import logo from '#kit/theme/logo.svg';
import { useOffer } from '#kit/use_offer.ts';
import { useOnboarding } from '../onboarding_services.ts';
import styles from './onboarding_screen.module.css';

interface OnboardingSlide {
  titleKey: ParseKeysWithoutVariables;
  bodyKey: ParseKeysWithoutVariables;
  /** If omitted, the logo is shown. */
  glyph?: Glyph;
  accent: string;
}
const FIRST_SLIDES: readonly OnboardingSlide[] = [
  { titleKey: 'onboarding.welcome', bodyKey: 'onboarding.s1Body', accent: '#7b73ff' },
  { titleKey: 'onboarding.s2Title', bodyKey: 'onboarding.s2Body', glyph: 'explorer', accent: '#06d6a0' },
  { titleKey: 'onboarding.s3Title', bodyKey: 'onboarding.s3Body', glyph: 'calendar', accent: '#b794f6' },
];
const ALL_SCREENS: OnboardingSlide = {
  titleKey: 'onboarding.s4Title',
  bodyKey: 'onboarding.s4Body',
  glyph: 'whereToWatch',
  accent: '#00d9ff',
};
/** Ends the intro where the accounts know only this device. */
const PROFILES: OnboardingSlide = {
  titleKey: 'features.profiles.title',
  bodyKey: 'features.profiles.body',
  glyph: 'people',
  accent: '#00d9ff',
};

/** What a new installation shows once, before the first sign-in. */
export function OnboardingScreen({ onDone }: { onDone: () => void }) {
  const { t } = useTranslation();
  const all = [...FIRST_SLIDES, useOffer('sync') ? ALL_SCREENS : PROFILES];
  const slides = useRef<HTMLDivElement>(null);
  const [current, setCurrent] = useState(0);
  const isLast = current === all.length - 1;

  const follow = ({ currentTarget: { scrollLeft, clientWidth } }: UIEvent<HTMLElement>) => {
    // In right-to-left layouts, `scrollLeft` is negative.
    const shown = Math.round(Math.abs(scrollLeft) / clientWidth);
    if (shown === current) return;
    selectionHaptic();
    setCurrent(shown);
  };
  const goOn = () => {
    if (isLast) return onDone();
    slides.current?.children[current + 1]?.scrollIntoView({ behavior: 'smooth', inline: 'start' });
  };
  return (
    <main className={styles.page} style={{ '--accent': all[current]!.accent } as CSSProperties}>
      <header>
        <LanguageChips />
        {!isLast && (
          <button
            type="button"
            className={styles.skip}
            onClick={() => {
              lightHaptic();
              onDone();
            }}
          >
            {t('onboarding.skip')}
          </button>
        )}
      </header>
      <div ref={slides} className={styles.slides} onScroll={follow}>
        {all.map((slide, index) => (
          <OnboardingSlidePage key={slide.titleKey} slide={slide} isActive={index === current} />
        ))}
      </div>
      <footer>
        <div className={styles.dots} aria-hidden>
          {all.map(({ titleKey }, index) => (
            <i key={titleKey} data-active={index === current || undefined} />
          ))}
        </div>
        <button type="button" className={styles.next} onClick={goOn}>
          {t(isLast ? 'onboarding.getStarted' : 'onboarding.continue')}
        </button>
      </footer>
    </main>
  );
}

function OnboardingSlidePage({ slide, isActive }: { slide: OnboardingSlide; isActive: boolean }) {
  const { t } = useTranslation();
  return (
    <section
      className={styles.slide}
      data-active={isActive || undefined}
      aria-hidden={!isActive}
      style={{ '--accent': slide.accent } as CSSProperties}
    >
      <div className={styles.picture}>
        {slide.glyph ? (
          <span>
            <AppIcon glyph={slide.glyph} size={48} />
          </span>
        ) : (
          <img src={logo} alt="" />
        )}
      </div>
      <h1>{t(slide.titleKey)}</h1>
      <p>{t(slide.bodyKey)}</p>
    </section>
  );
}

function LanguageChips() {
  const { t, i18n: texts } = useTranslation();
  const { appLanguage } = useOnboarding();
  return (
    <div className={styles.languages} role="radiogroup" aria-label={t('onboarding.language')}>
      {LANGUAGES.map((language) => (
        <label key={language} lang={language}>
          <input
            type="radio"
            name="language"
            checked={texts.language === language}
            onChange={() => void appLanguage.change(language).catch(ignoreExpectedFailure)}
          />
          {labelOf(language)}
        </label>
      ))}
    </div>
  );
}

/** The two variants of Portuguese are labelled with their country codes. */
const labelOf = (language: Language) => language.slice(-2).toUpperCase();
