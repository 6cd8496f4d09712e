/*
 * Lays the film out as ftyp, moov and one mdat whose content is made group by group. mp4Film first
 * runs turnsOf over at most 50 groups and notes the size of each sample and the offset of each
 * track's turn. writeHead stretches those measurements over the whole film to fill the sample
 * tables, and makePiece runs turnsOf again for the bytes themselves. Groups are not padded here,
 * so the tables hold only while a group has the same sample lengths and order as the measured one
 * it repeats.
 */
import {
  GROUP_SECONDS,
  GROUP_SOUND_FRAMES,
  PICTURES_PER_SECOND,
  SOUND_FRAME_SAMPLES,
  SOUND_RATE,
} from './clip.ts';
import { clockText, drawGroup, withLength } from './drawn_group.ts';
import type { FilmParts } from './matroska.ts';
import { RepeatingFile } from './repeating_file.ts';

/** Players read a file from front to back only if its tracks take turns at least once a second. */
const TURNS_IN_GROUP = 2;
/**
 * 1920 / 2 = 960 ms.
 */
const TURN_MS = (GROUP_SECONDS * 1000) / TURNS_IN_GROUP;
/** After 96 s the clip begins again just as the clock changes, so the sizes of all samples repeat. */
const ROUND_GROUPS = 50;

interface Track {
  handler: 'vide' | 'soun' | 'sbtl';
  name: string;
  language: string;
  /**
   * The content of an stsd box without its head, which trackBox puts back.
   */
  format: Buffer;
  /** The box that each kind of track has of its own. */
  head: Buffer;
  ticksPerSecond: number;
  /**
   * A sample lasts sampleTicks / ticksPerSecond seconds, for sound 1024 / 48,000.
   */
  sampleTicks: number;
  /** Players choose the first track of each kind, and no subtitles. */
  isDefault: boolean;
}

/** What repeats after each round. */
interface Measured {
  /** Of all samples. */
  sizes: number[];
  /** Where the samples of each turn begin within their group. */
  offsets: number[];
}

/** The same film as an MP4 file whose index comes first. */
export function mp4Film(film: FilmParts) {
  const tracks = tracksOf(film).map((track) => ({ ...track, sizes: [], offsets: [] }) as Track & Measured);
  const groupSizes: number[] = [];
  for (let group = 0; group < Math.min(ROUND_GROUPS, film.groups); group++) {
    let bytes = 0;
    // Offsets count from the start of the group in file order. If the tracks take 900, 300 and 20
    // bytes in the first turn, they begin at 0, 900 and 1200, and the second turn goes on at 1220.
    for (const [at, samples] of turnsOf(film, group).flatMap((turn) => [...turn.entries()])) {
      tracks[at]!.offsets.push(bytes);
      for (const { length } of samples) {
        tracks[at]!.sizes.push(length);
        bytes += length;
      }
    }
    groupSizes.push(bytes);
  }
  return new RepeatingFile({
    sizes: groupSizes,
    pieces: film.groups,
    writeHead: (placeOf) => writeHead(film, tracks, placeOf),
    // Flattening joins turns, tracks and samples in the same order in which the offsets were
    // counted.
    makePiece: (group) => Buffer.concat(turnsOf(film, group).flat(2)),
  });
}

/** The samples of a group by turn and track. Each turn has equally many of a track. */
function turnsOf({ clip, number, subtitles }: FilmParts, group: number): Buffer[][][] {
  const left = String(number);
  // Sound and subtitles repeat with the clip, while the clock in the picture runs on with the
  // group's own number.
  const at = group % clip.groups.length;
  const tracks = [
    drawGroup(clip, group, group * GROUP_SECONDS, (seconds) => ({ left, right: clockText(seconds) })).map(
      (units) => Buffer.concat(units.flatMap(withLength)),
    ),
    ...clip.sounds.map(({ frames }) => frames.slice(at * GROUP_SOUND_FRAMES, (at + 1) * GROUP_SOUND_FRAMES)),
    ...subtitles.map(({ lines }) =>
      Array.from({ length: TURNS_IN_GROUP }, (_, turn) => {
        // Each turn has one subtitle sample, chosen by the middle of the turn: in the clip's
        // second group the first turn looks at 2.5 * 960 = 2400 ms. With no line there, an empty
        // sample keeps the count equal.
        const ms = (at * TURNS_IN_GROUP + turn + 0.5) * TURN_MS;
        return subtitle(lines.find(({ fromMs, toMs }) => fromMs <= ms && ms < toMs)?.text ?? '');
      }),
    ),
  ];
  return Array.from({ length: TURNS_IN_GROUP }, (_, turn) =>
    tracks.map((samples) => {
      // Must come out whole: 48 pictures give 24 a turn, 90 sound frames 45, and two subtitles
      // one.
      const inTurn = samples.length / TURNS_IN_GROUP;
      return samples.slice(turn * inTurn, (turn + 1) * inTurn);
    }),
  );
}

/**
 * A text sample starts with its length in bytes, not characters, as 16 bits.
 */
function subtitle(text: string) {
  const [head, content] = [Buffer.alloc(2), Buffer.from(text)];
  head.writeUInt16BE(content.length);
  return Buffer.concat([head, content]);
}

/**
 * The order must match that of turnsOf, since samples and tracks are paired by index alone.
 */
