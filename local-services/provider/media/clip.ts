import { readFile } from 'node:fs/promises';

/** The encoded video and audio of a clip. */
export interface Clip {
  width: number;
  height: number;
  /** Each group begins with a key frame. */
  groups: Buffer[][];
  /** Decoder set-up as MP4 and Matroska hold it. */
  videoSetUp: Buffer;
  sounds: { language: string; title: string; setUp: Buffer; frames: Buffer[]; format: Buffer }[];
  /** How MP4 describes what a track holds; of the sounds above, too. */
  videoFormat: Buffer;
  subtitleFormat: Buffer;
}

export const PICTURES_PER_SECOND = 25;
export const SOUND_RATE = 48_000;
export const SOUND_FRAME_SAMPLES = 1024;
/** The length of a group of pictures. It holds a whole number of both video and audio frames. */
export const GROUP_SECONDS = 1.92;
const GROUP_PICTURES = GROUP_SECONDS * PICTURES_PER_SECOND;
export const GROUP_SOUND_FRAMES = (GROUP_SECONDS * SOUND_RATE) / SOUND_FRAME_SAMPLES;

/** A format begins with a version, a count, and the size and name of the only entry. */
const FORMAT_HEAD = 16;

export async function readClip(file: URL): Promise<Clip> {
  const bytes = await readFile(file);
  const tracks = all(bytes, ['moov', 'trak']).map((track) => readTrack(track, bytes));
  const video = tracks.find(({ kind }) => kind === 'vide')!;
  const groups: Buffer[][] = [];
  for (let at = 0; at < video.frames.length; at += GROUP_PICTURES) {
    groups.push(video.frames.slice(at, at + GROUP_PICTURES));
  }
  // Fixed fields of a picture format lie before its set-up.
  const [width, height] = [24, 26].map((at) => video.format.readUInt16BE(FORMAT_HEAD + at)) as [
    number,
    number,
  ];
  return {
    width,
    height,
    groups,
    videoSetUp: first(video.format.subarray(FORMAT_HEAD + 78), ['avcC']),
    videoFormat: video.format,
    subtitleFormat: tracks.find(({ kind }) => kind !== 'vide' && kind !== 'soun')!.format,
    sounds: tracks
      .filter(({ kind }) => kind === 'soun')
      .map(({ language, title, format, frames }) => ({
        language,
        title,
        setUp: soundSetUp(first(format.subarray(FORMAT_HEAD + 28), ['esds'])),
        frames,
        format,
      })),
  };
}

function readTrack(track: Buffer, file: Buffer) {
  const handler = first(track, ['mdia', 'hdlr']);
  const language = first(track, ['mdia', 'mdhd']).readUInt16BE(20);
  const table = first(track, ['mdia', 'minf', 'stbl']);
  const format = first(table, ['stsd']);
  return {
    kind: handler.toString('latin1', 8, 12),
    title: handler.subarray(24).toString().replaceAll('\0', ''),
    // Three letters of five bits.
    language: String.fromCharCode(...[10, 5, 0].map((shift) => 0x60 + ((language >> shift) & 31))),
    format,
    frames: readFrames(table, file),
  };
}

function readFrames(table: Buffer, file: Buffer) {
  const [sizes, chunks, runs] = ['stsz', 'stco', 'stsc'].map((name) => first(table, [name])) as [
    Buffer,
    Buffer,
    Buffer,
  ];
  const frames: Buffer[] = [];
  let run = 0;
  for (let chunk = 0; chunk < chunks.readUInt32BE(4); chunk++) {
    const isNextRun = run + 1 < runs.readUInt32BE(4) && runs.readUInt32BE(8 + 12 * (run + 1)) === chunk + 1;
    if (isNextRun) run++;
    let at = chunks.readUInt32BE(8 + 4 * chunk);
    for (let left = runs.readUInt32BE(12 + 12 * run); left > 0; left--) {
      const size = sizes.readUInt32BE(4) || sizes.readUInt32BE(12 + 4 * frames.length);
      frames.push(file.subarray(at, at + size));
      at += size;
    }
  }
  return frames;
}

/** The innermost of the nested descriptors, with tag 5. */
function soundSetUp(descriptors: Buffer) {
  let at = descriptors.indexOf(Buffer.of(5, 0x80, 0x80, 0x80)) + 4;
  if (at === 3) at = descriptors.indexOf(5, 20) + 1;
  return descriptors.subarray(at + 1, at + 1 + descriptors[at]!);
}

const first = (boxes: Buffer, path: string[]) => all(boxes, path)[0]!;

function all(boxes: Buffer, path: string[]): Buffer[] {
  const found: Buffer[] = [];
  for (let at = 0; at + 8 <= boxes.length; ) {
    const size = boxes.readUInt32BE(at);
    if (size < 8) break;
    const inside = boxes.subarray(at + 8, at + size);
    if (boxes.toString('latin1', at + 4, at + 8) === path[0]) {
      found.push(...(path.length === 1 ? [inside] : all(inside, path.slice(1))));
    }
    at += size;
  }
  return found;
}
