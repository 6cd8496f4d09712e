const CHUNK_LENGTH = 320;

/** Cuts a text at line breaks and sentence ends into blocks that a remote can step through. */
export function splitParagraphs(text: string) {
  return text.split(/\n+/).flatMap((line) => {
    const paragraph = line.trim();
    if (paragraph.length <= CHUNK_LENGTH) return paragraph || [];
    const chunks: string[] = [];
    for (const sentence of paragraph.split(/(?<=[.!?])\s+/)) {
      const last = chunks.at(-1);
      if (last && last.length + 1 + sentence.length <= CHUNK_LENGTH)
        chunks[chunks.length - 1] = `${last} ${sentence}`;
      else chunks.push(sentence);
    }
    return chunks;
  });
}
