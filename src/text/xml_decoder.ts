import { decodeWindows1252 } from './decode_text.ts';
import { isWithinLetter, widthOf } from './m3u/text_bytes.ts';

type Decode = (bytes: Uint8Array) => string;

const LESS_THAN = 0x3c;

/**
 * Returns a function that decodes an XML document piece by piece, in the encoding that its first bytes tell.
 */
export function xmlDecoder(start: Uint8Array): Decode {
  const encoding = encodingOf(start);
  if (encoding === 'utf-8') return decodeAsUtf8();
  if (encoding === 'windows-1252') return decodeWindows1252;
  const decoder = new TextDecoder(encoding);
  return (bytes) => decoder.decode(bytes, { stream: true });
}

function encodingOf(start: Uint8Array) {
  const [first, second] = start;
  if ((first === 0xff && second === 0xfe) || (first === LESS_THAN && second === 0)) return 'utf-16le';
  if ((first === 0xfe && second === 0xff) || (first === 0 && second === LESS_THAN)) return 'utf-16be';
  const declared = /<\?xml[^>]*encoding\s*=\s*["']([^"']*)/i.exec(String.fromCharCode(...start))?.[1];
  try {
    const { encoding } = new TextDecoder(declared);
    // The declaration itself has shown that its characters have one byte.
    return encoding.startsWith('utf-16') ? 'utf-8' : encoding;
  } catch {
    return 'utf-8'; // nobody knows that name
  }
}

/** Guides are put together from many sources, so each text that is no UTF-8 is read as Latin-1 by itself. */
function decodeAsUtf8(): Decode {
  const utf8 = new TextDecoder();
  /** A letter whose last bytes have not arrived. */
  let rest = new Uint8Array();
  return (bytes) => {
    const known = rest.length === 0 ? bytes : joined(rest, bytes);
    const whole = known.subarray(0, endOfWholeLetters(known));
    rest = known.slice(whole.length);
    const text = utf8.decode(whole);
    return text.includes('\ufffd') ? decodeEachText(whole) : text;
  };
}

function joined(one: Uint8Array, other: Uint8Array) {
  const both = new Uint8Array(one.length + other.length);
  both.set(one);
  both.set(other, one.length);
  return both;
}

function endOfWholeLetters(bytes: Uint8Array) {
  let last = bytes.length - 1;
  while (last > bytes.length - 4 && isWithinLetter(bytes[last] ?? 0)) last--;
  return last + widthOf(bytes[last] ?? 0) > bytes.length ? last : bytes.length;
}

const strictUtf8 = new TextDecoder('utf-8', { fatal: true });

function decodeEachText(bytes: Uint8Array) {
  const texts: string[] = [];
  for (let from = 0; from < bytes.length; ) {
    const next = bytes.indexOf(LESS_THAN, from + 1);
    const text = bytes.subarray(from, next < 0 ? undefined : next);
    from += text.length;
    try {
      texts.push(strictUtf8.decode(text));
    } catch {
      texts.push(decodeWindows1252(text));
    }
  }
  return texts.join('');
}
