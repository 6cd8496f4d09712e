/*
 * Packs pictures and sound into 188-byte packets, with two tables in front that tell a player
 * which streams there are. Pictures and sound first become timed parts, which are sorted by time,
 * given a number of packets and then written one after another. Nothing is remembered between
 * groups: times, sound position and table counters all follow from the group's number, and the
 * other counters start at 0 each time. That works only because every stream fills a multiple of 16
 * packets.
 */
import {
  type Clip,
  GROUP_SECONDS,
  GROUP_SOUND_FRAMES,
  PICTURES_PER_SECOND,
  SOUND_FRAME_SAMPLES,
  SOUND_RATE,
} from './clip.ts';

const PACKET_BYTES = 188;
const PACKET_HEAD = 4;
/**
 * One length byte, one byte of flags and six bytes of clock.
 */
const CLOCK_FIELD = 8;
const TICKS_PER_SECOND = 90_000;
const TICKS_BEFORE_WRAP = 2 ** 33;
/** Packets of each stream are numbered from 0 to 15. */
const COUNTED = 16;
/** A decoder has this long to take a picture in before it is due. */
const DECODER_TICKS = 0.4 * TICKS_PER_SECOND;
const SOUND_FRAMES_TOGETHER = 3;

const TABLE_OF_PROGRAMMES = 0;
const PROGRAMME = 0x1000;
const VIDEO = 0x100;

const START = Buffer.of(0, 0, 0, 1);
const PICTURE_BEGINS = Buffer.of(0, 0, 0, 1, 9, 0xf0);

/**
 * `ticks` and `clock` are kept unwrapped, so that sorting stays right in a group that crosses the
 * wrap; `wrap` is applied only when they are written.
 */
interface Part {
  stream: number;
  ticks: number;
  bytes: Buffer;
  clock?: number;
  isKey?: boolean;
}

/**
 * Muxes one group of pictures and its audio as an MPEG transport stream. Groups can be concatenated from any
 * point: timestamps follow from the group's number, and each stream has a multiple of 16 packets.
 */
export function transportStream(clip: Clip, group: number, pictures: Buffer[][]) {
  const start = group * GROUP_SECONDS * TICKS_PER_SECOND;
  const parts = [...pictureParts(clip, pictures, start), ...soundParts(clip, group, start)];
  parts.sort((a, b) => a.ticks - b.ticks);
  const packets = parts.map((part) =>
    Math.ceil((part.bytes.length + (part.clock === undefined ? 0 : CLOCK_FIELD)) / 184),
  );
  stretchLast(parts, packets);
  // The sum starts at 2 for the packets of the two tables.
  const count = packets.reduce((sum, number) => sum + number, 2);
  // The 0xff filling doubles as stuffing: whatever the writers below leave untouched is already
  // valid padding.
  const output = Buffer.alloc(count * PACKET_BYTES, 0xff);
  writeTable(output, 0, TABLE_OF_PROGRAMMES, group, programmeList());
  writeTable(output, PACKET_BYTES, PROGRAMME, group, streamList(clip));
  const counters = new Map<number, number>();
  let at = 2 * PACKET_BYTES;
  for (const [index, part] of parts.entries()) {
    at = writePart(output, at, part, packets[index]!, counters);
  }
  return output;
}

function pictureParts({ videoSetUp }: Clip, pictures: Buffer[][], start: number): Part[] {
  return pictures.map((units, at) => {
    const ticks = start + (at * TICKS_PER_SECOND) / PICTURES_PER_SECOND;
    // Each group repeats the decoder's set-up before its first picture, so a player can begin at
    // any group.
    const setUp = at === 0 ? setUpUnits(videoSetUp) : [];
    const content = [...setUp, ...units].flatMap((unit) => [START, unit]);
    return {
      stream: VIDEO,
      ticks,
      clock: ticks - DECODER_TICKS,
      isKey: at === 0,
      bytes: Buffer.concat([frameHead(0xe0, ticks, 0), PICTURE_BEGINS, ...content]),
    };
  });
}

/**
 * The set-up holds a 16-bit length at byte 6 and the sequence unit from byte 8. One count byte
 * follows it, then the length of the picture unit and that unit itself.
 */
