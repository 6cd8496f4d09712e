/** Many providers refuse a browser's user agent. */
export const PLAYER = 'VLC/3.0.20 LibVLC/3.0.20';

/** Some servers send lists without an end. */
const MOST_BYTES = 300 * 2 ** 20;

/** Returns null when no usable response arrived in time. */
export async function ask(address: string, timeoutMs: number, headers: Record<string, string> = {}) {
  try {
    const signal = AbortSignal.timeout(timeoutMs);
    const response = await fetch(address, { headers: { 'User-Agent': PLAYER, ...headers }, signal });
    if (response.ok && response.body) return response;
    await response.body?.cancel();
    return null;
  } catch {
    return null; // no such host, refused, too late: all the same to the caller
  }
}

export async function askJson(address: string, timeoutMs: number, headers?: Record<string, string>) {
  const response = await ask(address, timeoutMs, headers);
  if (!response) return undefined;
  let bytes = 0;
  const counted = new TransformStream<Uint8Array, Uint8Array>({
    transform(piece, controller) {
      bytes += piece.length;
      if (bytes > MOST_BYTES) controller.error(new Error('too long'));
      else controller.enqueue(piece);
    },
  });
  return (await new Response(response.body!.pipeThrough(counted)).json().catch(() => null)) as unknown;
}

/** The provider broke off its response. */
export class Interrupted extends Error {}

/** Counts a word in a response of any length without buffering it. Throws `Interrupted` when it does not arrive whole. */
export async function countWord(response: Response, word: string) {
  let [count, rest] = [0, ''];
  try {
    for await (const piece of response.body!.pipeThrough(new TextDecoderStream('latin1'))) {
      const text = rest + piece;
      for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + word.length)) count++;
      // Keeps enough to find a word split across two chunks, but too little to count a whole one twice.
      rest = text.slice(1 - word.length);
    }
  } catch (cause) {
    throw new Interrupted('The provider broke off its response', { cause });
  }
  return count;
}
