import { type ReactNode, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { heavyHaptic, lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import type { MoodRequest } from '../../services/mood_pick.ts';
import { freeTextMood, type Mood } from '../../services/moods.ts';
import type { MoodState } from '../../stores/mood_picks.ts';
import { useMoodPicks } from '../use_mood_picks.ts';
import { MoodWheel } from '../wheel/mood_wheel.tsx';
import {
  HERO_POSTER,
  LIST_POSTER,
  MoodHeroCard,
  MoodListCard,
  MoodPosterCard,
  MoodWideCard,
  PlaylistMatchCard,
} from './mood_cards.tsx';
import styles from './mood_results_screen.module.css';

const ENTRANCE_MS = 1200;

/** The request is made once. Another one needs a new screen, with another key. */
export function MoodResultsScreen({
  request,
  mood,
  onChangeMood,
}: {
  request: MoodRequest;
  /** By default that of typed wishes. */
  mood?: Mood | undefined;
  /** By default the page closes, back to where the wish was typed. */
  onChangeMood?: () => void;
}) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { isWideLayout } = useLayoutMetrics();
  const { store, state, picks, isUnsorted, form, isLeadPictured, playlistMatch, isRerollLocked, open } =
    useMoodPicks(request, 'phone', () => ({
      frame: 'upright',
      size: isWideLayout ? HERO_POSTER : LIST_POSTER,
      hasOverview: isWideLayout,
    }));
  const hasFailed = state.kind === 'error' || state.kind === 'rateLimited';
  useEffect(() => {
    if (hasFailed) heavyHaptic();
  }, [hasFailed]);

  const { label, emoji, gradientColors } = mood ?? freeTextMood(t('settings.moodModeChatMode'));
  const accent = { '--mood-accent': gradientColors.length > 1 ? gradientColors[0] : '#424242' };
  const changeMood = () => {
    lightHaptic();
    if (onChangeMood) onChangeMood();
    else close();
  };
  const back = <IconButton glyph="back" label={t('common.back')} filled onPress={() => close()} />;
  const match = playlistMatch && <PlaylistMatchCard autofocus pick={playlistMatch} onTap={open} />;
  if (state.kind === 'loading')
    return (
      <div className={styles.page} data-tv-scale>
        <MoodWheel moodLabel={label} isAnswered={state.isAnswered} />
        <header className={styles.header}>{back}</header>
        <div className={styles.floating}>{match}</div>
      </div>
    );

  const reroll = () => {
    mediumHaptic();
    void store.reroll({ isLocking: isWideLayout });
  };
  const actions = state.kind === 'ready' && (
    <div className={styles.actions}>
      <ActionButton label={t('moodRoulette.changeMood')} onPress={changeMood} />
      <ActionButton
        variant="primary"
        icon="retry"
        label={t('moodRoulette.reroll')}
        onPress={isRerollLocked ? undefined : reroll}
      />
    </div>
  );
  const Other = !isWideLayout ? MoodListCard : form === 'upright' ? MoodPosterCard : MoodWideCard;
  const sliceMs = ENTRANCE_MS / (picks.length + 2);
  return (
    <div className={styles.page} style={accent} data-tv-scale data-wide={isWideLayout || undefined}>
      <header className={styles.header}>
        {back}
        <h1>
          {emoji} {label}
        </h1>
        {isWideLayout && actions}
      </header>
      <main className={styles.body} data-form={form}>
        {match && <div className={styles.whole}>{match}</div>}
        {state.kind === 'ready' && isUnsorted && (
          <p className={`${styles.note} ${styles.whole}`}>{t('moodRoulette.unsorted')}</p>
        )}
        {state.kind === 'ready' ? (
          picks.map((pick, index) => {
            const card = { autofocus: index === 0, pick, onTap: open };
            return (
              <div
                key={index}
                className={`${styles.entering} ${index === 0 ? styles.whole : ''}`}
                style={{ animationDelay: `${index * sliceMs}ms`, animationDuration: `${sliceMs}ms` }}
              >
                {index === 0 && isWideLayout ? (
                  <MoodHeroCard {...card} isPictured={isLeadPictured} />
                ) : (
                  <Other {...card} />
                )}
              </div>
            );
          })
        ) : (
          <Outcome state={state}>
            {state.kind === 'empty' ? (
              <ActionButton label={t('moodRoulette.changeMood')} onPress={changeMood} />
            ) : (
              <ActionButton
                icon="retry"
                label={t('moodRoulette.retry')}
                onPress={() => void store.reroll()}
              />
            )}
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
