import { xmlDecoder } from './xml_decoder.ts';

export interface XmltvProgramme {
  /** The guide id, in lower case. */
  readonly channel: string;
  /** Seconds since 1970. */
  readonly start: number;
  readonly stop: number;
  readonly title: string;
  readonly description: string;
}
export interface XmltvFilter {
  /** Guide ids, trimmed and in lower case. */
  readonly wanted: ReadonlySet<string>;
  readonly fromSec: number;
  readonly toSec: number;
  /** The most programmes of one channel. */
  readonly perChannelMax?: number;
  /**
   * Receives the channels that the document describes, usually before their
   * programmes. It may change `wanted`.
   */
  readonly onChannel?: (id: string, names: readonly string[]) => void;
}

const PER_CHANNEL_MAX = 40;
const LONGEST_ELEMENT = 262_144;
const OPENING = /<(programme|channel|\/?tv)(?=[\s/>])/g;
const LONGEST_NAME = '<programme'.length;
const SNIFFED_BYTES = 200;
const GREATER_THAN = 0x3e;

/**
 * Finds the wanted programmes in an XMLTV document, chunk by chunk, without a tree.
 * Broken markup never stops it.
 */
export class XmltvTokenizer {
  readonly #counts = new Map<string, number>();
  readonly #doneChannels = new Set<string>();
  /** By channel, the latest programme that does not say when it ends. */
  readonly #endless = new Map<string, Omit<XmltvProgramme, 'stop'>>();
  #isGuide = false;
  #isWhole = false;
  /** The first bytes, until the encoding is known. */
  #head: number[] = [];
  #decode: ((bytes: Uint8Array) => string) | undefined;
  /** The unfinished end of the text so far. */
  #carry = '';

  constructor(private readonly filter: XmltvFilter) {}

  isFilled() {
    return this.#doneChannels.size >= this.filter.wanted.size;
  }

  /** Whether the document is a guide at all. Some servers send a web page in its place. */
  get isGuide() {
    return this.#isGuide;
  }
  /** Whether its end has arrived. */
  get isWhole() {
    return this.#isWhole;
  }

