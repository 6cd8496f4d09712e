/** Whether a text is a web page or blank. No list and no account begins like that. */
export const isPage = (text: string) => /^\s*(?:<|$)/.test(text);

/** Looks at the beginning of an answer. Read on from `body`, or call `end`, which gives up the connection. */
export async function readStart(answer: AsyncIterable<Uint8Array>) {
  const pieces = answer[Symbol.asyncIterator]();
  const read: Uint8Array[] = [];
  const decoder = new TextDecoder();
  let start = '';
  let next = await pieces.next();
  while (!next.done) {
    read.push(next.value);
    start += decoder.decode(next.value.subarray(0, 100), { stream: true });
    // A few blanks or line breaks may come first.
    if (start.trim() !== '') break;
    next = await pieces.next();
  }
  const end = async () => void (await pieces.return?.());
  async function* body() {
    try {
      yield* read;
      for (next = await pieces.next(); !next.done; next = await pieces.next()) yield next.value;
    } finally {
      await end();
    }
  }
  return { isPage: isPage(start), body: body(), end };
}
