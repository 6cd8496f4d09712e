/*
 * Finds the codecs, picture size and sound format in the first bytes of a transport stream. The
 * packets are sorted by stream, table 0 leads to the programme map, and the map gives the type and
 * id of each stream. The first known video and audio stream are then looked into. The input may be
 * cut off anywhere, so each step checks lengths and leaves out what it cannot read.
 */
import { unescapeUnit } from '../../provider/media/bits.ts';

const PACKET_BYTES = 188;
const SYNC_BYTE = 0x47;
/** By the stream type in the programme map. */
const VIDEO_CODECS: Record<number, string> = { 1: 'mpeg1video', 2: 'mpeg2video', 27: 'h264', 36: 'hevc' };
const AUDIO_CODECS: Record<number, string> = {
  3: 'mp2',
  4: 'mp2',
  15: 'aac',
  17: 'aac',
  129: 'ac3',
  135: 'eac3',
};
const AAC_RATES = [
  96_000, 88_200, 64_000, 48_000, 44_100, 32_000, 24_000, 22_050, 16_000, 12_000, 11_025, 8000,
];
const H264_PROFILES: Record<number, string> = { 66: 'Baseline', 77: 'Main', 100: 'High', 110: 'High 10' };

/** Reads what the first bytes of a transport stream tell. Returns undefined for anything else. */
export function analyseStream(bytes: Buffer) {
  // One matching byte could be chance; a second one exactly a packet later is required, so fewer
  // than 189 bytes are refused.
  if (bytes[0] !== SYNC_BYTE || bytes[PACKET_BYTES] !== SYNC_BYTE) return undefined;
  const payloads = payloadsByPid(bytes);
  const streams = streamsOf(payloads);
  const video = streams.find(({ type }) => type in VIDEO_CODECS);
  const audio = streams.find(({ type }) => type in AUDIO_CODECS);
  const videoCodec = video && VIDEO_CODECS[video.type];
  return {
    containerFormat: 'mpegts',
    videoCodec,
    ...(video && videoCodec === 'h264' && readH264(payloads.get(video.pid))),
    audioCodec: audio && AUDIO_CODECS[audio.type],
    ...(audio?.type === 15 && readAdts(payloads.get(audio.pid))),
  };
}

/** Joins each stream's packets, beginning with the first one that starts a table or a frame. */
function payloadsByPid(bytes: Buffer) {
  const pieces = new Map<number, Buffer[]>();
  // Stops at a packet that is cut off or does not begin with the sync byte.
  for (let at = 0; at + PACKET_BYTES <= bytes.length && bytes[at] === SYNC_BYTE; at += PACKET_BYTES) {
    const pid = bytes.readUInt16BE(at + 1) & 0x1fff;
    if (bytes[at + 1]! & 0x40 && !pieces.has(pid)) pieces.set(pid, []);
    // Some packets carry extra fields between the head of 4 bytes and the payload, led by a length
    // byte. A length of 7 puts the payload at 5 + 7 = 12, and 183 leaves none.
    const headBytes = bytes[at + 3]! & 0x20 ? 5 + bytes[at + 4]! : 4;
    pieces.get(pid)?.push(bytes.subarray(at + headBytes, at + PACKET_BYTES));
  }
  return new Map(Array.from(pieces, ([pid, parts]) => [pid, Buffer.concat(parts)]));
}

function streamsOf(payloads: Map<number, Buffer>) {
  /** A table without its eight bytes of header and its checksum. */
  const tableOf = (pid: number) => {
    const payload = payloads.get(pid) ?? Buffer.alloc(0);
    // The first byte tells how many bytes to skip before the table begins.
    const table = payload.subarray(1 + (payload[0] ?? 0));
    // The length counts from byte 3 and includes 4 bytes of checksum, so the content ends at 3 +
    // length - 4. A length of 13 leaves bytes 8 to 11, room for one programme.
    return table.length < 3
      ? Buffer.alloc(0)
      : table.subarray(8, Math.max(8, (table.readUInt16BE(1) & 0xfff) - 1));
  };
  const programmes = tableOf(0);
  // Programme 0 names the network, not a channel.
  const first = programmes.length >= 4 && programmes.readUInt16BE(0) === 0 ? 4 : 0;
  if (programmes.length < first + 4) return [];
  const map = tableOf(programmes.readUInt16BE(first + 2) & 0x1fff);
  const streams: { type: number; pid: number }[] = [];
  if (map.length < 4) return streams;
  // Entries follow the programme's descriptors and take 5 bytes plus their own: with 6 bytes of
  // descriptors in both places, they begin at 10 and 21.
  for (
    let at = 4 + (map.readUInt16BE(2) & 0xfff);
    at + 5 <= map.length;
    at += 5 + (map.readUInt16BE(at + 3) & 0xfff)
  )
    streams.push({ type: map[at]!, pid: map.readUInt16BE(at + 1) & 0x1fff });
  return streams;
}

