import { type Clip, PICTURES_PER_SECOND } from './clip.ts';
import { NumberStrip, type Numbers } from './number_strip.ts';

const strips = new WeakMap<Clip, NumberStrip>();

/** Draws the running clock into one group of pictures and returns each picture's NAL units. */
export function drawGroup(
  clip: Clip,
  group: number,
  startSeconds: number,
  numbersAt: (seconds: number) => Numbers,
) {
  let strip = strips.get(clip);
  if (!strip) {
    strip = new NumberStrip(clip);
    strips.set(clip, strip);
  }
  let before: Numbers | null = null;
  const pictures: Buffer[][] = [];
  for (const [at, picture] of clip.groups[group % clip.groups.length]!.entries()) {
    // Rounded, since the sum of fractions can fall just below a whole second.
    const seconds = Math.round((startSeconds + at / PICTURES_PER_SECOND) * 1000) / 1000;
    const numbers = numbersAt(seconds);
    pictures.push(strip.write(picture, numbers, before));
    before = numbers;
  }
  return pictures;
}

/** A unit as film files hold it. Streams have start codes instead. */
export function withLength(unit: Buffer) {
  const length = Buffer.alloc(4);
  length.writeUInt32BE(unit.length);
  return [length, unit];
}

/** "01:02:03" */
export const clockText = (seconds: number) =>
  [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':');
