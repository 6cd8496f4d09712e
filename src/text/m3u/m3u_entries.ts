import { readOddFacts } from './odd_facts.ts';
import { RepeatedTexts } from './repeated_texts.ts';
import { AddressReader, type StreamAddress } from './stream_address.ts';
import { byteOf, TextBytes } from './text_bytes.ts';

const LINE_END = byteOf('\n');
const REMARK = byteOf('#');
const QUOTE = byteOf('"');
const EQUALS = byteOf('=');
const COMMA = byteOf(',');
const BLANK = byteOf(' ');
const FACTS_LINE = TextBytes.of('#EXTINF:');
const GROUP_LINE = TextBytes.of('#EXTGRP:');
const NAME = TextBytes.of('tvg-name=');
const LOGO = TextBytes.of('tvg-logo=');
/** Without the blank, "group-logo" would count. */
const PLAIN_LOGO = TextBytes.of(' logo=');
const GROUP = TextBytes.of('group-title=');
const GUIDE_ID = TextBytes.of('tvg-id=');

/**
 * Some servers close the connection cleanly when they time out: then the list ends in the middle of an entry
 * ('cut'), or in a line that may have been longer ('open').
 */
export type PlaylistEnd = 'whole' | 'open' | 'cut';

/** One entry of a playlist. Missing attributes are empty. */
export interface M3uEntry {
  name: TextBytes;
  logo: TextBytes;
  group: string;
  guideId: TextBytes;
  address: StreamAddress;
  /** The whole "#EXTINF" line, for attributes that are rarely needed. */
  facts: TextBytes;
}

/**
 * The entries of a playlist, a batch for each piece of its text, whose bytes they share:
 *
 *     #EXTINF:-1 tvg-id="one.fr" tvg-logo="http://…" group-title="News",One HD
 *     http://…
 *
 * Returns how the playlist ends.
 */
export async function* m3uParse(pieces: AsyncIterable<TextBytes>): AsyncGenerator<M3uEntry[], PlaylistEnd> {
  const reader = new EntryReader();
  let isInsideLine = false;
  for await (const piece of pieces) {
    if (piece.length > 0) isInsideLine = piece.at(piece.length - 1) !== LINE_END;
    yield reader.read(piece);
  }
  if (reader.isInsideEntry) return 'cut';
  return isInsideLine ? 'open' : 'whole';
}

class EntryReader {
  readonly #addresses = new AddressReader();
  readonly #groups = new RepeatedTexts((group) => group);
  #facts: TextBytes | null = null;
  #groupBelow = '';

  get isInsideEntry() {
    return this.#facts !== null;
  }