function readAdts(payload: Buffer | undefined) {
  // Skips the packet header, whose byte 8 gives the length of its optional part: a 5 there puts
  // the sound at 14.
  const frame = payload?.subarray(9 + (payload[8] ?? 0));
  if (!frame || frame.length < 4 || frame.readUInt16BE(0) >> 4 !== 0xfff) return {};
  const layout = (frame.readUInt16BE(2) >> 6) & 7;
  // A third byte of 0x4c holds index 3, so 48,000 Hz. Layout 7 means 8 channels, and 0 states no
  // number.
  return {
    audioSampleRate: AAC_RATES[(frame[2]! >> 2) & 15],
    audioChannels: layout === 7 ? 8 : layout || undefined,
  };
}

/** Reads the picture size from the first sequence parameter set. */
function readH264(payload: Buffer | undefined) {
  // Looks for 0, 0, 1 and a unit of type 7. The mask drops the two priority bits, so 0x67 and 0x27
  // both match.
  const start = payload?.findIndex(
    (byte, at) =>
      byte === 1 && payload[at - 1] === 0 && payload[at - 2] === 0 && (payload[at + 1]! & 0x9f) === 7,
  );
  if (!payload || start === undefined || start < 0) return {};
  const unit = Buffer.from(unescapeUnit(payload.subarray(start + 2, start + 258)));
  let position = 0;
  // Past the end it reads ones, which lets the loop in the function below stop on cut input.
  const bits = (count: number) => {
    let value = 0;
    for (let i = 0; i < count; i++, position++)
      value = value * 2 + (((unit[position >> 3] ?? 255) >> (7 - (position & 7))) & 1);
    return value;
  };
  // Reads an Exp-Golomb number: 00110 has two zeros, so 2 ** 2 - 1 plus the last two bits, 2,
  // makes 5.
  const number = () => {
    let zeros = 0;
    while (bits(1) === 0) zeros++;
    return 2 ** zeros - 1 + bits(zeros);
  };

  const profile = bits(8);
  const videoProfile = H264_PROFILES[profile];
  bits(16); // constraints, level
  number(); // id
  if (profile >= 100) {
    // Only 4:2:0 without scaling lists is read any further.
    const chromaFormat = number();
    number(); // luma depth
    number(); // chroma depth
    bits(1);
    if (chromaFormat !== 1 || bits(1)) return { videoProfile };
  }
  number(); // frame numbers
  const orderType = number();
  if (orderType === 1) return { videoProfile };
  if (orderType === 0) number();
  number(); // reference frames
  bits(1);
  // Sizes are stored in blocks of 16 pixels, less one.
  const [columns, rows] = [number() + 1, number() + 1];
  // A 0 here means rows are counted per field, which doubles the height and adds one more flag to
  // skip.
  const fields = bits(1) ? 1 : 2;
  bits(fields);
  const [left = 0, right = 0, top = 0, bottom = 0] = bits(1) ? [number(), number(), number(), number()] : [];
  // 68 rows give 1088 lines; a bottom crop of 4 removes 8 and leaves 1080, so FHD.
  const videoHeight = (rows * 16 - 2 * (top + bottom)) * fields;
  return {
    videoProfile,
    videoWidth: columns * 16 - 2 * (left + right),
    videoHeight,
    videoResolutionLabel:
      videoHeight >= 2160 ? '4K' : videoHeight >= 1080 ? 'FHD' : videoHeight >= 720 ? 'HD' : 'SD',
  };
}