function setUpUnits(setUp: Buffer) {
  const sequence = setUp.subarray(8, 8 + setUp.readUInt16BE(6));
  const picture = setUp.subarray(8 + sequence.length + 3);
  return [sequence, picture.subarray(0, setUp.readUInt16BE(8 + sequence.length + 1))];
}

function soundParts(clip: Clip, group: number, start: number): Part[] {
  // The sound starts again together with the clip: with 5 groups in the clip, group 12 takes the
  // sound of group 2.
  const first = (group % clip.groups.length) * GROUP_SOUND_FRAMES;
  return clip.sounds.flatMap(({ frames, setUp }, sound) => {
    const parts: Part[] = [];
    for (let at = 0; at < GROUP_SOUND_FRAMES; at += SOUND_FRAMES_TOGETHER) {
      const some = frames.slice(first + at, first + at + SOUND_FRAMES_TOGETHER);
      const content = Buffer.concat(some.flatMap((frame) => [soundHead(setUp, frame.length), frame]));
      const ticks = start + (at * SOUND_FRAME_SAMPLES * TICKS_PER_SECOND) / SOUND_RATE;
      parts.push({
        stream: VIDEO + 1 + sound,
        ticks,
        bytes: Buffer.concat([frameHead(0xc0 + sound, ticks, content.length), content]),
      });
    }
    return parts;
  });
}

/** Builds the ADTS header that lets an audio frame be decoded on its own. */
function soundHead(setUp: Buffer, length: number) {
  // The rate's index straddles both bytes. For 0x11 0x90 it is 3, the channels are 2 and the
  // object type is 2, which is stored less one.
  const rate = ((setUp[0]! & 7) << 1) | (setUp[1]! >> 7);
  const channels = (setUp[1]! >> 3) & 15;
  const size = length + 7;
  return Buffer.of(
    0xff,
    0xf1,
    (((setUp[0]! >> 3) - 1) << 6) | (rate << 2) | (channels >> 2),
    ((channels & 3) << 6) | (size >> 11),
    (size >> 3) & 0xff,
    ((size & 7) << 5) | 0x1f,
    0xfc,
  );
}

function frameHead(kind: number, ticks: number, length: number) {
  const head = Buffer.of(0, 0, 1, kind, 0, 0, 0x80, 0x80, 5, 0, 0, 0, 0, 0);
  // The length counts what follows its own field: 3 bytes of flags and 5 of time, then the
  // content. Pictures pass 0, which leaves the length open, as is allowed for video.
  if (length > 0) head.writeUInt16BE(length + 8, 4);
  const time = wrap(ticks);
  // The 33 bits are split into 3, 15 and 15, each followed by a marker bit. The upper parts are
  // divided out because bitwise operators keep only 32 bits.
  head[9] = 0x21 | (Math.floor(time / 2 ** 30) << 1);
  head.writeUInt16BE(((Math.floor(time / 2 ** 15) & 0x7fff) << 1) | 1, 10);
  head.writeUInt16BE(((time % 2 ** 15) << 1) | 1, 12);
  return head;
}

/**
 * The clock of group 0 begins at -36000, so the range is added before the remainder is taken.
 */
const wrap = (ticks: number) => (Math.round(ticks) + TICKS_BEFORE_WRAP) % TICKS_BEFORE_WRAP;

/** Spreads the last part of each stream so that its packets are a multiple of 16. */
function stretchLast(parts: Part[], packets: number[]) {
  const counts = new Map<number, number>();
  for (const [at, { stream }] of parts.entries()) {
    counts.set(stream, (counts.get(stream) ?? 0) + packets[at]!);
  }
  for (const [stream, count] of counts) {
    const last = parts.findLastIndex((part) => part.stream === stream);
    // A stream with 35 packets gets 13 more, making 48; one with 32 gets none. The last part must
    // have at least a byte for each of its packets.
    packets[last]! += (COUNTED - (count % COUNTED)) % COUNTED;
  }
}

