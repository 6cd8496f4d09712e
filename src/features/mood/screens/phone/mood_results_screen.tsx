import { type ReactNode, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { heavyHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { MoodState } from '../../providers/mood_picks.ts';
import { freeTextRequest } from '../../services/mood_pick.ts';
import { useMoodPicks } from '../use_mood_picks.ts';
import { MoodWheel } from '../wheel/mood_wheel.tsx';
import { MoodGridCard, MoodHeroCard, MoodListCard, PlaylistMatchCard } from './mood_cards.tsx';
import styles from './mood_results_screen.module.css';

const ENTRANCE_MS = 1200;

export const openMoodResults = (screen: ScreenContext, wish: string) =>
  screen.navigator.push(<MoodResultsScreen wish={wish} />, fadeInRoute);

export function MoodResultsScreen({ wish }: { wish: string }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { isWideLayout } = useLayoutMetrics();
  const [request] = useState(() => freeTextRequest(wish));
  const { provider, state, picks, playlistMatch, open } = useMoodPicks(request, 'phone');
  const hasFailed = state.kind === 'error' || state.kind === 'rateLimited';
  useEffect(() => {
    if (hasFailed) heavyHaptic();
  }, [hasFailed]);

  const label = t('settings.moodModeChatMode');
  const back = <IconButton glyph="back" label={t('common.back')} filled onPress={() => close()} />;
  const match = playlistMatch && <PlaylistMatchCard pick={playlistMatch} onTap={open} />;
  if (state.kind === 'loading')
    return (
      <div className={styles.page}>
        <MoodWheel moodLabel={label} isAnswered={state.isAnswered} />
        <header className={styles.header}>{back}</header>
        <div className={styles.floating}>{match}</div>
      </div>
    );

  const reroll = () => {
    mediumHaptic();
    void provider.reroll({ isLocking: isWideLayout });
  };
  const actions = state.kind === 'ready' && (
    <div className={styles.actions}>
      <ActionButton label={t('moodRoulette.changeMood')} onPress={() => close()} />
      <ActionButton variant="primary" icon="retry" label={t('moodRoulette.reroll')} onPress={reroll} />
    </div>
  );
  const sliceMs = ENTRANCE_MS / (picks.length + 2);
  return (
    <div className={styles.page} data-wide={isWideLayout || undefined}>
      <header className={styles.header}>
        {back}
        <h1>💬 {label}</h1>
        {isWideLayout && actions}
      </header>
      <main className={styles.body}>
        {match && <div className={styles.whole}>{match}</div>}
        {state.kind === 'ready' ? (
          picks.map((pick, index) => {
            const Card = isWideLayout ? (index === 0 ? MoodHeroCard : MoodGridCard) : MoodListCard;
            return (
              <div
                key={index}
                className={`${styles.entering} ${index === 0 ? styles.whole : ''}`}
                style={{ animationDelay: `${index * sliceMs}ms`, animationDuration: `${sliceMs}ms` }}
              >
                <Card pick={pick} onTap={open} />
              </div>
            );
          })
        ) : (
          <Outcome state={state}>
            <ActionButton
              icon="retry"
              label={t('moodRoulette.reroll')}
              onPress={() => void provider.reroll()}
            />
          </Outcome>
        )}
      </main>
      {!isWideLayout && actions}
    </div>
  );
}

/** `children` is the button to try again, which a rate limit does not need. */
function Outcome({ state, children }: { state: MoodState; children: ReactNode }) {
  const { t } = useTranslation();
  const [emoji, text] =
    state.kind === 'rateLimited'
      ? [
          '⏳',
          state.seconds < 1
            ? t('moodRoulette.rateLimited')
            : t('moodRoulette.rateLimitedCountdown', { seconds: state.seconds }),
        ]
      : state.kind === 'empty'
        ? ['😔', t('moodRoulette.noResults')]
        : ['⚠️', t('moodRoulette.timeout')];
  return (
    <div className={`${styles.outcome} ${styles.whole}`} role="status">
      <span aria-hidden>{emoji}</span>
      <p>{text}</p>
      {state.kind !== 'rateLimited' && children}
    </div>
  );
}
