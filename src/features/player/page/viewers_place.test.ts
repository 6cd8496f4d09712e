/*
 * Replays scripted player positions, seeks and failures against a fresh ViewersPlace and checks
 * only the place it ends with. Each row gives the opening position, the steps in order and the
 * expected seconds.
 */
import { expect, it } from 'vitest';
import { ViewersPlace } from './viewers_place.ts';

type Step = number | { seek: number } | 'refused' | 'missing' | { playsTo: number };

/**
 * Five positions a second, without the starting one: from 0 to 20 this gives 0.2, 0.4 and so on up
 * to 20. Such small steps count as steady playback, whereas a lone number in a row can be a jump.
 */
const play = (from: number, to: number) =>
  Array.from({ length: (to - from) * 5 }, (_, i) => from + (i + 1) / 5);

it.each<[string, openedAt: number, steps: Step[], place: number]>([
  ['playback goes on', 0, [0.2, { playsTo: 20 }], 20],
  ['a file begins at the key frame before the place', 600, [595, { playsTo: 598 }], 598],
  ['the viewer seeks back', 600, [600, { playsTo: 605 }, { seek: 300 }, 605.2, 300, { playsTo: 302 }], 302],
  [
    'the viewer seeks by a little',
    100,
    [100, { playsTo: 105 }, { seek: 115 }, 105.2, 115, { playsTo: 118 }],
    118,
  ],
  ['the viewer leaves before a seek has arrived', 100, [{ playsTo: 105 }, { seek: 900 }, 105.2], 900],
  [
    'several seeks follow each other',
    0,
    [{ playsTo: 5 }, { seek: 60 }, { seek: 90 }, 60, 90, { playsTo: 93 }],
    93,
  ],
  // What errors and bad servers do.
  ['the player falls to the beginning', 0, [{ playsTo: 300 }, 0, { playsTo: 20 }], 300],
  ['the player jumps to the end', 0, [{ playsTo: 300 }, 5400], 300],
  ['a server ignores the start', 600, [0, { playsTo: 20 }], 600],
  ['the viewer watches on from there', 600, [0, { playsTo: 90 }], 90],
  [
    'a film cannot be sought in',
    0,
    [{ playsTo: 12 }, { seek: 540 }, 540, 'refused', 12.2, { playsTo: 20 }],
    20,
  ],
  ['a film ends before the target', 0, [{ playsTo: 300 }, { seek: 3000 }, 3000, 'missing', 2268], 300],
  ['a film ends before the place where it was opened', 3000, [3000, 'missing'], 0],
  ['a film ends too early', 0, [{ playsTo: 300 }, 'missing'], 300],
])('knows where the viewer is when %s', (_, openedAt, steps, expected) => {
  const place = new ViewersPlace(openedAt);
  // The last reported position, from which the next playsTo goes on. A seek leaves it alone,
  // because the player still reports old positions until it arrives; rows therefore list the
  // arrival as a number of its own.
  let at = openedAt;
  for (const step of steps) {
    if (step === 'refused') place.withdrawSeek();
    else if (step === 'missing') place.leaveMissingPlace();
    else if (typeof step === 'object' && 'seek' in step) place.seek(step.seek);
    else
      for (const seconds of typeof step === 'number' ? [step] : play(at, step.playsTo)) {
        place.follow(seconds);
        at = seconds;
      }
  }
  expect(place.seconds).toBeCloseTo(expected);
});
