/*
 * Puts together the overlay for live television. A single LiveRemote holds the state of the
 * overlay, such as the open menu, the banner and the message, while loading, errors and stalls
 * come from the page. Each part is drawn from these two sources, and the parts that accept input
 * share the remote. The order in the markup matters too, as later siblings normally lie above
 * earlier ones.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { CommandToCopy } from '#kit/controls/command_to_copy.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { useIsBusy } from '../page/use_is_busy.ts';
import { FlashMessage } from './flash_message.tsx';
import { ControlBar } from './live/control_bar.tsx';
import { LiveRemote } from './live/live_remote.ts';
import { OptionsMenu } from './live/options_menu.tsx';
import { ReplayPanel } from './live/replay_panel.tsx';
import { ZapBanner } from './live/zap_banner.tsx';
import styles from './tv_live_controls.module.css';

/** The remote-controlled overlay for a live channel. */
export function TvLiveControls({ page }: { page: PlayerScreenState }) {
  // The initialiser runs once, so the remote and its state survive every later render. It stays
  // bound to the page of the first render.
  const [remote] = useState(() => new LiveRemote(page));
  // React runs whatever attach returns as the cleanup, when the overlay goes away.
  useEffect(() => remote.attach(), [remote]);
  const { menu, isReplayPanelOpen, banner, message } = useNotifier(remote, ({ view }) => view);
  const isLoading = useNotifier(page, ({ view }) => view.isLoading);
  const errorMessage = useNotifier(page, ({ view }) => view.errorMessage);
  const errorCommand = useNotifier(page, ({ view }) => view.errorCommand);
  const hasStalled = useNotifier(page, ({ view }) => view.hasStalled);
  // During a stall the controls stay visible but inert, so they take neither focus nor clicks. The
  // error is hidden then, and also behind an open menu or replay panel.
  return (
    <div className={styles.controls}>
      <Waiting page={page} />
      {isLoading && <div className={styles.veil} />}
      {banner && <ZapBanner remote={remote} channel={banner} />}
      <div inert={hasStalled}>
        <ControlBar remote={remote} />
        {isReplayPanelOpen && <ReplayPanel remote={remote} />}
        {menu && <OptionsMenu remote={remote} menu={menu} />}
      </div>
      {errorMessage !== null && !hasStalled && !menu && !isReplayPanelOpen && (
        <PlaybackError message={errorMessage} command={errorCommand} />
      )}
      {message !== null && <FlashMessage text={message} />}
    </div>
  );
}

/**
 * A component of its own, so that a change of the busy state redraws only the spinner and not the
 * whole overlay.
 */
function Waiting({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  if (!useIsBusy(page)) return null;
  return (
    <div className={styles.centre}>
      <Spinner size={48} stroke={3} label={t('common.loading')} />
    </div>
  );
}

/**
 * Has no retry button of its own: useLiveKeys adds a retry key while there is an error message.
 */
const PlaybackError = ({ message, command }: { message: string; command: string | null }) => (
  <div className={styles.error} role="alert">
    <AppIcon glyph="error" size={tvScaled(48)} colour="var(--error-colour)" />
    <p>{message}</p>
    {command && <CommandToCopy command={command} />}
  </div>
);
