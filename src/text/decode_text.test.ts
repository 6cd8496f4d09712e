import { expect, it } from 'vitest';
import { decodeText } from './decode_text.ts';

it.each([
  ['été', '', [0xc3, 0xa9, 0x74, 0xc3, 0xa9]],
  ['été', '', [0xe9, 0x74, 0xe9]], // no charset, and not valid UTF-8
  ['été', 'text/html; charset="ISO-8859-1"', [0xe9, 0x74, 0xe9]],
  ['été', 'text/html; charset=unheard-of', [0xc3, 0xa9, 0x74, 0xc3, 0xa9]],
  ['é', '', [0xc3, 0xa9, 0xc3]], // cut off in the middle of a character
  ['{}', 'application/json', [0xef, 0xbb, 0xbf, 0x7b, 0x7d]], // with a byte order mark
])('reads "%s" from "%s"', (text, type, bytes) => expect(decodeText(new Uint8Array(bytes), type)).toBe(text));
