import { DAY_MS, isYoungerThan } from '#core/days.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import { createLog } from '#core/log.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { StreamAccount } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import { meaningOfRefusal, type Refusal } from '#text/refusals.ts';
import { probeStreamStatus } from './stream_status.ts';

const log = createLog('ContainerProbe');

const EXTENSIONS = ['mkv', 'mp4', 'ts', 'avi'];
/** Some servers want the address without an ending. */
const TRIED = [...EXTENSIONS, ''];
const STORED_AS = 'container_extensions_by_playlist';
const MOST_KNOWN = 2000;
/** These say nothing about the ending. A provider that is asked on may lock the viewer out. */
const ABOUT_ACCOUNT: readonly Refusal[] = ['inUse', 'busy', 'login'];
const KNOWN_FOR_MS = 30 * DAY_MS;

export interface ContainerExtensionsOptions {
  platform: Pick<Platform, 'http' | 'preferences'>;
  /** Returns the id of the playlist whose addresses are probed. */
  playlistId: () => string | null | undefined;
  /** Whose connection a probe takes. */
  account?: () => StreamAccount | undefined;
  now?: () => number;
}

/**
 * Providers serve films under another extension than their lists say. Finds the right one, and remembers it
 * for as long as the playlist names the same wrong one.
 */
export class ContainerExtensions {
  /** By playlist, stream and listed extension, "mkv|1767225600000": the extension and when it was found. */
  #known: Map<string, string> | null = null;

  constructor(private readonly options: ContainerExtensionsOptions) {}

  /** Returns the address at which the file probably is, and asks nobody. */
  readonly guess = (address: string) => {
    const file = fileOf(address);
    return file?.extension ? addressUnder(file, this.#knownOf(file) ?? this.#usualOf(file)) : address;
  };

  /** Asks the provider, unless it has before. Returns the address that works, or the given one when in doubt. */
  readonly probe = async (address: string) => {
    const file = fileOf(address);
    if (!file?.extension) return address;
    const known = this.#knownOf(file);
    if (known !== null) return addressUnder(file, known);
    for (const extension of new Set([this.#usualOf(file), file.extension, ...TRIED])) {
      const tried = addressUnder(file, extension);
      const status = await this.#ask(tried);
      if (isThere(status)) {
        this.#remember(this.#streamOf(file.url), extension);
        if (extension !== file.extension) log(`${file.extension} → ${extension}`);
        return tried;
      }
      if (status === null || ABOUT_ACCOUNT.includes(meaningOfRefusal(status))) return tried;
    }
    return address;
  };

  /** Call when an address that `probe` returned does not play. The next probe asks the provider again. */
  forget(address: string) {
    const file = fileOf(address);
    const stream = file && this.#streamOf(file.url);
    if (!stream) return;
    const known = this.#all();
    const name = `${stream.replace(/\.[^.]*$/, '')}.`;
    const wrong = EXTENSIONS.filter((listed) => known.get(name + listed)?.startsWith(`${file.extension}|`));
    for (const listed of wrong) known.delete(name + listed);
    if (wrong.length > 0) this.#store(known);
  }

  /** Forgets everything, at sign-out. */
  erase() {
    this.#known = new Map();
    this.options.platform.preferences.remove(STORED_AS).catch(ignoreExpectedFailure);
  }

  #knownOf({ url }: ListedFile) {
    const stream = this.#streamOf(url);
    return (stream && this.#all().get(stream)?.split('|')[0]) ?? null;
  }

  /** A provider that calls one file "mp4" and serves "mkv" does so with the next one, too. */
  #usualOf({ url, extension }: ListedFile) {
    const folder = this.#streamOf(url)?.replace(/[^|]*$/, '');
    const last = [...this.#all()].findLast(
      ([stream]) => folder && stream.startsWith(folder) && stream.endsWith(`.${extension}`),
    );
    return last?.[1].split('|')[0] ?? extension;
  }

  #ask(address: string) {
    const { platform, account } = this.options;
    return probeStreamStatus(platform.http, address, { checkBody: true, account: account?.() });
  }

  #remember(stream: string | null, extension: string) {
    if (stream === null) return;
    const known = this.#all();
    // The last one found is the last one in the list.
    known.delete(stream);
    known.set(stream, `${extension}|${this.#now()}`);
    dropOldest(known, MOST_KNOWN);
    this.#store(known);
  }

  /** If this write fails, the extension is simply probed again. */
  #store(known: ReadonlyMap<string, string>) {
    this.options.platform.preferences
      .set(STORED_AS, JSON.stringify(Object.fromEntries(known)))
      .catch(ignoreExpectedFailure);
  }

  #now() {
    return this.options.now?.() ?? Date.now();
  }

  /** Returns a key that ignores account and host, or null when the address does not identify a stream. */
  #streamOf({ pathname }: URL) {
    const playlistId = this.options.playlistId();
    const [kind, ...others] = pathname.split('/').filter(Boolean);
    const file = others.at(-1);
    return playlistId && file ? `${playlistId}|${kind}|${file.toLowerCase()}` : null;
  }

  #all() {
    this.#known ??= new Map(this.#stored());
    return this.#known;
  }

  #stored(): [string, string][] {
    // Without a readable value, all extensions are probed again.
    const stored = parseJson(this.options.platform.preferences.getText(STORED_AS));
    return Object.entries(isObject(stored) ? stored : {}).flatMap(([stream, entry]) => {
      const [, extension, at] = /^(\w*)\|(\d+)$/.exec(String(entry)) ?? [];
      const isFresh = TRIED.includes(extension!) && isYoungerThan(KNOWN_FOR_MS, Number(at), this.#now());
      return isFresh ? [[stream, String(entry)]] : [];
    });
  }
}

const isThere = (status: number | null) => status !== null && status >= 200 && status < 400 && status !== 204;

interface ListedFile {
  readonly address: string;
  readonly url: URL;
  /** The path without its ending. */
  readonly base: string;
  readonly extension: string;
}

function addressUnder({ address, url, base, extension }: ListedFile, other: string) {
  if (other === extension) return address;
  const changed = new URL(url);
  changed.pathname = other ? `${base}.${other}` : base;
  return changed.href;
}

/** Null for an address that is not worth probing. */
function fileOf(address: string): ListedFile | null {
  const url = URL.canParse(address) ? new URL(address) : null;
  const [, base = '', ending = ''] = /^(.+?)(?:\.([^./]+))?$/.exec(url?.pathname ?? '') ?? [];
  const extension = ending.toLowerCase();
  return url && /^https?:$/.test(url.protocol) && TRIED.includes(extension)
    ? { address, url, base, extension }
    : null;
}
