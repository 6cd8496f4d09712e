import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { pause } from '#core/wait_at_most.ts';
import { openSearch } from '#features/search';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useAnimationsDisabled } from '#kit/motion/reduced_motion.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useServices } from '../services.ts';
import styles from './home_prompt.module.css';

const TYPE_MS = 45;
const READ_MS = 2000;
const ERASE_MS = 20;
const BETWEEN_MS = 300;
const HERO_HEIGHT = 400;

/** Types out example wishes, and asks the one that it shows when pressed. */
export function HomePrompt() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { device } = useServices();
  // Another actor could be one that the film database does not know.
  const actor = useNotifier(useServices().homeFeed, ({ feed }) => feed?.favoriteActors[0]?.actorName);
  // Only film data know what a film is like, and who plays in it.
  const hasFilmData = useOffer('filmData');
  const prompts = [
    ...(hasFilmData ? [t('explorerPrompt.likeFilm')] : []),
    ...t('explorerPrompt.examples').split('\n'),
    ...(actor ? [t('explorerPrompt.withActor', { actor })] : []),
  ];
  const isStill = useIsStill();
  const { typed, prompt } = useTypewriter(prompts, isStill);
  const press = () => {
    selectionHaptic();
    void openSearch(screen, device, prompt);
  };
  return (
    <button
      type="button"
      className={styles.prompt}
      // Voice control finds the button by what it shows, which is always the start of the whole example.
      aria-label={`${t('explorerPrompt.label')}: ${prompt}`}
      onClick={press}
    >
      <AppIcon glyph="sparkle" size={18} colour="var(--gold-colour)" />
      <span className={styles.text} aria-hidden>
        {typed}
        {!isStill && <i>│</i>}
      </span>
      <span className={styles.go}>
        <AppIcon glyph="forward" size={18} />
      </span>
    </button>
  );
}

/**
 * Typing draws some twenty frames a second, so it rests under another page and while
 * the viewer browses the rails.
 */
function useIsStill() {
  const { isCurrent } = useRoute();
  const [isBelowHero, setIsBelowHero] = useState(false);
  useEffect(() => {
    const onScroll = ({ target }: Event) => {
      if (target instanceof Element && target.matches(':has(> [data-rows])'))
        setIsBelowHero(target.scrollTop > HERO_HEIGHT);
    };
    document.addEventListener('scroll', onScroll, true);
    return () => document.removeEventListener('scroll', onScroll, true);
  }, []);
  return useAnimationsDisabled() || !isCurrent || isBelowHero;
}

function useTypewriter(prompts: readonly string[], isStill: boolean) {
  const [typed, setTyped] = useState('');
  const [prompt, setPrompt] = useState(prompts[0]!);
  /** A change counts from the next example on. */
  const latest = useRef(prompts);
  useEffect(() => {
    latest.current = prompts;
  });
  useEffect(() => {
    if (isStill) return;
    let isGone = false;
    const show = async (text: string, ms: number) => {
      if (!isGone) setTyped(text);
      await pause(ms);
    };
    void (async () => {
      for (let index = 0; !isGone; index++) {
        const next = latest.current[index % latest.current.length]!;
        const letters = [...next];
        setPrompt(next);
        for (let end = 1; end <= letters.length && !isGone; end++)
          await show(letters.slice(0, end).join(''), TYPE_MS);
        await pause(READ_MS);
        for (let end = letters.length - 1; end >= 0 && !isGone; end--)
          await show(letters.slice(0, end).join(''), ERASE_MS);
        await pause(BETWEEN_MS);
      }
    })();
    return () => {
      isGone = true;
    };
  }, [isStill]);
  return isStill ? { typed: prompts[0]!, prompt: prompts[0]! } : { typed, prompt };
}
