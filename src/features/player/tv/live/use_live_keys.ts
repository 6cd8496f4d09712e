/*
 * Assembles the list of buttons for the live controls from the state of the player. Each value is
 * watched on the object that owns it, namely the page, its engine, the live TV service or the
 * remote, so a change in one of them rebuilds the list. Conditional buttons leave false in the
 * array and are filtered out at the end, which keeps the order of the rest fixed. Pressing a
 * button only calls the remote, which carries out the action.
 */
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { offeredQualities } from '../../live/offered_qualities.ts';
import { useSleepLabel } from '../sleep_choices.ts';
import type { RemoteKey } from './key_row.tsx';
import type { LiveRemote } from './live_remote.ts';
import { usePlayingQuality } from './playing_quality.ts';

/** The buttons of the live controls: channel actions first, then playback options. */
export function useLiveKeys(remote: LiveRemote): RemoteKey[] {
  const { t } = useTranslation();
  const { page, channels } = remote;
  const { liveTv } = page.services;
  const channel = useNotifier(page, ({ view }) => view.channel);
  const isReplay = useNotifier(page, ({ view }) => view.replay !== null);
  const isBehindLive = useNotifier(page, ({ view }) => view.isBehindLive);
  const isPlaying = useNotifier(page.engine, ({ state }) => state.isPlaying);
  const isFavourite = useNotifier(liveTv, (live) => !!channel && live.isFavouriteChannel(channel));
  // Only a definite false rules replays out. Any other answer, such as undefined, keeps the button
  // enabled, so the viewer can open the panel and find out.
  const mayHaveReplays = useNotifier(
    liveTv,
    (live) => !!channel && live.hasReplays(channel.streamId) !== false,
  );
  // The stream id of a channel found to have no replays. It is compared with the current channel
  // below, so the button is disabled for that channel alone.
  const withoutReplays = useNotifier(remote, ({ view }) => view.withoutReplays);
  const quality = usePlayingQuality(page);
  const hasFailed = useNotifier(page, ({ view }) => view.errorMessage !== null);
  const sleepLabel = useSleepLabel(page);
  // The array order is the order of the buttons. Either play or next is marked isFirst, depending
  // on whether a replay is running. After an error, retry carries the mark as well and stands
  // ahead of both.
  const keys: (RemoteKey | false)[] = [
    hasFailed && {
      id: 'retry',
      glyph: 'retry',
      label: t('playerControls.retry'),
      isPrimary: true,
      isFirst: true,
      press: () => remote.retry(),
    },
    {
      id: 'previous',
      glyph: 'previous',
      label: t('playerControls.previousChannel'),
      // At the ends of the list the key does nothing. Disabled, it would pass the focus on to its opposite.
      isEnabled: channels.length > 1,
      press: () => remote.zap(-1),
    },
    isReplay && {
      id: 'play',
      glyph: isPlaying ? 'pause' : 'play',
      label: t(isPlaying ? 'playerControls.pause' : 'playerControls.play'),
      isPrimary: true,
      isFirst: true,
      press: () => remote.togglePlayPause(),
    },
    {
      id: 'next',
      glyph: 'next',
      label: t('playerControls.nextChannel'),
      isEnabled: channels.length > 1,
      isPrimary: !isReplay,
      isFirst: !isReplay,
      press: () => remote.zap(1),
    },
    (isReplay || isBehindLive) && {
      id: 'live',
      glyph: 'liveTvOn',
      label: t('playerControls.goLive'),
      isPrimary: true,
      // Offered during a replay and also when the live picture lags behind, since both leave the
      // viewer away from the live edge.
      press: () => remote.goLive(),
    },
    {
      id: 'quality',
      glyph: 'quality',
      label: quality,
      opensGroup: true,
      isEnabled: !!channel && offeredQualities(channel).length > 1,
      // The button is disabled without a channel or with fewer than two qualities. The check here
      // repeats the first condition because the menu needs a real channel to carry along.
      press: () => channel && remote.openMenu({ kind: 'quality', channel }),
    },
    {
      id: 'replays',
      glyph: 'history',
      label: t('playerControls.replays'),
      isEnabled: mayHaveReplays && withoutReplays !== channel?.streamId,
      press: () => remote.openReplayPanel(),
    },
    {
      id: 'tracks',
      glyph: 'audioAndSubtitles',
      label: t('playerControls.audioSub'),
      press: () => remote.openMenu({ kind: 'tracks' }),
    },
    {
      id: 'aspect',
      glyph: 'aspectRatio',
      label: t('playerControls.ratio'),
      press: () => remote.openMenu({ kind: 'aspect' }),
    },
    // The default timer also runs on channels, so it must be possible to stop it there.
    page.services.playbackPreferences.defaultSleepMinutes > 0 && {
      id: 'sleep',
      glyph: 'sleepTimer',
      label: sleepLabel,
      // The setting decides whether the button exists at all: with 0 default minutes it is left
      // out, with 30 it appears.
      press: () => remote.openMenu({ kind: 'sleep' }),
    },
    {
      id: 'favourite',
      glyph: isFavourite ? 'favouriteOn' : 'favouriteOff',
      label: t(isFavourite ? 'playerControls.removeFromFavorites' : 'playerControls.addToFavorites'),
      press: () => remote.toggleFavourite(),
    },
  ];
  // Drops the false entries, so callers receive only real buttons and need no check of their own.
  return keys.filter((key) => key !== false);
}
