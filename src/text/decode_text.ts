/** Without a charset the bytes are read as UTF-8, or as Windows-1252 when they are not valid UTF-8. */
export function decodeText(bytes: Uint8Array, contentType = '') {
  const charset = /charset\s*=\s*["']?([\w.:-]+)/i.exec(contentType)?.[1];
  for (const label of charset ? [charset, 'utf-8'] : ['utf-8'])
    try {
      // As a stream, because a body may end in the middle of a character.
      return new TextDecoder(label, { fatal: true }).decode(bytes, { stream: true });
    } catch {
      // The charset is unknown or does not fit the bytes. The last one in the list always fits.
    }
  return decodeWindows1252(bytes);
}

/** What windows-1252 has at 0x80 to 0x9f. Node 20 decodes these bytes as control characters. */
const WINDOWS_1252 = '€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ';
const windows1252 = new TextDecoder('windows-1252');

export const decodeWindows1252 = (bytes: Uint8Array) =>
  windows1252
    .decode(bytes)
    .replace(/[\x80-\x9f]/g, (character) => WINDOWS_1252[character.charCodeAt(0) - 0x80]!);