  /**
   * Returns the programmes that this chunk completes. A programme without an end lasts
   * until its channel's next one.
   */
  feed(chunk: Uint8Array): XmltvProgramme[] {
    if (this.#decode) return this.#scan(this.#carry + this.#decode(chunk));
    const earlier = Uint8Array.from(this.#head);
    this.#head.push(...chunk.subarray(0, SNIFFED_BYTES));
    if (this.#head.length < SNIFFED_BYTES && !this.#head.includes(GREATER_THAN)) return [];
    this.#decode = xmlDecoder(Uint8Array.from(this.#head));
    return this.#scan(this.#decode(earlier) + this.#decode(chunk));
  }

  #scan(text: string) {
    const found: XmltvProgramme[] = [];
    let position = 0;
    for (let opening = openingFrom(text, 0); opening; opening = openingFrom(text, position)) {
      const { index: start, 1: element } = opening;
      position = start + opening[0].length;
      this.#isGuide = true;
      if (element === 'tv' || element === '/tv') {
        this.#isWhole = element === '/tv';
        continue;
      }
      const tagEnd = text.indexOf('>', position);
      const attributes = text.slice(position, Math.max(position, tagEnd));
      const read =
        element === 'channel'
          ? this.#channelReader(attributes)
          : this.#programmeReader(attributes, (programme) => found.push(programme));
      const end = read && tagEnd >= 0 ? text.indexOf(`</${element}>`, tagEnd) : tagEnd;
      if (end < 0 && text.length - start <= LONGEST_ELEMENT) {
        this.#carry = text.slice(start);
        return found;
      }
      position = Math.max(position, end);
      const programme = end >= 0 && read?.(text.slice(tagEnd + 1, end));
      if (programme) found.push(programme);
    }
    this.#carry = text.slice(Math.max(position, text.length - LONGEST_NAME));
    return found;
  }

  #channelReader(attributes: string): ElementReader {
    const { onChannel } = this.filter;
    const id = onChannel && readXmlAttribute(attributes, 'id')?.trim().toLowerCase();
    return id ? (body) => void onChannel(id, textsOf(body, 'display-name')) : null;
  }

  /**
   * Returns null unless the programme is of a wanted channel that has room, and lies in the window. Its start
   * may complete the channel's previous one.
   */
  #programmeReader(attributes: string, onPrevious: (programme: XmltvProgramme) => void): ElementReader {
    const { wanted, fromSec, toSec } = this.filter;
    const channel = readXmlAttribute(attributes, 'channel')?.trim().toLowerCase();
    if (!channel || !wanted.has(channel) || attributes.endsWith('/')) return null;
    const start = parseXmltvTime(readXmlAttribute(attributes, 'start'));
    if (start === null) return null;
    const end = parseXmltvTime(readXmlAttribute(attributes, 'stop'));
    const stop = end !== null && end > start ? end : null;
    const previous = this.#endless.get(channel);
    this.#endless.delete(channel);
    if (previous && previous.start < start && start > fromSec && this.#hasRoom(channel))
      onPrevious(this.#counted({ ...previous, stop: start }));
    if (!this.#hasRoom(channel)) return null;
    if (start >= toSec) this.#doneChannels.add(channel);
    if (start >= toSec || (stop !== null && stop <= fromSec)) return null;
    return (body) => {
      const [title] = textsOf(body, 'title');
      if (!title) return;
      const programme = { channel, start, title, description: textsOf(body, 'desc')[0] ?? '' };
      if (stop !== null) return this.#counted({ ...programme, stop });
      this.#endless.set(channel, programme);
    };
  }

  #hasRoom(channel: string) {
    return (this.#counts.get(channel) ?? 0) < (this.filter.perChannelMax ?? PER_CHANNEL_MAX);
  }

  #counted(programme: XmltvProgramme) {
    this.#counts.set(programme.channel, (this.#counts.get(programme.channel) ?? 0) + 1);
    if (!this.#hasRoom(programme.channel)) this.#doneChannels.add(programme.channel);
    return programme;
  }
}

/** Takes an element's content. Null for an element whose content is not needed. */
type ElementReader = ((body: string) => XmltvProgramme | undefined) | null;

function openingFrom(text: string, position: number) {
  OPENING.lastIndex = position;
  return OPENING.exec(text);
}

/** Some guides leave out the blank between two attributes. "vps-start" is another one. */
const attributePattern = (name: string) => new RegExp(`(?:^|[\\s"'])${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`);
const ATTRIBUTES = {
  id: attributePattern('id'),
  channel: attributePattern('channel'),
  start: attributePattern('start'),
  stop: attributePattern('stop'),
};

function readXmlAttribute(tagText: string, name: keyof typeof ATTRIBUTES) {
  const match = ATTRIBUTES[name].exec(tagText);
  return match && decodeXmlEntities(match[1] ?? match[2]!);
}

const childPattern = (tag: string) => new RegExp(`<${tag}(?:\\s[^>]*)?(?<!/)>(.*?)</${tag}>`, 'gs');
const CHILDREN = {
  title: childPattern('title'),
  desc: childPattern('desc'),
  'display-name': childPattern('display-name'),
};

/** The contents of such children, without the empty ones; guides repeat them for each language. */
function textsOf(body: string, tag: keyof typeof CHILDREN) {
  return Array.from(body.matchAll(CHILDREN[tag]), ([, content]) => decodeXmlText(content!).trim()).filter(
    Boolean,
  );
}

const decodeXmlText = (text: string) =>
  text.replace(
    /<!\[CDATA\[(.*?)(?:\]\]>|$)|<[^>]*(?:>|$)|([^<]+)/gs,
    (_, verbatim?: string, plain?: string) => verbatim ?? decodeXmlEntities(plain ?? ''),
  );

const ENTITIES = new Map(
  Object.entries({ amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: '\u00a0' }),
);

const decodeXmlEntities = (text: string) =>
  text.replace(/&([^&;]{1,9});/g, (whole, name: string) => {
    const code = /^#(x[\da-f]+|\d+)$/i.test(name) ? Number(`0${name.slice(1)}`) : 0;
    const isCharacter = code >= 1 && code <= 0x10ffff && (code < 0xd800 || code > 0xdfff);
    return isCharacter ? String.fromCodePoint(code) : (ENTITIES.get(name) ?? whole);
  });

/** "20240501183000 +0200" in seconds since 1970. The seconds and the offset may be missing. */
function parseXmltvTime(text: string | null) {
  const match = /^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(?:(\d\d)|\d)?\s*(?:([+-])(\d\d):?(\d\d))?/.exec(
    text?.trim() ?? '',
  );
  if (!match) return null;
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0, , hours = 0, minutes = 0] = match
    .slice(1)
    .map((digits) => Number(digits ?? 0));
  if (month < 1 || month > 12 || day < 1 || day > 31 || hour > 23 || minute > 59 || second > 60) return null;
  const offset = (hours * 60 + minutes) * (match[7] === '-' ? -60 : 60);
  return Date.UTC(year, month - 1, day, hour, minute, second) / 1000 - offset;
}
