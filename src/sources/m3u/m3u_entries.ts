import { AddressReader, type StreamAddress } from './stream_address.ts';

/** What a playlist tells about one stream. Texts are empty where it tells nothing. */
export interface M3uEntry {
  name: string;
  logo: string;
  group: string;
  guideId: string;
  address: StreamAddress;
}

/**
 * The entries of a playlist, a batch for each piece of its text:
 *
 *     #EXTINF:-1 tvg-id="one.fr" tvg-logo="http://…" group-title="News",One HD
 *     http://…
 */
export async function* m3uParse(pieces: AsyncIterable<string>): AsyncGenerator<M3uEntry[], void> {
  const lines = new LineReader();
  let rest = '';
  for await (const piece of pieces) {
    const end = piece.lastIndexOf('\n') + 1;
    if (end === 0) {
      rest += piece;
      continue;
    }
    yield lines.read(rest + piece.slice(0, end));
    rest = piece.slice(end);
  }
  yield lines.read(`${rest}\n`);
}

class LineReader {
  readonly #addresses = new AddressReader();
  #facts = '';
  #group = '';

  /** Whole lines. */
  read(text: string) {
    const entries: M3uEntry[] = [];
    for (let from = 0, to = text.indexOf('\n'); to >= 0; from = to + 1, to = text.indexOf('\n', from)) {
      const line = text.slice(from, to).trim();
      if (line === '') continue;
      if (line.startsWith('#')) {
        if (line.startsWith('#EXTINF:')) this.#facts = line;
        else if (line.startsWith('#EXTGRP:')) this.#group = line.slice('#EXTGRP:'.length).trim();
        continue;
      }
      const address = this.#facts ? this.#addresses.read(line) : null;
      if (address) entries.push(toEntry(this.#facts, this.#group, address));
      this.#facts = '';
      this.#group = '';
    }
    return entries;
  }
}

function toEntry(line: string, groupBelow: string, address: StreamAddress): M3uEntry {
  const comma = titleComma(line);
  const facts = line.slice(0, comma);
  return {
    name: line.slice(comma + 1).trim() || factOf(facts, 'tvg-name="'),
    logo: factOf(facts, 'tvg-logo="'),
    group: factOf(facts, 'group-title="') || groupBelow,
    guideId: factOf(facts, 'tvg-id="'),
    address,
  };
}

function factOf(facts: string, name: string) {
  const at = facts.indexOf(name);
  if (at < 0) return '';
  const from = at + name.length;
  const to = facts.indexOf('"', from);
  return to < 0 ? '' : facts.slice(from, to).trim();
}

/** Titles and facts may hold commas too: it is the first one outside of quotes. */
function titleComma(line: string) {
  let comma = line.indexOf(',');
  for (let open = line.indexOf('"'); open >= 0 && comma > open; ) {
    const close = line.indexOf('"', open + 1);
    // A quote too many: the title is what stands behind the last fact.
    if (close < 0) return line.lastIndexOf('",') + 1 || line.lastIndexOf(',');
    if (comma < close) comma = line.indexOf(',', close);
    open = line.indexOf('"', close + 1);
  }
  return comma < 0 ? line.length : comma;
}
