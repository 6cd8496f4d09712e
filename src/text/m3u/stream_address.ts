import { stableNumber } from '../stable_number.ts';
import { RepeatedTexts } from './repeated_texts.ts';
import { byteOf, isDigit, TextBytes } from './text_bytes.ts';

/**
 * Nothing else reaches the player: a playlist is outside input, and players also open files and directives.
 */
const FOLDER = /^(?:https?|rtmp|rtsp|rtp|udp):\/\/[^\s/]+(\/.*)?$/i;
/** /movie/USER/PASSWORD/ and /USER/PASSWORD/: what follows is the provider's own number. */
const NUMBERED_FOLDER = /^\/(?:(?:live|movie|series)\/)?[^/]+\/[^/]+\/$/i;
const MOST_DIGITS = 15;

const BAR = byteOf('|');
const DOLLAR = byteOf('$');
const QUERY = byteOf('?');
const SLASH = byteOf('/');
const COLON = byteOf(':');
const DOT = byteOf('.');
const ZERO = byteOf('0');

/** What all addresses of one folder have in common. */
interface AddressFolder {
  isAllowed: boolean;
  /** What the folder holds, if its name says so. */
  kind: 'movie' | 'series' | 'live' | null;
  isNumbered: boolean;
  /** Small, so that hundreds of thousands of them take little memory. */
  hash: number;
}
export interface StreamAddress {
  /** Without the options for players. Ids are made of it, so a label stays. */
  text: TextBytes;
  /** The same with what the list adds for players: see `splitStreamAddress`. */
  line: TextBytes;
  /** Only a part of the line is to be sent. */
  hasMore: boolean;
  folder: AddressFolder;
  /** The provider's number for the stream, if it has one. */
  number: number | null;
  hasQuery: boolean;
  fileName: TextBytes;
  /** In lower case, without dot; empty when there is none. */
  extension: string;
}

/**
 * Reads the addresses of a playlist. Most share their folder with many others, which is then looked at once.
 */
export class AddressReader {
  readonly #folders = new RepeatedTexts(readFolder);
  readonly #extensions = new RepeatedTexts((text) => ({
    text: text.toLowerCase(),
    isWord: /^\w+$/.test(text),
  }));

  /** Null for what no player should open. */
  read(line: TextBytes): StreamAddress | null {
    const bar = line.indexOf(BAR);
    const text = bar < 0 ? line : line.slice(0, bar);
    const query = text.indexOf(QUERY);
    const path = query < 0 ? text : text.slice(0, query);
    const slash = path.lastIndexOf(SLASH);
    // The slashes of "http://" do not count.
    const hasFolder = slash > path.indexOf(COLON) + 2;
    const folder = hasFolder ? this.#folders.meaningOf(path.slice(0, slash + 1)) : readFolder(`${path}/`);
    if (!folder.isAllowed) return null;
    const file = hasFolder ? path.slice(slash + 1) : TextBytes.EMPTY;
    const dollar = file.indexOf(DOLLAR);
    const hasLabel = dollar >= 0 && isLabel(file.slice(dollar + 1).toString());
    const fileName = hasLabel ? file.slice(0, dollar) : file;
    const dot = fileName.lastIndexOf(DOT);
    const extension = dot < 0 ? null : this.#extensions.meaningOf(fileName.slice(dot + 1));
    const isNumbered = folder.isNumbered && !hasLabel && (extension?.isWord ?? true);
    return {
      text,
      line,
      hasMore: bar >= 0 || hasLabel,
      folder,
      number: isNumbered ? numberOf(dot < 0 ? fileName : fileName.slice(0, dot)) : null,
      hasQuery: query >= 0,
      fileName,
      extension: extension?.text ?? '',
    };
  }
}

/** "Line 2" of "http://…/3$Line 2", but not "$100 Bill.mkv". */
const isLabel = (text: string) => /[\s\u0080-\uffff]/.test(text) && !/\.\w{2,4}$/.test(text);

function withoutLabel(address: string) {
  const dollar = address.indexOf('$', address.lastIndexOf('/'));
  return dollar >= 0 && isLabel(address.slice(dollar + 1)) ? address.slice(0, dollar) : address;
}

/**
 * Lists tell players with which headers to open a stream: "http://…/1.ts|User-Agent=Some%2F1.0&Referer=…". Some
 * also name the stream: "http://…/1.ts$Line 2".
 */
export function splitStreamAddress(line: string) {
  const bar = line.indexOf('|');
  if (bar < 0) return { address: withoutLabel(line), headers: NO_HEADERS };
  const headers: Record<string, string> = {};
  for (const [, name = '', written = ''] of line.slice(bar).matchAll(/[|&]([\w-]+)=([^&|]*)/g)) {
    const header = HEADERS.find((known) => known.toLowerCase() === name.toLowerCase());
    // Nothing but plain letters, because a line break would begin another header.
    const value = decoded(written)
      .replace(/[^ -~]/g, '')
      .trim();
    if (header && value) headers[header] ??= value;
  }
  return { address: withoutLabel(line.slice(0, bar)), headers };
}

/** The list is outside input, so it decides on no others. */
const HEADERS = ['User-Agent', 'Referer', 'Origin', 'Cookie'];
const NO_HEADERS: Readonly<Record<string, string>> = {};

/** For parts of the addresses in a list, which not every list encodes. */
export function decoded(text: string) {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Null unless it is all digits. */
function numberOf(text: TextBytes) {
  if (text.length === 0 || text.length > MOST_DIGITS) return null;
  let number = 0;
  for (let at = 0; at < text.length; at++) {
    if (!isDigit(text.at(at))) return null;
    number = 10 * number + (text.at(at) - ZERO);
  }
  return number;
}

function readFolder(text: string): AddressFolder {
  const path = FOLDER.exec(text)?.[1];
  const kinds = ['series', 'movie', 'live'] as const;
  return {
    isAllowed: path !== undefined,
    kind: kinds.find((name) => path?.toLowerCase().includes(`/${name}/`)) ?? null,
    isNumbered: NUMBERED_FOLDER.test(path ?? ''),
    hash: stableNumber(text) % 2 ** 30,
  };
}
