/**
 * Unpacks a body that is a gzip file itself. Goes by the first bytes, because servers send gzip with and without
 * saying so. `onBytes` receives the length of each piece as it was sent.
 */
export async function inflatedIfGzip(
  body: ReadableStream<Uint8Array>,
  onBytes?: (length: number) => void,
): Promise<ReadableStream<Uint8Array>> {
  const reader = body.getReader();
  let first = (await reader.read()).value;
  const isGzip = first?.[0] === 0x1f && first[1] === 0x8b;
  const counted = new ReadableStream<Uint8Array<ArrayBuffer>>({
    async pull(controller) {
      const chunk = first ?? (await reader.read()).value;
      first = undefined;
      if (!chunk) return controller.close();
      onBytes?.(chunk.length);
      controller.enqueue(chunk as Uint8Array<ArrayBuffer>);
    },
    cancel: () => reader.cancel(),
  });
  return isGzip ? counted.pipeThrough(new DecompressionStream('gzip')) : counted;
}
