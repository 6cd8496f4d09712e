import { useEffect, useState } from 'react';
import { askWhole } from '../core/net/whole_answer.ts';
import { reportBug } from '../core/services/failure.ts';
import { VideoSurface } from '../features/player/index.ts';
import type { PlayerEvent, Track } from '../platform/contract.ts';
import type { MediaPlayer, Platform } from '../platform/platform.ts';
import styles from './demo_channel.module.css';

interface Seen {
  isPlaying: boolean;
  isBuffering: boolean;
  seconds: number;
  duration: number;
  tracks: Track[];
  audio: string | null;
  error: string | null;
}
const NOTHING: Seen = {
  isPlaying: false,
  isBuffering: false,
  seconds: 0,
  duration: 0,
  tracks: [],
  audio: null,
  error: null,
};

/** Plays one channel until the first screens stand; "?play=ADDRESS" plays another one. */
export function DemoChannel({ platform }: { platform: Platform }) {
  const address = useAddress(platform);
  const { player, seen, seek } = usePlayer(platform, address);
  const voices = seen.tracks.filter(({ kind }) => kind === 'audio');
  return (
    <div className={styles.channel}>
      <VideoSurface player={player} />
      <div className={styles.controls}>
        <span role="status">
          {seen.error ?? (seen.isBuffering ? 'Loading…' : `${seen.seconds.toFixed(1)} s`)}
        </span>
        <button type="button" onClick={() => (seen.isPlaying ? player?.pause() : player?.play())}>
          {seen.isPlaying ? 'Pause' : 'Play'}
        </button>
        {seen.duration > 0 && (
          <input
            type="range"
            aria-label="Position"
            max={seen.duration}
            value={seen.seconds}
            onChange={({ target }) => seek(Number(target.value))}
          />
        )}
        {voices.length > 1 && (
          <select
            aria-label="Language"
            value={seen.audio ?? 'no'}
            onChange={({ target }) => player?.selectTrack('audio', target.value)}
          >
            {voices.map(({ id, title, language }) => (
              <option key={id} value={id}>
                {title ?? language ?? id}
              </option>
            ))}
          </select>
        )}
      </div>
    </div>
  );
}

function useAddress(platform: Platform) {
  const [address, setAddress] = useState(new URLSearchParams(location.search).get('play'));
  useEffect(() => {
    if (address) return;
    findChannel(platform).then(setAddress, reportBug);
  }, [platform, address]);
  return address;
}

/** The first of the channels that the backend has for viewers without a provider. */
async function findChannel({ device, http }: Platform) {
  const { settings } = await device.launch();
  const answer = await askWhole(http, {
    address: `${settings.KORVELLO_API_URL}/api/player/demo/channels`,
  });
  const { data } = answer.json() as { data?: { channels?: { url: string }[] } };
  return data?.channels?.[0]?.url ?? null;
}

function usePlayer(platform: Platform, address: string | null) {
  const [player, setPlayer] = useState<MediaPlayer | null>(null);
  const [seen, setSeen] = useState(NOTHING);
  const [crashes, setCrashes] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a crashed player is replaced
  useEffect(() => {
    let isGone = false;
    const created = platform.createPlayer((event) => {
      if (isGone) return;
      if (event.kind === 'crashed') setCrashes((count) => count + 1);
      else setSeen((before) => ({ ...before, ...changeOf(event) }));
    });
    created.then(
      async (made) => {
        if (isGone) return;
        setPlayer(made);
        if (address) await made.open({ address });
      },
      (error) => setSeen({ ...NOTHING, error: error.message }),
    );
    return () => {
      isGone = true;
      setPlayer(null);
      setSeen(NOTHING);
      created.then(
        (made) => made.close(),
        () => {}, // told above
      );
    };
  }, [platform, address, crashes]);
  function seek(seconds: number) {
    // The slider stays where the finger left it.
    setSeen((before) => ({ ...before, seconds }));
    void player?.seek(seconds);
  }
  return { player, seen, seek };
}

function changeOf(event: PlayerEvent): Partial<Seen> {
  switch (event.kind) {
    case 'playing':
      return { isPlaying: event.value };
    case 'buffering':
      return { isBuffering: event.value };
    case 'position':
      return { seconds: event.seconds };
    case 'duration':
      return { duration: event.seconds };
    case 'tracks':
      return { tracks: event.tracks };
    case 'track':
      return { audio: event.audio };
    case 'error':
      return { error: event.message };
    default:
      return {};
  }
}
