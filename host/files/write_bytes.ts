import type { FileHandle } from 'node:fs/promises';

/** Writes all bytes, even when the system accepts only a part at a time. */
export async function writeBytes(file: FileHandle, pieces: readonly Uint8Array[], at: number) {
  let left = pieces;
  while (left.length) {
    const { bytesWritten } = await file.writev(left, at);
    at += bytesWritten;
    left = without(left, bytesWritten);
  }
}

function without(pieces: readonly Uint8Array[], bytes: number) {
  let index = 0;
  while (index < pieces.length && bytes >= pieces[index]!.length) bytes -= pieces[index++]!.length;
  const [cut, ...rest] = pieces.slice(index);
  return cut ? [cut.subarray(bytes), ...rest] : [];
}
