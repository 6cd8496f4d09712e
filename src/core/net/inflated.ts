/**
 * Unpacks a body that is a gzip file itself. Goes by the first bytes, because servers send gzip with and without
 * saying so. `onBytes` receives the length of each piece as it was sent.
 */
export async function inflatedIfGzip(
  body: ReadableStream<Uint8Array>,
  onBytes?: (length: number) => void,
): Promise<ReadableStream<Uint8Array>> {
  const reader = body.getReader();
  const held: Uint8Array[] = [];
  const start: number[] = [];
  // Some servers send a single byte first.
  while (start.length < 2) {
    const { value } = await reader.read();
    if (!value) break;
    held.push(value);
    start.push(...value.subarray(0, 2));
  }
  const isPacked = isGzip(start);
  const counted = new ReadableStream<Uint8Array<ArrayBuffer>>({
    async pull(controller) {
      const chunk = held.shift() ?? (await reader.read()).value;
      if (!chunk) return controller.close();
      onBytes?.(chunk.length);
      controller.enqueue(chunk as Uint8Array<ArrayBuffer>);
    },
    cancel: () => reader.cancel(),
  });
  return isPacked ? counted.pipeThrough(new DecompressionStream('gzip')) : counted;
}

const isGzip = (start: ArrayLike<number>) => start[0] === 0x1f && start[1] === 0x8b;
