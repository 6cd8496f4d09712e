import { textOf } from '#sources/catalogue/row_facts.ts';

/**
 * Many servers send the texts of their guide in Base64, and none says so. Short words can be both: "Star" is left alone
 * unless the texts beside it are encoded.
 */
export function decodeGuideTexts(texts: readonly unknown[]): string[] {
  const plain = texts.map((text) => textOf(text) ?? '');
  const decoded = plain.map(decode);
  const isEncoded = decoded.some((text, i) => text !== null && isTelling(plain[i]!));
  return plain.map((text, i) => (isEncoded ? decoded[i] : null) ?? text);
}

/** No word of a language has this form by chance. */
const isTelling = (text: string) => text.length > 8 || text.endsWith('=');

function decode(text: string) {
  const encoded = text.replace(/[\r\n]/g, '');
  if (encoded === '' || encoded.length % 4 !== 0 || !/^[A-Za-z0-9+/]+={0,2}$/.test(encoded)) return null;
  const bytes = atob(encoded);
  if (btoa(bytes) !== encoded) return null;
  try {
    const decoded = UTF8.decode(Uint8Array.from(bytes, (byte) => byte.charCodeAt(0)));
    return /\p{Cc}(?<![\n\r\t])/u.test(decoded) ? null : decoded;
  } catch {
    // Bytes that are no text: it was a plain one.
    return null;
  }
}
const UTF8 = new TextDecoder('utf-8', { fatal: true });
