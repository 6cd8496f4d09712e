import { stableNumber } from '../stable_number.ts';

/** Nothing else reaches the player: a playlist is outside input, and players also open files and directives. */
const FOLDER = /^(?:https?|rtmp|rtsp|rtp|udp):\/\/[^\s/]+(\/.*)?$/i;
/** /movie/USER/PASSWORD/ and /USER/PASSWORD/: what follows is the provider's own number. */
const NUMBERED_FOLDER = /^\/(?:(?:live|movie|series)\/)?[^/]+\/[^/]+\/$/i;
const NUMBERED_FILE = /^\d{1,15}(?:\.\w+)?$/;

/** What all addresses of one folder have in common. */
interface AddressFolder {
  text: string;
  isAllowed: boolean;
  isSeries: boolean;
  isMovie: boolean;
  isNumbered: boolean;
  /** Small, so that hundreds of thousands of them take little memory. */
  hash: number;
}
export interface StreamAddress {
  text: string;
  folder: AddressFolder;
  /** The provider's number for the stream, if it has one. */
  number: number | null;
  fileName: string;
  /** In lower case, without dot; empty when there is none. */
  extension: string;
}

/** Reads the addresses of a playlist. Most have the folder of the one before, which is then not looked at again. */
export class AddressReader {
  #folder = readFolder('');

  /** Null for what no player should open. */
  read(text: string): StreamAddress | null {
    const query = text.indexOf('?');
    const path = query < 0 ? text : text.slice(0, query);
    // Not the one of "http://".
    const slash = path.lastIndexOf('/');
    const hasFolder = slash > path.indexOf('://') + 2;
    const folderText = hasFolder ? path.slice(0, slash + 1) : `${path}/`;
    const file = hasFolder ? path.slice(slash + 1) : '';
    if (folderText !== this.#folder.text) this.#folder = readFolder(folderText);
    const folder = this.#folder;
    if (!folder.isAllowed) return null;
    const dot = file.lastIndexOf('.');
    return {
      text,
      folder,
      number: folder.isNumbered && NUMBERED_FILE.test(file) ? Number.parseInt(file, 10) : null,
      fileName: file,
      extension: dot < 0 ? '' : file.slice(dot + 1).toLowerCase(),
    };
  }
}

function readFolder(text: string): AddressFolder {
  const path = FOLDER.exec(text)?.[1];
  return {
    text,
    isAllowed: path !== undefined,
    isSeries: /\/series\//i.test(path ?? ''),
    isMovie: /\/movie\//i.test(path ?? ''),
    isNumbered: NUMBERED_FOLDER.test(path ?? ''),
    hash: stableNumber(text) % 2 ** 30,
  };
}
