/*
 * Supplies the sleep timer's menu choices and its button label. Both hooks watch the same sleep
 * object of the page, so a choice made in the menu also changes the label.
 */
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { SleepChoice } from '../stream/sleep_timer.ts';
import type { Choice } from '../tracks/track_choices.ts';

/**
 * Minutes, with null for no timer.
 */
const CHOICES = [null, 15, 30, 45, 60];

export function useSleepChoices(page: PlayerScreenState, onChosen: () => void): Choice[] {
  const { t } = useTranslation();
  const { sleep } = page.parts;
  const current = useNotifier(sleep, ({ choice }) => choice);
  const labelOf = (choice: SleepChoice) => {
    if (choice === 'endOfEpisode') return t('playerControls.sleepEndOfEpisode');
    return choice === null ? t('common.disabled') : t('playerControls.sleepMinutes', { minutes: choice });
  };
  // The end of the episode is offered only if the player was launched with an episode. The spread
  // makes a copy, so the shared list stays unchanged.
  const choices: SleepChoice[] = page.launch.kind === 'episode' ? [...CHOICES, 'endOfEpisode'] : CHOICES;
  return choices.map((choice) => ({
    key: `${choice}`,
    label: labelOf(choice),
    isChosen: choice === current,
    // The timer is set first, then the caller is told, for example to close its menu.
    choose() {
      sleep.setSleepTimer(choice);
      onChosen();
    },
  }));
}

/** The label of the sleep button, which counts down while a timer runs. */
export function useSleepLabel({ parts: { sleep } }: PlayerScreenState) {
  const { t } = useTranslation();
  const choice = useNotifier(sleep, (timer) => timer.choice);
  const minutes = useNotifier(sleep, (timer) => timer.minutesLeft);
  if (choice === 'endOfEpisode') return t('playerControls.sleepEndOfEpisodeShort');
  return choice === null ? t('playerControls.sleepTimer') : t('playerControls.sleepMinutes', { minutes });
}
