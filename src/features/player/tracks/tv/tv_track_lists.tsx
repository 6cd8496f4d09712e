import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { type Choice, useAudioChoices, useSubtitleChoices } from '../track_choices.ts';
import styles from './tv_lists.module.css';
import { TvOptionList } from './tv_option_list.tsx';

interface ListsProps {
  page: PlayerScreenState;
  /** Briefly confirms the choice, because the lists stay open. */
  flash: (text: string) => void;
  /** Rows that follow the stream's own subtitles. */
  moreSubtitles?: readonly Choice[];
}

/** The audio and subtitle lists in one column, for a film's side panel. */
export const TvTrackPanel = (props: ListsProps) => <TrackLists {...props} className={styles.column} />;

/** The two lists side by side, for a channel's options. The current audio track gets the focus. */
export const TvTrackColumns = (props: ListsProps) => (
  <TrackLists {...props} className={styles.columns} autofocus />
);

function TrackLists({
  page,
  flash,
  moreSubtitles = [],
  className,
  autofocus = false,
}: ListsProps & { className: string | undefined; autofocus?: boolean }) {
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
    <div className={className}>
      <Named title={t('playerControls.audio')}>
        {audio.length > 0 ? (
          <TvOptionList choices={audio} autofocus={autofocus} />
        ) : (
          <p className={styles.nothing}>{t('playerControls.noAudioTrack')}</p>
        )}
      </Named>
      <Named title={t('playerControls.subtitles')}>
        <TvOptionList choices={subtitles} autofocus={autofocus && audio.length === 0} />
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
