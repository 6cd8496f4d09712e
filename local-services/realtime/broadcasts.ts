/*
 * Translates between binary broadcast frames and the message shape that `readMessage` yields for
 * JSON, with a head of seven bytes on the way in and five on the way out.
 */
import { textOf } from '../unknown.ts';

/** Broadcasts are binary: the lengths first, then the strings, then the payload. */
const PUSH = 3;
const DELIVERY = 4;
const PUSH_HEAD = 7;
const JSON_ENCODING = 1;

/** Returns null when the bytes are not a broadcast. */
export function readBroadcast(bytes: Buffer) {
  if (bytes.length < PUSH_HEAD || bytes[0] !== PUSH) return null;
  const [joinRef = '', ref = '', topic = '', event = '', meta = ''] = readTexts(bytes, [1, 2, 3, 4, 5]);
  // Lengths of 1, 1, 5, 5 and 0 add up to 12, so the payload starts at byte 7 + 12 = 19.
  const at = PUSH_HEAD + [1, 2, 3, 4, 5].reduce((sum, place) => sum + bytes.readUInt8(place), 0);
  const content = bytes.subarray(at);
  try {
    // With another encoding the payload stays a view into the received bytes, and `#passOn`
    // forwards it as binary.
    const payload = bytes[6] === JSON_ENCODING ? JSON.parse(content.toString()) : content;
    const more = meta ? { meta: JSON.parse(meta) } : {};
    return { joinRef, ref, topic, event: 'broadcast', payload: { event, payload, ...more } };
  } catch {
    return null; // broken JSON inside
  }
}

export function writeBroadcast(topic: string, { event, payload }: Record<string, unknown>) {
  const texts = [Buffer.from(topic), Buffer.from(textOf(event) ?? '')];
  const head = Buffer.from([DELIVERY, texts[0]!.length, texts[1]!.length, 0, 0]);
  return Buffer.concat([head, ...texts, payload as Buffer]);
}

function readTexts(bytes: Buffer, lengthsAt: number[]) {
  let at = PUSH_HEAD;
  return lengthsAt.map((place) => {
    const from = at;
    at += bytes.readUInt8(place);
    return bytes.toString('utf8', from, at);
  });
}
