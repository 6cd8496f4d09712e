import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { airingProgress } from '#features/catalogue';
import { useMutedPreview } from '#features/player';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useFocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { TvProgressBar, TvTag } from '#kit/focus/tv_controls.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { timeRangeLabel } from '../guide/time_axis.ts';
import { useLive } from '../live_services.ts';
import { ChannelLogoTile } from '../screens/channel_logo_tile.tsx';
import styles from './live_spotlight.module.css';
import { PulsingLiveBadge } from './pulsing_live_badge.tsx';
import { spotlightChannel } from './spotlight_channel.ts';

interface SpotlightProps {
  channels: readonly LiveChannel[];
  now: number;
  onPlay: (channel: LiveChannel) => void;
}

/** Features one channel above the list. It stays the same while the viewer is on it. */
export function TvLiveSpotlight({ channels, now, onPlay }: SpotlightProps) {
  const { liveTv } = useLive();
  const node = useFocusNode();
  const hasFocus = useHasFocus(node);
  const proposed = useNotifier(liveTv, (live) => spotlightChannel(live, channels));
  const [kept, setKept] = useState(proposed);
  if (proposed !== kept && !(hasFocus && kept && channels.includes(kept))) setKept(proposed);
  return (
    <div ref={node.attach}>
      {kept && <Spotlight key={kept.streamId} channel={kept} now={now} onPlay={onPlay} hasFocus={hasFocus} />}
    </div>
  );
}

function Spotlight({
  channel,
  now,
  onPlay,
  hasFocus,
}: Omit<SpotlightProps, 'channels'> & { channel: LiveChannel; hasFocus: boolean }) {
  const { t } = useTranslation();
  const { liveTv, liveQuality, playlists, streamLocator } = useLive();
  const { streamId } = channel;
  const current = useNotifier(liveTv, (live) => live.currentProgrammeFor(streamId));
  const hasReplays = useNotifier(liveTv, (live) => live.hasReplays(streamId));
  const isFavourite = useNotifier(liveTv, (live) => live.isFavouriteChannel(channel));
  const isSettled = useNotifier(liveTv, (live) => live.isEpgSettled(streamId));
  useEffect(() => {
    if (!isSettled) void liveTv.requestEpg([streamId]);
  }, [liveTv, streamId, isSettled]);
  const resolve = useMemo(
    () =>
      hasFocus
        ? async () => {
            const id = String(await liveQuality.pickLiveVersion(channel));
            const playlistId = playlists.activePlaylist?.id ?? '';
            return streamLocator.addressOf({ kind: 'live', item: { playlistId, id } });
          }
        : null,
    [hasFocus, liveQuality, playlists, streamLocator, channel],
  );
  const { view, release } = useMutedPreview(resolve, { isLive: true });
  const name = channelDisplayName(channel);
  return (
    <section className={styles.spotlight} aria-label={name}>
      <div className={styles.preview}>
        <ChannelLogoTile channel={channel} width={150} height={84} radius={12} monogramSize={30} />
        {view}
      </div>
      <div className={styles.facts}>
        <p className={styles.tags}>
          {current && <PulsingLiveBadge />}
          <bdi>{name}</bdi>
          {hasReplays && (
            <TvTag
              text={t('tvV2.live.replay')}
              textColour="#fff"
              background="var(--panel-colour)"
              fontSize={13}
            />
          )}
        </p>
        <h2 dir="auto">{current?.title || name}</h2>
        {current && (
          <div className={styles.airing}>
            <TvProgressBar
              value={airingProgress(current, now)}
              height={4}
              fill="var(--accent-colour)"
              track="#ffffff2e"
            />
            <bdi>{timeRangeLabel(current)}</bdi>
          </div>
        )}
        <TvFocusList className={styles.buttons}>
          <ActionButton
            label={t('common.watch')}
            icon="play"
            variant="primary"
            onPress={async () => {
              await release();
              onPlay(channel);
            }}
          />
          <ActionButton
            label={t(isFavourite ? 'playerControls.removeFromFavorites' : 'playerControls.addToFavorites')}
            icon={isFavourite ? 'favouriteOn' : 'favouriteOff'}
            onPress={() => void liveTv.toggleLiveFavourite(channel)}
          />
        </TvFocusList>
      </div>
    </section>
  );
}
