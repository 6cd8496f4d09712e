import { useEffect, useRef, useState } from 'react';
import { isObject } from '#core/read_values.ts';

const WATCHDOG_MS = 20_000;
const HANDSHAKE_EVERY_MS = 250;
/** Unstarted, ended, playing, paused, buffering and cued. */
const PLAYER_STATES: readonly unknown[] = [-1, 0, 1, 2, 3, 5];

/**
 * Follows an embedded YouTube player through the messages of its frame, without loading
 * any script into this page.
 */
export function useEmbeddedPlayer(origin: string) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [status, setStatus] = useState<'loading' | 'ready' | 'failed'>('loading');

  useEffect(() => {
    const listener = ({ source, origin: from, data }: MessageEvent) => {
      if (source !== frame.current?.contentWindow || from !== origin) return;
      const { event, info } = parseMessage(data);
      const state = event === 'onStateChange' ? info : isObject(info) ? info.playerState : undefined;
      if (event === 'onError') setStatus('failed');
      else if (PLAYER_STATES.includes(state)) setStatus((now) => (now === 'loading' ? 'ready' : now));
    };
    addEventListener('message', listener);
    return () => removeEventListener('message', listener);
  }, [origin]);

  useEffect(() => {
    if (status !== 'loading') return;
    // The player sends nothing until it is asked to, and misses requests that arrive before it has loaded.
    const handshake = setInterval(() => {
      const post = (message: object) =>
        frame.current?.contentWindow?.postMessage(
          JSON.stringify({ ...message, id: 1, channel: 'widget' }),
          '*',
        );
      post({ event: 'listening' });
      for (const name of ['onStateChange', 'onError'])
        post({ event: 'command', func: 'addEventListener', args: [name] });
    }, HANDSHAKE_EVERY_MS);
    const watchdog = setTimeout(() => setStatus('failed'), WATCHDOG_MS);
    return () => {
      clearInterval(handshake);
      clearTimeout(watchdog);
    };
  }, [status]);

  return { frame, status };
}

function parseMessage(data: unknown) {
  try {
    const message: unknown = typeof data === 'string' ? JSON.parse(data) : null;
    return isObject(message) ? message : {};
  } catch {
    // Frames also send messages that are not part of the player's protocol.
    return {};
  }
}