function writePart(
  output: Buffer,
  start: number,
  part: Part,
  packets: number,
  counters: Map<number, number>,
) {
  let at = start;
  let sent = 0;
  // With 300 bytes for 10 packets and no clock, the first carries 184, the second 108 and the
  // other eight 1 each.
  for (let left = packets; left > 0; left--, at += PACKET_BYTES) {
    const isFirst = left === packets;
    const clock = isFirst ? part.clock : undefined;
    const room = PACKET_BYTES - PACKET_HEAD - (clock === undefined ? 0 : CLOCK_FIELD);
    // Every packet still to come has to carry something.
    const size = Math.min(room, part.bytes.length - sent - (left - 1));
    const counter = counters.get(part.stream) ?? 0;
    counters.set(part.stream, (counter + 1) % COUNTED);
    // The bytes between the packet's head and its content. With 108 bytes of content there are 76,
    // and the length byte says 75 because it does not count itself. A gap of a single byte is just
    // a length of 0, without flags.
    const fields = PACKET_BYTES - PACKET_HEAD - size;
    output[at] = 0x47;
    output.writeUInt16BE(part.stream | (isFirst ? 0x4000 : 0), at + 1);
    output[at + 3] = (fields > 0 ? 0x30 : 0x10) | counter;
    if (fields > 0) output[at + 4] = fields - 1;
    if (fields > 1) output[at + 5] = (clock === undefined ? 0 : 0x10) | (isFirst && part.isKey ? 0x40 : 0);
    if (clock !== undefined) writeClock(output, at + 6, wrap(clock));
    // Content sits at the end of the packet, so the stuffing falls in front of it.
    part.bytes.copy(output, at + PACKET_BYTES - size, sent, sent + size);
    sent += size;
  }
  return at;
}

function writeClock(output: Buffer, at: number, ticks: number) {
  // The upper 32 of the 33 bits go first and the lowest one leads the next field, followed by six
  // reserved bits and an extension of zero.
  output.writeUInt32BE(Math.floor(ticks / 2), at);
  output.writeUInt16BE(((ticks % 2) << 15) | 0x7e00, at + 4);
}

const programmeList = () => Buffer.of(0, 1, 0xe0 | (PROGRAMME >> 8), PROGRAMME & 0xff);

function streamList({ sounds }: Clip) {
  const entry = (kind: number, stream: number, about: Buffer) =>
    Buffer.concat([Buffer.of(kind, 0xe0 | (stream >> 8), stream & 0xff, 0xf0, about.length), about]);
  // The fixed length of 4 needs a code of three bytes. An empty code leaves the description out.
  const language = (code: string) =>
    code ? Buffer.concat([Buffer.of(10, 4), Buffer.from(code), Buffer.of(0)]) : Buffer.alloc(0);
  return Buffer.concat([
    Buffer.of(0xe0 | (VIDEO >> 8), VIDEO & 0xff, 0xf0, 0),
    entry(0x1b, VIDEO, Buffer.alloc(0)),
    ...sounds.map((sound, at) => entry(0x0f, VIDEO + 1 + at, language(sound.language))),
  ]);
}

function writeTable(output: Buffer, at: number, stream: number, group: number, content: Buffer) {
  // Counts everything after the length field: 5 more bytes of head, the content and the 4-byte
  // checksum. The list of programmes has 4 bytes of content, so its size is 13.
  const size = 5 + content.length + 4;
  const kind = stream === TABLE_OF_PROGRAMMES ? 0 : 2;
  const table = Buffer.concat([Buffer.of(kind, 0xb0 | (size >> 8), size & 0xff, 0, 1, 0xc1, 0, 0), content]);
  // Each table takes one packet per group, so the group's number serves as its counter. The whole
  // table has to fit into that packet, as nothing here splits it.
  const head = Buffer.of(0x47, 0x40 | (stream >> 8), stream & 0xff, 0x10 | (group % COUNTED), 0);
  const check = Buffer.alloc(4);
  check.writeUInt32BE(checksum(table));
  Buffer.concat([head, table, check]).copy(output, at);
}

function checksum(bytes: Buffer) {
  let sum = 0xffffffff;
  for (const byte of bytes) {
    sum ^= byte << 24;
    for (let bit = 0; bit < 8; bit++) sum = sum & 0x80000000 ? (sum << 1) ^ 0x04c11db7 : sum << 1;
  }
  // Bitwise results are signed, and `writeUInt32BE` refuses negative numbers.
  return sum >>> 0;
}
