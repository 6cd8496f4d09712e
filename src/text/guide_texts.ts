import { withoutEntities } from './entities.ts';
import { nonEmptyText } from './row_values.ts';

/** How some guides colour and stress their texts: "[COLOR yellow]News[/COLOR]". */
const MARKS = /\[\/?(?:COLOR(?:[\s=][^\]]*)?|B|I)\]/g;

/** The title or the description of a programme as a viewer reads it. */
export const guideText = (text: string) => withoutEntities(text).replace(MARKS, '');

/**
 * Many servers send guide texts in Base64 without saying so. A short word such as "Star" is also valid
 * Base64, so it is only decoded when the texts beside it are clearly encoded.
 */
export function decodeGuideTexts(texts: readonly unknown[]): string[] {
  const plain = texts.map((text) => nonEmptyText(text) ?? '');
  const decoded = plain.map(decode);
  const isEncoded = decoded.some((text, i) => text !== null && isClearlyEncoded(plain[i]!));
  return plain.map((text, i) => guideText((isEncoded ? decoded[i] : null) ?? text));
}

/** An ordinary word is very unlikely to be valid Base64 of this form. */
const isClearlyEncoded = (text: string) => text.length > 8 || text.endsWith('=');

function decode(text: string) {
  const encoded = text.replace(/[\r\n]/g, '');
  if (encoded === '' || encoded.length % 4 !== 0 || !/^[A-Za-z0-9+/]+={0,2}$/.test(encoded)) return null;
  const bytes = atob(encoded);
  if (btoa(bytes) !== encoded) return null;
  try {
    const decoded = UTF8.decode(Uint8Array.from(bytes, (byte) => byte.charCodeAt(0)));
    return /\p{Cc}(?<![\n\r\t])/u.test(decoded) ? null : decoded;
  } catch {
    // The bytes are not UTF-8, so the text was not encoded.
    return null;
  }
}
const UTF8 = new TextDecoder('utf-8', { fatal: true });
