/*
 * Describes a Matroska file as a head and one cluster for each 1.92 s group, both handed to
 * RepeatingFile as callbacks. Each group of the clip is built once to measure it, and the clusters
 * of the film are later padded to a given size with a filling element. The index in the head can
 * therefore name places of clusters that have not been made. Track numbers tie head and clusters
 * together: the picture is 1, sounds start at 2 and subtitles follow, and both sides must count
 * alike.
 */
import {
  type Clip,
  GROUP_SECONDS,
  GROUP_SOUND_FRAMES,
  PICTURES_PER_SECOND,
  SOUND_FRAME_SAMPLES,
  SOUND_RATE,
} from './clip.ts';
import { clockText, drawGroup, withLength } from './drawn_group.ts';
import { RepeatingFile } from './repeating_file.ts';
import type { SubtitleLine } from './subtitles.ts';

const ID = {
  head: 0x1a45dfa3,
  segment: 0x18538067,
  facts: 0x1549a966,
  tracks: 0x1654ae6b,
  cues: 0x1c53bb6b,
  cluster: 0x1f43b675,
  filling: 0xec,
};
/** A cluster has room for two new clock faces and differently long numbers. */
const SPARE_BYTES = 200;
/** A group that starts at half a second has two clock changes, which is the most that any group has. */
const LARGEST_FROM_SECONDS = 0.5;

export interface FilmParts {
  clip: Clip;
  /** Shown in the picture. */
  number: number;
  /**
   * The length of the film: 1000 groups last 1920 s.
   */
  groups: number;
  subtitles: { language: string; lines: SubtitleLine[] }[];
}

/** A film of any length with two sound tracks, subtitles and an index. */
export function matroskaFilm(film: FilmParts) {
  // Without a byte count clusterOf adds an empty filling, so the measured length already includes
  // the head of that element.
  const sizes = film.clip.groups.map(
    (_, group) => clusterOf(film, group, LARGEST_FROM_SECONDS).length + SPARE_BYTES,
  );
  return new RepeatingFile({
    sizes,
    pieces: film.groups,
    writeHead: (placeOf) => writeHead(film, placeOf),
    makePiece: (group, bytes) => clusterOf(film, group, group * GROUP_SECONDS, bytes),
  });
}

function writeHead({ clip, groups, subtitles }: FilmParts, placeOf: (group: number) => number) {
  const parts = Buffer.concat([
    element(
      ID.facts,
      element(0x2ad7b1, number(1_000_000)), // times in milliseconds
      element(0x4489, real(groups * GROUP_SECONDS * 1000)),
      element(0x4d80, text('Korvello')),
      element(0x5741, text('Korvello')),
    ),
    element(ID.tracks, videoTrack(clip), ...soundTracks(clip), ...subtitleTracks(clip, subtitles)),
    element(
      ID.cues,
      ...Array.from({ length: groups }, (_, group) =>
        element(
          0xbb,
          element(0xb3, number(group * GROUP_SECONDS * 1000)),
          element(0xb7, element(0xf7, number(1)), element(0xf1, number(placeOf(group) - SEGMENT_START))),
        ),
      ),
    ),
  ]);
  // The length runs from the first byte after the segment's own head to the place just behind the
  // last group.
  const wholeSize = size(placeOf(groups) - SEGMENT_START);
  return Buffer.concat([FILE_HEAD, bytesOf(ID.segment), wholeSize, parts]);
}

function clusterOf(film: FilmParts, group: number, startSeconds: number, bytes?: number) {
  const { clip, subtitles } = film;
  const at = group % clip.groups.length;
  const left = String(film.number);
  const pictures = drawGroup(clip, at, startSeconds, (seconds) => ({ left, right: clockText(seconds) }));
  const blocks = pictures.map((units, picture) => ({
    ms: (picture * 1000) / PICTURES_PER_SECOND,
    block: block(1, (picture * 1000) / PICTURES_PER_SECOND, units.flatMap(withLength), picture === 0),
  }));
  for (const [sound, { frames }] of clip.sounds.entries()) {
    for (let frame = 0; frame < GROUP_SOUND_FRAMES; frame++) {
      // Worked out from the frame's index each time, so rounding errors do not add up: frame 1 is
      // at 21 ms and frame 3 at exactly 64 ms.
      const ms = Math.round((frame * SOUND_FRAME_SAMPLES * 1000) / SOUND_RATE);
      blocks.push({ ms, block: block(2 + sound, ms, [frames[at * GROUP_SOUND_FRAMES + frame]!], true) });
    }
  }
  for (const [track, { lines }] of subtitles.entries()) {
    for (const line of lines) {
      // Lines are timed from the start of the clip, so they repeat with it. In the clip's second
      // group, a line from 2500 ms starts at 2500 - 1920 = 580 ms. A line is written only in the
      // group where it starts.
      const ms = Math.round(line.fromMs - at * GROUP_SECONDS * 1000);
      if (ms < 0 || ms >= GROUP_SECONDS * 1000) continue;
      const shown = blockParts(2 + clip.sounds.length + track, ms, [text(line.text)], false);
      // A simple block cannot say how long it lasts, so a subtitle goes into a block group with a
      // duration.
      const lasts = element(0x9b, number(line.toMs - line.fromMs));
      blocks.push({ ms, block: element(0xa0, element(0xa1, ...shown), lasts) });
    }
  }
  // The sort is stable, so at equal times the picture stays before the sound and the sound before
  // the subtitles.
  blocks.sort((a, b) => a.ms - b.ms);
  const content = Buffer.concat([
    element(0xe7, number(Math.round(startSeconds * 1000))),
    ...blocks.map((entry) => entry.block),
  ]);
  // With 50,000 bytes of content and 50,300 wanted, 300 - 12 - 9 = 279 zeros fill the rest.
  // Content too large for the wanted size would make this negative, and Buffer.alloc would throw.
  const filling = bytes ? bytes - content.length - CLUSTER_HEAD - FILLING_HEAD : 0;
  return element(ID.cluster, content, element(ID.filling, Buffer.alloc(filling)));
}

