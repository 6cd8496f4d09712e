/*
 * Creates a player and looks up a channel's address at the same time, hands the player to the
 * video surface and then opens the address. The player's events come back as the status note,
 * except for a crash, which makes the effect run again with a new player. Each run has one abort
 * signal, which silences its late events and closes its player.
 */
import { useEffect, useState } from 'react';
import { askWhole } from '../core/net/whole_answer.ts';
import { toFailure } from '../core/services/failure.ts';
import { VideoSurface } from '../features/player/index.ts';
import type { PlayerEvent } from '../platform/contract.ts';
import type { MediaPlayer, Platform } from '../platform/platform.ts';
import styles from './demo_channel.module.css';

/** Plays one channel until the first screens stand. */
export function DemoChannel({ platform }: { platform: Platform }) {
  const [player, setPlayer] = useState<MediaPlayer | null>(null);
  const [note, setNote] = useState('');
  // A dependency of the effect and otherwise unread: going from 0 to 1 aborts the run of the
  // crashed player and starts another.
  const [crashes, setCrashes] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a crashed player is replaced
  useEffect(() => {
    const gone = new AbortController();
    function hear(event: PlayerEvent) {
      if (gone.signal.aborted) return;
      if (event.kind === 'crashed') setCrashes((count) => count + 1);
      else if (event.kind === 'error') setNote(event.message);
      else if (event.kind === 'buffering') setNote(event.value ? 'Loading…' : '');
    }
    play(platform, hear, setPlayer, gone.signal).catch((error) => setNote(toFailure(error).message));
    return () => gone.abort();
  }, [platform, crashes]);
  return (
    <div className={styles.channel}>
      <VideoSurface player={player} />
      <p role="status" className={styles.note}>
        {note}
      </p>
    </div>
  );
}

async function play(
  platform: Platform,
  onEvent: (event: PlayerEvent) => void,
  show: (player: MediaPlayer | null) => void,
  signal: AbortSignal,
) {
  const [player, address] = await Promise.all([platform.createPlayer(onEvent), findChannel(platform)]);
  const close = () => player.close().catch(toFailure);
  // An abort during the wait above has fired already, and a listener added now would never hear
  // it. So the player is closed here and never shown.
  if (signal.aborted) return close();
  signal.addEventListener('abort', close);
  show(player);
  if (address) await player.open({ address });
}

/** The first of the channels that the backend has for viewers without a provider. */
async function findChannel({ device, http }: Platform) {
  const { settings } = await device.launch();
  const address = `${settings.KORVELLO_API_URL}/api/player/demo/channels`;
  const { data } = (await askWhole(http, { address })).json() as { data?: { channels?: { url: string }[] } };
  return data?.channels?.[0]?.url;
}
