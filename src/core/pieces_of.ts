/**
 * Iterates over a stream, which not every browser can do natively. Cancels the stream
 * when the caller stops early.
 */
export async function* piecesOf(body: ReadableStream<Uint8Array>) {
  const reader = body.getReader();
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) yield piece.value;
  } finally {
    await reader.cancel();
  }
}
