/*
 * Puts together the overlay for films and episodes and chooses what may appear at a given moment.
 * An error replaces everything with a retry card, a completed season draws nothing, and otherwise
 * the controls, panels and messages are layered over the picture. The state of the overlay lives
 * in one VodRemote, while loading, errors and cast data come from the page and buffering from its
 * engine. The panels return to the controls through the remote.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { CommandToCopy } from '#kit/controls/command_to_copy.tsx';
import { consume, directionOf } from '#kit/focus/remote_keys.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { useLasting } from '../page/use_lasting.ts';
import { TvDelayPanel } from '../tracks/tv/tv_delay_panel.tsx';
import { TvCastStrip, XRayPanel } from '../xray/tv_xray_panel.tsx';
import { FlashMessage } from './flash_message.tsx';
import { SidePanel } from './side_panel.tsx';
import styles from './tv_live_controls.module.css';
import { SeekFeedback } from './vod/seek_feedback.tsx';
import { TvEpisodesPanel } from './vod/tv_episodes_panel.tsx';
import { TvVodOverlay } from './vod/tv_vod_overlay.tsx';
import { TvVodPickerSheet } from './vod/tv_vod_picker_sheet.tsx';
import { type TvVodPanel, VodRemote } from './vod/vod_remote.ts';

const SPINNER_MS = 1200;

/** The remote-controlled overlay for a film or an episode. */
export function TvVodControls({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  // Created once and kept for the life of the component. The early returns below do not unmount
  // it, so an error or a completed season keeps the same remote attached.
  const [remote] = useState(() => new VodRemote(page));
  useEffect(() => remote.attach(), [remote]);
  const { isShown, panel, isCastStripOpen, message } = useNotifier(remote, ({ view }) => view);
  const isLoading = useNotifier(page, ({ view }) => view.isLoading);
  const errorMessage = useNotifier(page, ({ view }) => view.errorMessage);
  const errorCommand = useNotifier(page, ({ view }) => view.errorCommand);
  const isSeasonCompleted = useNotifier(page, ({ view }) => view.nextSeason !== null);
  const cast = useNotifier(page, ({ view }) => view.xrayData?.cast);
  const isBuffering = useNotifier(page.engine, ({ state }) => state.isBuffering);
  // Buffering and loading count as one wait. While the controls are hidden the spinner is drawn
  // here. Once they are shown, the overlay receives the flag instead, so there are never two
  // spinners from this component.
  const isWaiting = useLasting(isBuffering || isLoading, SPINNER_MS);
  // Null alone means that there is no error, so an empty message still brings up the card. All
  // hooks must be called above this return.
  if (errorMessage !== null)
    return (
      <PlaybackError
        title={page.view.title}
        message={errorMessage}
        command={errorCommand}
        onRetry={() => page.retry()}
      />
    );
  if (isSeasonCompleted) return null;
  // Held arrow keys are throttled in the capture phase, before the focused element sees them. The
  // remote is asked only about direction keys, so others such as Enter pass straight through. The
  // key on Panel gives each kind a fresh component, even when two kinds share the picker sheet and
  // would otherwise keep its state.
  return (
    <div
      className={styles.controls}
      data-player-controls={isShown || undefined}
      onKeyDownCapture={(event) => directionOf(event.key) && remote.isThrottled(event) && consume(event)}
    >
      {isLoading && <div className={styles.veil} />}
      {isWaiting && !isShown && (
        <div className={styles.centre}>
          <Spinner size={48} stroke={3} label={t('common.loading')} />
        </div>
      )}
      {!isShown && !panel && <SeekFeedback remote={remote} />}
      <TvVodOverlay remote={remote} isWaiting={isWaiting} />
      {isCastStripOpen && cast && <TvCastStrip cast={cast} onClose={() => remote.closeCastStrip()} />}
      {panel && <Panel key={panel} remote={remote} panel={panel} />}
      {message !== null && <FlashMessage text={message} isRaised={isShown} />}
    </div>
  );
}

function Panel({ remote, panel }: { remote: VodRemote; panel: TvVodPanel }) {
  const { t } = useTranslation();
  // Closing a panel leads back to the visible controls, not to the bare picture.
  const close = () => remote.showControls();
  switch (panel) {
    case 'episodes':
      return <TvEpisodesPanel remote={remote} />;
    case 'xray':
      return <XRayPanel page={remote.page} onClose={close} />;
    case 'avSync':
      return (
        <SidePanel variant="centred" title={t('playerControls.avSync')} onClose={close}>
          <TvDelayPanel page={remote.page} />
        </SidePanel>
      );
    // Every kind without a case of its own is handled by the picker sheet, so a new kind lands
    // there unless a case is added above.
    default:
      return <TvVodPickerSheet remote={remote} kind={panel} />;
  }
}

/**
 * Covers the whole overlay and carries its own retry button, because the normal controls are not
 * drawn during an error. The button takes the focus at once, so the viewer can retry with a single
 * press. An empty message is replaced by a general text.
 */
function PlaybackError({
  title,
  message,
  command,
  onRetry,
}: {
  title: string;
  message: string;
  command: string | null;
  onRetry: () => void;
}) {
  const { t } = useTranslation();
  return (
    <div className={`${styles.controls} ${styles.centre} ${styles.veil}`}>
      <div className={styles.errorCard}>
        <AppIcon glyph="warning" size={tvScaled(48)} colour="var(--amber-colour)" />
        <div role="alert">
          <h1 dir="auto">{title}</h1>
          <p>{message || t('playerControls.playbackError')}</p>
        </div>
        {command && <CommandToCopy command={command} />}
        <ActionButton label={t('common.retry')} icon="retry" variant="primary" autofocus onPress={onRetry} />
      </div>
    </div>
  );
}
