/*
 * Checks how trailer addresses are read and how the embedded player's messages become a status.
 * The second group renders the hook alone, with a plain object as the frame's window, and sends it
 * message events by hand.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { readTrailerAddress } from './trailer_address.ts';
import { useEmbeddedPlayer } from './use_embedded_player.ts';

it.each([
  ['abcDEF123_-', 'abcDEF123_-'],
  ['https://www.youtube.com/watch?v=abcDEF123_-&t=3', 'abcDEF123_-'],
  ['https://youtu.be/abcDEF123_-', 'abcDEF123_-'],
  ['https://www.youtube-nocookie.com/embed/abcDEF123_-', 'abcDEF123_-'],
  ['https://www.youtube.com/watch?v=../../other', null],
  ['https://notyoutube.com/watch?v=abcDEF123_-', null],
  ['http://127.0.0.1:9/embed/demo_000001', 'demo_000001'],
  ['javascript:alert(1)', undefined],
  ['file:///etc/passwd', undefined],
  ['short', undefined],
])('reads "%s" as the video %s (null: opens outside; undefined: refused)', (address, videoId) => {
  // The `?.` keeps two outcomes apart: a refused address gives no object and so undefined, while
  // an accepted one without a usable id gives null.
  expect(readTrailerAddress(address, 'http://127.0.0.1:9/embed')?.videoId).toBe(videoId);
});

const ORIGIN = 'https://embed.example';
const PLAYING = { event: 'infoDelivery', info: { playerState: 1 } };

it.each([
  ['a state', [PLAYING], ORIGIN, 'ready'],
  ['no known state', [{ event: 'onStateChange', info: 9 }], ORIGIN, 'failed'],
  ['a state from another origin', [PLAYING], 'https://other.example', 'failed'],
  ['an error after playing', [PLAYING, { event: 'onError', info: 150 }], ORIGIN, 'failed'],
])('an embedded player that sends %s', (_case, messages, origin, status) => {
  // Replaced before the hook renders, so that timers it starts are the ones moved on below.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearTimeout', 'clearInterval'] });
  const { result, unmount } = renderHook(() => useEmbeddedPlayer(ORIGIN));
  const source = { postMessage() {} };
  // The same object is the frame's window and the `source` of each message, as it would be in a
  // browser.
  result.current.frame.current = { contentWindow: source } as never;
  for (const message of messages)
    act(
      () =>
        void dispatchEvent(
          Object.assign(new Event('message'), { source, origin, data: JSON.stringify(message) }),
        ),
    );
  // Twenty seconds pass in every case: a player that has reported its state must still be ready,
  // and one that has sent nothing usable must have failed.
  act(() => void vi.advanceTimersByTime(20_000));
  expect(result.current.status).toBe(status);
  unmount();
});
