/*
 * Puts the track choices of a page into one sheet, together with the subtitle size, the delays and
 * the way to online subtitles. The hooks deliver the choices with their callbacks, and `Choices`
 * only draws them, as rows or chips. `useIsInsideAppSheet` decides both the columns and the form
 * of the choices, so the two change together.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showAdaptiveSheet, useIsInsideAppSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { PressableChip } from '#kit/pressable/pressable_chip.tsx';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { OnlineSubtitlesSheet } from '../../subtitles/online_subtitles_sheet.tsx';
import { downloadFailureMessage, needsAccount } from '../../subtitles/subtitle_search.ts';
import { useDownloadedChoices } from '../../subtitles/use_downloaded_choices.ts';
import { AspectOptionChip, ControlsSheet } from '../../touch/controls_sheet.tsx';
import { type Choice, useAudioChoices, useSubtitleChoices } from '../track_choices.ts';
import { DelayPanel } from './delay_panel.tsx';
import { SubtitleSizes } from './subtitle_sizes.tsx';
import styles from './track_sheets.module.css';

/**
 * The audio and subtitle options of a film or channel. The sheet stays open so that
 * the viewer can try them out.
 */
export function TrackSheet({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  // The wide layout keeps its audio column without any track and says so with `NoAudio`. The
  // narrow one leaves the section out.
  const isWide = useIsInsideAppSheet();
  const audio = useAudioChoices(page);
  const { close } = useRoute();
  const [error, setError] = useState<string | null>(null);
  // Closes the current route first, so that the search replaces this sheet instead of opening
  // above it.
  const searchOnline = () => {
    close();
    void showAdaptiveSheet(page.services, <OnlineSubtitlesSheet page={page} />, { heightFactor: 0.92 });
  };
  // A failure that needs an account leads to the online search, and any other is shown as text
  // below the subtitles. A call without a failure removes the earlier message.
  const downloaded = useDownloadedChoices(page, (failure) => {
    if (failure && needsAccount(failure)) searchOnline();
    else setError(failure && downloadFailureMessage(t, failure));
  });
  // Downloaded files come last, which leaves "off" at the top of the list.
  const subtitles = [...useSubtitleChoices(page), ...downloaded];
  return (
    <ControlsSheet glyph="audioAndSubtitles" title={t('playerControls.audioSub')}>
      <div className={styles.lists} data-wide={isWide || undefined}>
        {(isWide || audio.length > 0) && (
          <section>
            <h3>{t('playerControls.audio')}</h3>
            {audio.length > 0 ? <Choices choices={audio} /> : <NoAudio />}
          </section>
        )}
        <section>
          <h3>{t('playerControls.subtitles')}</h3>
          <Choices choices={subtitles} />
          {page.hasOnlineSubtitles && (
            <div className={styles.online}>
              <OptionRow
                icon="search"
                iconColour="var(--accent-colour)"
                label={t('playerControls.onlineSubtitles.searchOnline')}
                onPress={searchOnline}
              />
            </div>
          )}
          {error && <p role="alert">{error}</p>}
        </section>
      </div>
      <SubtitleSizes />
      {page.trackDelayKeys.length > 0 && <DelayPanel page={page} />}
    </ControlsSheet>
  );
}

/** Renders rows in the column layout and compact chips otherwise. */
function Choices({ choices }: { choices: readonly Choice[] }) {
  // Both layouts use the same `choose`. The keys, such as a track's id or "off", must differ
  // within the joined list.
  if (useIsInsideAppSheet()) return choices.map((choice) => <Row key={choice.key} choice={choice} />);
  return (
    <div className={styles.chips}>
      {choices.map(({ key, label, isChosen, choose }) => (
        <PressableChip
          key={key}
          label={label}
          selected={isChosen}
          icon={isChosen ? 'check' : undefined}
          onTap={choose}
        />
      ))}
    </div>
  );
}

const Row = ({ choice }: { choice: Choice }) => (
  <AspectOptionChip label={choice.label} isChosen={choice.isChosen} onChoose={choice.choose} />
);

function NoAudio() {
  const { t } = useTranslation();
  return <p className={styles.nothing}>{t('playerControls.noAudioTrack')}</p>;
}
