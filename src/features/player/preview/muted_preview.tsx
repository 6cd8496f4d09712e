import { useEffect, useEffectEvent, useState } from 'react';
import type { MediaPlayer } from '#platform/platform.ts';
import { channelReading, engineOptions } from '../engine/engine_options.ts';
import { PlayerEngine } from '../engine/player_engine.ts';
import { usePlayerServices } from '../player_services.ts';
import { VideoSurface } from '../surface/video_surface.tsx';
import styles from './muted_preview.module.css';

/** Films open with studio logos and black frames, so the preview skips this share. */
const OPENING_SHARE = 0.1;

/**
 * Plays a stream silently over its parent, and fades in with the first frame. It holds one of the
 * account's connections while it is mounted, so unmount it at `onEnd`, which reports both the
 * stream's end and a failure.
 */
export function MutedPreview({
  address,
  isLive,
  onEnd,
}: {
  address: string;
  isLive: boolean;
  onEnd: () => void;
}) {
  const { platform, device, streamHeaders, playlists } = usePlayerServices();
  const [player, setPlayer] = useState<MediaPlayer | null>(null);
  const [hasPicture, setHasPicture] = useState(false);
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    const engine = new PlayerEngine(
      {
        platform,
        headersFor: (wanted) => streamHeaders.streamHeadersFor(wanted),
        account: () => playlists.activeAccount,
      },
      [...engineOptions({ isLive, device }), ...(isLive ? [channelReading(address)] : []), ['mute', 'yes']],
    );
    engine.subscribe(() => setPlayer(engine.state.player));
    engine.duration.listen((seconds) => {
      if (!isLive && seconds > 0 && engine.jumps === 0) engine.seek(seconds * OPENING_SHARE);
    });
    engine.errors.listen(() => end());
    engine.completed.listen((isCompleted) => isCompleted && end());
    engine.open(address);
    return () => engine.dispose();
  }, [platform, device, streamHeaders, playlists, address, isLive]);
  return (
    <div className={styles.preview} data-has-picture={hasPicture || undefined}>
      <VideoSurface player={player} fit="cover" onPicture={(picture) => setHasPicture(picture !== null)} />
    </div>
  );
}