  /** `text` must consist of whole lines. */
  read(text: TextBytes) {
    const entries: M3uEntry[] = [];
    for (let from = 0, to = 0; from < text.length; from = to + 1) {
      to = text.indexOf(LINE_END, from);
      if (to < 0) to = text.length;
      const line = text.slice(from, to).trim();
      if (line.length === 0) continue;
      if (line.at(0) === REMARK) {
        if (line.hasAt(0, FACTS_LINE)) this.#facts = line;
        else if (line.hasAt(0, GROUP_LINE))
          this.#groupBelow = this.#groups.meaningOf(line.slice(GROUP_LINE.length).trim());
        continue;
      }
      const address = this.#facts && this.#addresses.read(line);
      if (address) entries.push(this.#toEntry(this.#facts!, address));
      this.#facts = null;
      this.#groupBelow = '';
    }
    // The entry's address is in a later chunk, which overwrites this one's memory.
    if (this.#facts?.view === text.view) this.#facts = this.#facts.copy();
    return entries;
  }

  #toEntry(line: TextBytes, address: StreamAddress): M3uEntry {
    const facts = readFacts(line);
    return {
      name: facts.title.length > 0 ? facts.title : facts.name.length > 0 ? facts.name : nameOfFile(address),
      logo: facts.logo,
      group: this.#groups.meaningOf(facts.group) || this.#groupBelow,
      guideId: facts.guideId,
      address,
      facts: line,
    };
  }
}

/** Parses the quoted attributes of an #EXTINF line. The first of two equal attributes wins. */
function readFacts(line: TextBytes) {
  let name: TextBytes | undefined;
  let logo: TextBytes | undefined;
  let plainLogo: TextBytes | undefined;
  let group: TextBytes | undefined;
  let guideId: TextBytes | undefined;
  let factsEnd = 0;
  for (let quote = line.indexOf(QUOTE), next = 0; quote >= 0; quote = next) {
    next = line.indexOf(QUOTE, quote + 1);
    if (line.at(quote - 1) !== EQUALS) continue;
    factsEnd = Math.max(quote, next);
    // The quote that ends the value is missing, unless the value itself ends with "=".
    if (next < 0 || (line.at(next - 1) === EQUALS && next > quote + 1 && !endsValue(line, next)))
      return oddFacts(line);
    const value = line.slice(quote + 1, next);
    if (line.hasAt(quote - NAME.length, NAME)) name ??= value;
    else if (line.hasAt(quote - LOGO.length, LOGO)) logo ??= value;
    else if (line.hasAt(quote - GROUP.length, GROUP)) group ??= value;
    else if (line.hasAt(quote - GUIDE_ID.length, GUIDE_ID)) guideId ??= value;
    else if (line.hasAt(quote - PLAIN_LOGO.length, PLAIN_LOGO)) plainLogo ??= value;
  }
  if (group === undefined && hasOddFacts(line)) return oddFacts(line);
  // Attributes and titles may contain commas and quotes. The title starts after the last attribute.
  const comma = line.indexOf(COMMA, factsEnd);
  return {
    title: comma < 0 ? TextBytes.EMPTY : line.slice(comma + 1).trim(),
    name: name?.trim() ?? TextBytes.EMPTY,
    logo: (logo?.length ? logo : plainLogo)?.trim() ?? TextBytes.EMPTY,
    group: group?.trim() ?? TextBytes.EMPTY,
    guideId: guideId?.trim() ?? TextBytes.EMPTY,
  };
}

const endsValue = (line: TextBytes, quote: number) =>
  quote + 1 === line.length || line.at(quote + 1) === BLANK || line.at(quote + 1) === COMMA;

/** Whether a line without a quoted group has one. */
function hasOddFacts(line: TextBytes) {
  for (let at = line.indexOf(EQUALS); at >= 0; at = line.indexOf(EQUALS, at + 1))
    if (line.hasAt(at + 1 - GROUP.length, GROUP)) return true;
  return false;
}

function oddFacts(line: TextBytes) {
  const { values, title } = readOddFacts(line.toString());
  const factOf = (name: string) => TextBytes.of((values.get(name) ?? '').trim());
  return {
    title: TextBytes.of(title.trim()),
    name: factOf('tvg-name'),
    logo: TextBytes.of((values.get('tvg-logo') || values.get('logo') || '').trim()),
    group: factOf('group-title'),
    guideId: factOf('tvg-id'),
  };
}

function nameOfFile({ fileName }: StreamAddress) {
  const name = fileName.toString().replace(/\.\w{1,4}$/, '');
  try {
    return TextBytes.of(decodeURIComponent(name));
  } catch {
    return TextBytes.of(name); // "100%.mkv"
  }
}

/**
 * By how many hours the guide's programmes begin later than it says: `tvg-shift="-2"`, of an entry or in the first
 * line for all. Null when the line does not say.
 */
export function guideShift(line: string) {
  const [, ...forms] = /\btvg-shift=(?:"([^"]*)"|'([^']*)'|(\S+))/i.exec(line) ?? [];
  const hours = Number.parseFloat((forms.find(Boolean) ?? '').replace(',', '.'));
  return Math.abs(hours) <= MOST_SHIFTED ? hours : null;
}
const MOST_SHIFTED = 24;

/**
 * The addresses of the guides that a playlist names in its first line, `#EXTM3U url-tvg="http://…,http://…"`, or in
 * its entries, `#EXTINF:-1 tvg-url="http://…",One`.
 */
export function guideAddresses(text: string) {
  const attributes = text.matchAll(
    /\b(?:url-tvg|x-tvg-url|tvg-url|url-epg)=(?:"([^"]*)"|'([^']*)'|([^\s,]+))/gi,
  );
  const addresses = Array.from(attributes, ([, ...forms]) =>
    (forms.find(Boolean) ?? '').split(/,\s*(?=https?:)/i),
  );
  return [...new Set(addresses.flat().map((address) => address.trim()))].filter((address) =>
    /^https?:\/\//i.test(address),
  );
}