const block = (...given: Parameters<typeof blockParts>) => element(0xa3, ...blockParts(...given));
function blockParts(track: number, ms: number, content: Buffer[], isKey: boolean) {
  // The high bit marks a track number of one byte. The next two bytes are the time within the
  // cluster, signed, which a group of 1920 ms fits easily.
  const head = Buffer.of(0x80 | track, 0, 0, isKey ? 0x80 : 0);
  head.writeInt16BE(ms, 1);
  return [head, ...content];
}

const track = (place: number, kind: number, codec: string, language: string, ...more: Buffer[]) =>
  element(
    0xae,
    ...[element(0xd7, number(place)), element(0x73c5, number(place)), element(0x83, number(kind))],
    ...[element(0x86, text(codec)), element(0x22b59c, text(language)), ...more],
  );
const isDefault = (flag: boolean) => element(0x88, number(flag ? 1 : 0));

const videoTrack = (clip: Clip) =>
  track(
    ...([1, 1, 'V_MPEG4/ISO/AVC', 'und', element(0x63a2, clip.videoSetUp)] as const),
    element(0x23e383, number(1e9 / PICTURES_PER_SECOND)),
    element(0xe0, element(0xb0, number(clip.width)), element(0xba, number(clip.height))),
  );

const soundTracks = ({ sounds }: Clip) =>
  sounds.map(({ language, title, setUp }, at) =>
    track(
      ...([2 + at, 2, 'A_AAC', language, element(0x63a2, setUp), element(0x536e, text(title))] as const),
      isDefault(at === 0),
      element(0xe1, element(0xb5, real(SOUND_RATE)), element(0x9f, number(1))),
    ),
  );

const subtitleTracks = ({ sounds }: Clip, subtitles: FilmParts['subtitles']) =>
  subtitles.map(({ language }, at) =>
    track(2 + sounds.length + at, 0x11, 'S_TEXT/UTF8', language, isDefault(false)),
  );

function element(id: number, ...content: Buffer[]) {
  const bytes = content.reduce((sum, part) => sum + part.length, 0);
  return Buffer.concat([bytesOf(id), size(bytes), ...content]);
}

function bytesOf(id: number) {
  const digits = id.toString(16);
  return Buffer.from(digits.length % 2 ? `0${digits}` : digits, 'hex');
}

/** Always eight bytes, so that lengths can be told before the content is known. */
function size(bytes: number) {
  const field = Buffer.alloc(8);
  // The leading 1 announces a length of eight bytes and leaves 56 bits for the value: 300 becomes
  // 01 00 00 00 00 00 01 2c.
  field.writeBigUInt64BE(BigInt(bytes) | (1n << 56n));
  return field;
}
/**
 * The fixed width keeps the length of the head the same whatever places the index holds.
 */
function number(value: number) {
  const field = Buffer.alloc(8);
  field.writeBigUInt64BE(BigInt(Math.round(value)));
  return field;
}
function real(value: number) {
  const field = Buffer.alloc(8);
  field.writeDoubleBE(value);
  return field;
}
const text = (value: string) => Buffer.from(value);

/**
 * Built while the module loads, so it has to stand below text, which is a const.
 */
const FILE_HEAD = element(
  ID.head,
  ...[element(0x4282, text('matroska')), element(0x4287, number(4)), element(0x4285, number(2))],
);
/** Places in the index count from here. */
const SEGMENT_START = FILE_HEAD.length + 12;
/**
 * Four bytes of id and eight of size. The filling's id has one byte, hence 9.
 */
const CLUSTER_HEAD = 12;
const FILLING_HEAD = 9;
