import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { type Choice, useAudioChoices, useSubtitleChoices } from '../track_choices.ts';
import styles from './tv_lists.module.css';
import { TvOptionList } from './tv_option_list.tsx';

/**
 * The audio and subtitle lists of a film or channel, for a side panel. The current
 * audio track gets the focus.
 */
export function TvTrackPanel({
  page,
  flash,
  moreSubtitles = [],
}: {
  page: PlayerScreenState;
  /** Briefly confirms the choice, because the lists stay open. */
  flash: (text: string) => void;
  /** Rows that follow the stream's own subtitles. */
  moreSubtitles?: readonly Choice[];
}) {
  const { t } = useTranslation();
  const withFlash = (choices: readonly Choice[]) =>
    choices.map((choice) => ({
      ...choice,
      choose() {
        choice.choose();
        flash(choice.label);
      },
    }));
  const audio = withFlash(useAudioChoices(page));
  const subtitles = [...withFlash(useSubtitleChoices(page)), ...moreSubtitles];
  return (
    <div className={styles.lists}>
      <Named title={t('playerControls.audio')}>
        {audio.length > 0 ? (
          <TvOptionList choices={audio} />
        ) : (
          <p className={styles.nothing}>{t('playerControls.noAudioTrack')}</p>
        )}
      </Named>
      <Named title={t('playerControls.subtitles')}>
        <TvOptionList choices={subtitles} autofocus={audio.length === 0} />
      </Named>
    </div>
  );
}

const Named = ({ title, children }: { title: string; children: ReactNode }) => (
  <section aria-label={title}>
    <h3 className={styles.title}>{title}</h3>
    {children}
  </section>
);
