/** The time stamps of SubRip and WebVTT, MicroDVD, MPL2 and SAMI, and the sections of SubStation Alpha. */
const SIGNS = /\d[:,.]\d+\s*-->|^\{\d+\}\{\d+\}|^\[\d+\]\[\d+\]|<sync\b|^\[(?:script info|events)\]/im;
const FIRST_BYTES = 64 * 1024;

/**
 * Whether these are subtitles. Servers also send web pages and archives under the name of a subtitle file.
 */
export function isSubtitleFile(bytes: Uint8Array) {
  // Byte by byte, so that the signs are found in any encoding. UTF-16 puts a zero
  // beside each of their letters.
  const text = new TextDecoder('latin1').decode(bytes.subarray(0, FIRST_BYTES)).replaceAll('\0', '');
  return SIGNS.test(text);
}
