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
  return new TextDecoder('windows-1252').decode(bytes);
}
