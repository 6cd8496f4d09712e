/*
 * Plays 24 groups of one channel around the point where the 33-bit timestamps start again from
 * zero. It walks the output packet by packet and checks that the packet counters and the steps
 * between timestamps stay regular across groups.
 */
import { expect, it } from 'vitest';
import { GROUP_SECONDS } from './clip.ts';
import { clockText } from './drawn_group.ts';
import { Studio } from './studio.ts';

const PACKET_BYTES = 188;
const TICKS_BEFORE_WRAP = 2 ** 33;

it('goes on without a seam when the clip starts again and when the clock of the stream runs over', async () => {
  const studio = new Studio();
  const overflow = Math.floor(TICKS_BEFORE_WRAP / 90_000 / GROUP_SECONDS);
  const counters = new Map<number, number>();
  const times = new Map<number, number[]>();
  for (let group = overflow - 12; group < overflow + 12; group++) {
    const bytes = await studio.channelGroup('sd', 7, group, clockText);
    for (let at = 0; at < bytes.length; at += PACKET_BYTES) {
      const stream = bytes.readUInt16BE(at + 1) & 0x1fff;
      const counter = bytes[at + 3]! & 15;
      // The first packet of a stream has no predecessor, so the fallback makes its own counter the
      // expected one.
      expect(counter).toBe(((counters.get(stream) ?? counter - 1) + 1) % 16);
      counters.set(stream, counter);
      const content = at + 4 + (bytes[at + 3]! & 0x20 ? 1 + bytes[at + 4]! : 0);
      // Tables also set the start flag, but their bytes do not begin with 0, 0, 1, so only timed
      // parts are collected.
      if (bytes[at + 1]! & 0x40 && bytes.readUIntBE(content, 3) === 1) {
        times.set(stream, [...(times.get(stream) ?? []), timeAt(bytes, content + 9)]);
      }
    }
  }
  const steps = [...times].map(([stream, list]) => {
    const between = list
      .slice(1)
      .map((time, at) => (time - list[at]! + TICKS_BEFORE_WRAP) % TICKS_BEFORE_WRAP);
    return [stream, [...new Set(between)]];
  });
  // A picture each 25th of a second, three sound frames of 1024 samples together.
  expect(steps).toEqual([
    [0x100, [3600]],
    [0x101, [5760]],
    [0x102, [5760]],
  ]);
});

const timeAt = (bytes: Buffer, at: number) =>
  ((bytes[at]! >> 1) & 7) * 2 ** 30 +
  (bytes.readUInt16BE(at + 1) >> 1) * 2 ** 15 +
  (bytes.readUInt16BE(at + 3) >> 1);
