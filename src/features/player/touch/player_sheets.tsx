/*
 * Opens the sheets of the touch player and holds two of them, the picture format and the replays.
 * The hook returns one opening function per sheet, and each open sheet keeps a hold on the
 * controls until it has closed. The sheets get the page as a prop, act on its parts and close
 * themselves through their route.
 */
import { Fragment, type ReactNode, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { type CatchUpEntry, replayDays, useDayName, useReplays } from '#features/catalogue';
import { OptionRow } from '#kit/controls/choices.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { AspectMode } from '../page/player_view.ts';
import { SpeedSheet } from '../tracks/touch/speed_sheet.tsx';
import { TrackSheet } from '../tracks/touch/track_sheets.tsx';
import { AspectOptionChip, ControlsSheet } from './controls_sheet.tsx';
import styles from './player_sheets.module.css';
import type { TouchControls } from './touch_controls.ts';

/** Returns the functions that open the sheets. The controls stay visible while a sheet is open. */
export function usePlayerSheets(controls: TouchControls) {
  const screen = useScreen();
  // The functions keep their identity until the controls or the screen change, so children that
  // receive them see stable props.
  return useMemo(() => {
    const { page } = controls;
    // Returns a function and opens nothing yet. The elements below are created with the memo, but
    // a sheet mounts only when its function is called.
    const open = (sheet: ReactNode) => () => {
      const release = controls.hold();
      // `finally` runs whether the sheet closes normally or its promise rejects. Without it a
      // failed sheet would keep its hold on the controls. Each opening has its own release.
      void showAdaptiveSheet(screen, sheet).finally(release);
    };
    return {
      openAspect: open(<AspectSheet page={page} />),
      openTracks: open(<TrackSheet page={page} />),
      openSpeed: open(<SpeedSheet page={page} />),
      openReplays: open(<ReplaysSheet page={page} />),
    };
  }, [controls, screen]);
}
export type PlayerSheets = ReturnType<typeof usePlayerSheets>;

interface SheetProps {
  page: PlayerScreenState;
}

/**
 * The keys are also the list of modes: a new entry adds a chip, and the chips follow the order
 * written here.
 */
const MODES = { fit: 'playerControls.aspectFit', cover: 'playerControls.aspectCover' } as const;

function AspectSheet({ page }: SheetProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  // Read through the notifier, so the chosen chip follows the mode even if something else changes
  // it.
  const current = useNotifier(page, ({ view }) => view.aspectMode);
  return (
    <ControlsSheet glyph="aspectRatio" title={t('playerControls.aspectRatio')}>
      <p className={styles.hint}>{t('playerControls.zoomHint')}</p>
      {(Object.keys(MODES) as AspectMode[]).map((mode) => (
        <AspectOptionChip
          key={mode}
          label={t(MODES[mode])}
          isChosen={mode === current}
          onChoose={() => {
            // The mode is applied before the sheet closes, and picking the active one applies it
            // again and closes too.
            page.parts.zoom.setAspectMode(mode);
            close();
          }}
        />
      ))}
    </ControlsSheet>
  );
}

/** The channel's past programmes that can be replayed. */
export function ReplaysSheet({ page }: SheetProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  // Undefined while the page has no channel; the replays hook receives it as it is.
  const streamId = useNotifier(page, ({ view }) => view.channel?.streamId);
  const nameOfDay = useDayName();
  const replays = useReplays(page.services.liveTv, streamId);
  const play = async (programme: CatchUpEntry) => {
    // Closes before the wait, so the sheet does not cover the player while the replay starts. A
    // failure can then no longer appear in the sheet, which is why it is shown as a toast.
    close();
    // Only the result "missing" raises the toast; other results end silently here.
    if ((await page.parts.channels.playReplay(programme)) === 'missing')
      showErrorToast(page.services, t('playerControls.cannotLoad', { title: programme.title }));
  };
  // One of four bodies is drawn, depending on `replays.kind`: a spinner, a note that there are
  // none, a failure note, or the entries grouped by day. Rows are keyed by start, so two
  // programmes of one day must not share the same start.
  return (
    <ControlsSheet glyph="history" title={t('playerControls.replays')}>
      {replays.kind === 'loading' && (
        <div className={styles.waiting}>
          <Spinner size={22} stroke={2} label={t('common.loading')} />
        </div>
      )}
      {replays.kind === 'none' && <p className={styles.nothing}>{t('playerControls.noReplayAvailable')}</p>}
      {replays.kind === 'failed' && <p className={styles.nothing}>{t('common.loadFailedTitle')}</p>}
      {replays.kind === 'entries' && (
        <div className={styles.replays}>
          {replayDays(replays.entries).map(({ day, entries }) => (
            <Fragment key={day}>
              <h3>{nameOfDay(day)}</h3>
              {entries.map((programme) => (
                <OptionRow
                  key={programme.start}
                  icon="restart"
                  iconColour="#ffffff66"
                  label={programme.title}
                  detail={formatLine([programme.timeLabel, programme.description])}
                  onPress={() => void play(programme)}
                />
              ))}
            </Fragment>
          ))}
        </div>
      )}
    </ControlsSheet>
  );
}