const tracksOf = ({ clip, subtitles }: FilmParts): Track[] => [
  {
    ...{ handler: 'vide', name: 'Video', language: 'und', format: clip.videoFormat, isDefault: true },
    ...{ head: box('vmhd', numbers(1, 0, 0)), ticksPerSecond: PICTURES_PER_SECOND, sampleTicks: 1 },
  },
  ...clip.sounds.map(({ title, language, format }, at): Track => {
    const times = { ticksPerSecond: SOUND_RATE, sampleTicks: SOUND_FRAME_SAMPLES };
    const head = box('smhd', numbers(0, 0));
    return { handler: 'soun', name: title, language, format, head, ...times, isDefault: at === 0 };
  }),
  ...subtitles.map(({ language }): Track => {
    const times = { ticksPerSecond: 1000, sampleTicks: TURN_MS };
    const [head, format] = [box('nmhd', numbers(0)), clip.subtitleFormat];
    return { handler: 'sbtl', name: 'Subtitles', language, format, head, ...times, isDefault: false };
  }),
];

function writeHead(film: FilmParts, tracks: (Track & Measured)[], placeOf: (group: number) => number) {
  const ms = Math.round(film.groups * GROUP_SECONDS * 1000);
  const movie = numbers(0, 0, 0, 1000, ms, 2 ** 16, FULL_VOLUME, 0, 0, ...UPRIGHT, 0, 0, 0, 0, 0, 0);
  return Buffer.concat([
    box('ftyp', Buffer.from('isom\0\0\x02\0isomiso2avc1mp41')),
    box(
      'moov',
      box('mvhd', movie, numbers(tracks.length + 1)),
      ...tracks.map((track, at) => trackBox(film, track, at + 1, ms, placeOf)),
    ),
    numbers(placeOf(film.groups) - placeOf(0) + BOX_HEAD),
    Buffer.from('mdat'),
  ]);
}

function trackBox(
  { clip, groups }: FilmParts,
  track: Track & Measured,
  id: number,
  ms: number,
  placeOf: (group: number) => number,
) {
  const { handler, name, language, ticksPerSecond } = track;
  const volume = handler === 'soun' ? FULL_VOLUME : 0;
  const [width, height] = handler === 'vide' ? [clip.width, clip.height] : [0, 0];
  // Packs three letters into five bits each: "eng" is 5, 14 and 7, so 5 * 1024 + 14 * 32 + 7 =
  // 5575. It is later moved to the upper half of its field.
  const letters = [...language].reduce((code, letter) => code * 32 + letter.charCodeAt(0) - 0x60, 0);
  // The first value holds the flags: 2 puts the track in the movie and 1 more enables it.
  const about = [track.isDefault ? 3 : 2, 0, 0, id, 0, ms, 0, 0, 0, volume];
  return box(
    'trak',
    box('tkhd', numbers(...about, ...UPRIGHT, width * 2 ** 16, height * 2 ** 16)),
    box(
      'mdia',
      box(
        'mdhd',
        numbers(0, 0, 0, ticksPerSecond, Math.round((ms * ticksPerSecond) / 1000), letters * 2 ** 16),
      ),
      box('hdlr', numbers(0, 0), Buffer.from(handler), numbers(0, 0, 0), Buffer.from(`${name}\0`)),
      box(
        'minf',
        track.head,
        box('dinf', box('dref', numbers(0, 1), box('url ', numbers(1)))),
        box('stbl', box('stsd', track.format), ...sampleTables(track, groups, placeOf)),
      ),
    ),
  );
}

/** Where each sample lies, how large it is and how long it lasts. */
function sampleTables(
  { handler, sampleTicks, sizes, offsets }: Track & Measured,
  groups: number,
  placeOf: (group: number) => number,
) {
  const turns = groups * TURNS_IN_GROUP;
  // Both lists cover the measured groups only, so their ratio is the samples in a turn: 50 groups
  // of pictures give 2400 / 100 = 24.
  const inTurn = sizes.length / offsets.length;
  // Covers the whole film. Buffer.alloc below repeats the measured sizes until each of these
  // samples has one.
  const samples = turns * inTurn;
  // Each turn of a track is one chunk. With 100 measured offsets, turn 101 lies in group 50 and
  // takes that group's place plus offset 1.
  const places = Array.from(
    { length: turns },
    (_, turn) => placeOf(Math.floor(turn / TURNS_IN_GROUP)) + offsets[turn % offsets.length]!,
  );
  // Samples count from 1 and each group opens with a key frame, so with 24 pictures a turn these
  // are 1, 49, 97 and so on.
  const keys = Array.from({ length: groups }, (_, group) => group * TURNS_IN_GROUP * inTurn + 1);
  return [
    box('stts', numbers(0, 1, samples, sampleTicks)),
    ...(handler === 'vide' ? [box('stss', numbers(0, groups, ...keys))] : []),
    box('stsc', numbers(0, 1, 1, inTurn, 1)),
    box('stsz', numbers(0, 0, samples), Buffer.alloc(samples * 4, numbers(...sizes))),
    box('stco', numbers(0, turns, ...places)),
  ];
}

const BOX_HEAD = 8;
/**
 * A volume of 1.0 as 8.8 fixed point, in the upper half of a 32-bit field.
 */
const FULL_VOLUME = 2 ** 24;
/** The matrix of a picture that is not turned. */
const UPRIGHT = [2 ** 16, 0, 0, 0, 2 ** 16, 0, 0, 0, 2 ** 30];

function box(name: string, ...content: Buffer[]) {
  // The sum starts at the head's size because a box counts its own head.
  const bytes = content.reduce((sum, part) => sum + part.length, BOX_HEAD);
  return Buffer.concat([numbers(bytes), Buffer.from(name), ...content]);
}

/**
 * Each value has to be a whole number from 0 to 2 ** 32 - 1. writeUInt32BE throws on a larger one,
 * which limits chunk places and the mdat size to below 4 GiB.
 */
function numbers(...values: number[]) {
  const fields = Buffer.alloc(values.length * 4);
  for (const [at, value] of values.entries()) fields.writeUInt32BE(value, at * 4);
  return fields;
}
