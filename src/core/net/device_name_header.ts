/** Headers allow only ASCII. `plainName` is the name folded to ASCII, and may be empty. */
export function deviceNameHeader(name: string, plainName: string | null) {
  return plainName || `device-${hash(new TextEncoder().encode(name))}`;
}

/** FNV-1a, 32 bits. */
function hash(bytes: Uint8Array) {
  let sum = 0x811c9dc5;
  for (const byte of bytes) sum = Math.imul(sum ^ byte, 16777619) >>> 0;
  return sum.toString(16).padStart(8, '0');
}
