import { Failure } from '../../platform/contract.ts';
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
  const reader = new EntryReader();
  let last = '';
  for await (const piece of pieces) {
    yield reader.read(piece);
    last = piece || last;
  }
  // Some servers end a list in good order when they run out of time.
  if (reader.isInsideEntry && !last.endsWith('\n')) throw new Failure('reset', 'the playlist breaks off');
}

class EntryReader {
  readonly #addresses = new AddressReader();
  #facts = '';
  #group = '';

  get isInsideEntry() {
    return this.#facts !== '';
  }

  /** Whole lines. */
  read(text: string) {
    const entries: M3uEntry[] = [];
    for (let from = 0, to = 0; from < text.length; from = to + 1) {
      to = text.indexOf('\n', from);
      if (to < 0) to = text.length;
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
    name: line.slice(comma + 1).trim() || factOf(facts, 'tvg-name="') || nameOfFile(address),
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

/** Facts and titles may hold commas and quotes of their own: the title begins behind the last fact. */
function titleComma(line: string) {
  const lastFact = line.lastIndexOf('="');
  const end = lastFact < 0 ? 0 : line.indexOf('"', lastFact + 2);
  const comma = line.indexOf(',', end < 0 ? lastFact : end);
  return comma < 0 ? line.length : comma;
}

function nameOfFile({ fileName }: StreamAddress) {
  const name = fileName.replace(/\.\w{1,4}$/, '');
  try {
    return decodeURIComponent(name);
  } catch {
    return name; // "100%.mkv"
  }
}
