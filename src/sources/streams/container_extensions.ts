import { dropOldest } from '#core/drop_oldest.ts';
import { createLog } from '#core/log.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Platform } from '#platform/platform.ts';
import { isObject } from '../catalogue/row_facts.ts';
import { probeStreamStatus } from './stream_status.ts';

const log = createLog('ContainerProbe');

const EXTENSIONS = ['mkv', 'mp4', 'ts', 'avi'];
const STORED_AS = 'container_ext_v1';
const MOST_KNOWN = 2000;
const KNOWN_FOR_MS = 30 * 24 * 3_600_000;

/** Providers serve films under another extension than their lists say. Finds the right one, and remembers it. */
export class ContainerExtensions {
  /** By stream, "mkv|1767225600000": the extension and when it was found. */
  #known: Map<string, string> | null = null;

  constructor(
    private readonly platform: Pick<Platform, 'http' | 'preferences'>,
    private readonly now: () => number = Date.now,
  ) {}

  /** Returns the address that works, or the given one when in doubt. */
  readonly probe = async (address: string) => {
    const url = URL.canParse(address) ? new URL(address) : null;
    const [, base, ending = ''] = /^(.+)\.([^./]+)$/.exec(url?.pathname ?? '') ?? [];
    const extension = ending.toLowerCase();
    if (!url || !/^https?:$/.test(url.protocol) || !EXTENSIONS.includes(extension)) return address;
    const withExtension = (other: string) => {
      const changed = new URL(url);
      changed.pathname = `${base}.${other}`;
      return changed.href;
    };

    const stream = streamOf(url);
    const remembered = stream && this.#all().get(stream)?.split('|')[0];
    if (remembered) return remembered === extension ? address : withExtension(remembered);
    const status = await this.#ask(address);
    if (status === null) return address;
    if (isThere(status)) {
      this.#remember(stream, extension);
      return address;
    }
    for (const other of EXTENSIONS) {
      if (other === extension || !isThere(await this.#ask(withExtension(other)))) continue;
      this.#remember(stream, other);
      log(`${extension} → ${other} (HTTP ${status} sur l'extension stockée)`);
      return withExtension(other);
    }
    return address;
  };

  #ask(address: string) {
    return probeStreamStatus(this.platform.http, address, { checkBody: true });
  }

  #remember(stream: string | null, extension: string) {
    if (stream === null) return;
    const known = this.#all();
    known.set(stream, `${extension}|${this.now()}`);
    dropOldest(known, MOST_KNOWN);
    // If this write fails, the extension is simply probed again.
    this.platform.preferences
      .set(STORED_AS, JSON.stringify(Object.fromEntries(known)))
      .catch(ignoreExpectedFailure);
  }

  #all() {
    this.#known ??= new Map(this.#stored());
    return this.#known;
  }

  #stored(): [string, string][] {
    try {
      const stored: unknown = JSON.parse(this.platform.preferences.getText(STORED_AS) ?? '{}');
      return Object.entries(isObject(stored) ? stored : {}).flatMap(([stream, entry]) => {
        const [, extension, at] = /^(\w+)\|(\d+)$/.exec(String(entry)) ?? [];
        const isFresh = EXTENSIONS.includes(extension!) && this.now() - Number(at) < KNOWN_FOR_MS;
        return isFresh ? [[stream, String(entry)]] : [];
      });
    } catch {
      // The value is damaged, so all extensions are probed again.
      return [];
    }
  }
}

const isThere = (status: number | null) => status !== null && status >= 200 && status < 400 && status !== 204;

/** Returns a key that ignores account and port, or null when the address does not identify a stream. */
function streamOf({ hostname, pathname }: URL) {
  const [first, ...others] = pathname.split('/').filter(Boolean);
  const name = others.at(-1)?.replace(/\.[^.]*$/, '');
  return name ? `${hostname}|${first}|${name}` : null;
}
