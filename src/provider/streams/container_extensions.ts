import { DAY_MS, isYoungerThan } from '#core/days.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import { createLog } from '#core/log.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { StreamAccount } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import { probeStreamStatus } from './stream_status.ts';

const log = createLog('ContainerProbe');

const EXTENSIONS = ['mkv', 'mp4', 'ts', 'avi'];
/** Some servers want the address without an ending. */
const TRIED = [...EXTENSIONS, ''];
const STORED_AS = 'container_extensions_by_playlist';
const MOST_KNOWN = 2000;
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

  /** Returns the address that works, or the given one when in doubt. */
  readonly probe = async (address: string) => {
    const file = fileOf(address);
    if (!file?.extension) return address;
    const { url, base, extension } = file;
    const withExtension = (other: string) => {
      const changed = new URL(url);
      changed.pathname = other ? `${base}.${other}` : base;
      return changed.href;
    };

    const stream = this.#streamOf(url);
    const remembered = (stream && this.#all().get(stream)?.split('|')[0]) ?? null;
    if (remembered !== null) return remembered === extension ? address : withExtension(remembered);
    const status = await this.#ask(address);
    if (status === null) return address;
    if (isThere(status)) {
      this.#remember(stream, extension);
      return address;
    }
    for (const other of TRIED) {
      if (other === extension || !isThere(await this.#ask(withExtension(other)))) continue;
      this.#remember(stream, other);
      log(`${extension} → ${other} (HTTP ${status} with the stored extension)`);
      return withExtension(other);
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

  #ask(address: string) {
    const { platform, account } = this.options;
    return probeStreamStatus(platform.http, address, { checkBody: true, account: account?.() });
  }

  #remember(stream: string | null, extension: string) {
    if (stream === null) return;
    const known = this.#all();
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

/** Null for an address that is not worth probing. */
function fileOf(address: string) {
  const url = URL.canParse(address) ? new URL(address) : null;
  const [, base = '', ending = ''] = /^(.+?)(?:\.([^./]+))?$/.exec(url?.pathname ?? '') ?? [];
  const extension = ending.toLowerCase();
  return url && /^https?:$/.test(url.protocol) && TRIED.includes(extension) ? { url, base, extension } : null;
}
