import { setImmediate as breathe } from 'node:timers/promises';
import { cleanChannelName } from '#text/channels/listed_name.ts';
import { readChannelName } from '#text/channels/provider_name.ts';
import { storedKey } from '#text/channels/stored_key.ts';

/** A stream of a provider's list. */
export interface ListedStream {
  readonly id: number;
  readonly name: string;
  /** What guides call it. Both are empty if the list does not say so. */
  readonly guideId: string;
  readonly guideName: string;
  readonly group: string;
  /** In hours. */
  readonly shift: number;
  /** The addresses of the guides that its own entry names. */
  readonly guides: readonly string[];
}
/** One or several streams of a list. */
export interface ListedChannel extends Pick<ListedStream, 'group' | 'shift' | 'guides'> {
  /** Names it in records. */
  readonly key: string;
  /** That of its first stream. */
  readonly id: number;
  readonly names: readonly string[];
  /** Those of all its streams. `group` is that of the first one. */
  readonly groups: readonly string[];
  readonly guideIds: readonly string[];
}
/** A channel as somebody asks for it. Its key is empty if the caller does not know it. */
export interface AskedChannel {
  readonly id: number;
  readonly key: string;
}

const STREAMS_BETWEEN_RESTS = 1000;

/**
 * Where several channels of a list share a key, or have none, the number is part of it. No key of a device has such a
 * divider.
 */
const withNumber = ({ id, key }: AskedChannel) => `${key}|${id}`;
/** Under which keys there may be records of a channel. */
export const keysOf = (asked: AskedChannel) =>
  asked.key ? [withNumber(asked), asked.key] : [withNumber(asked)];

/**
 * The channels of a list by the keys under which devices keep favourites, because providers give the numbers of their
 * streams away.
 */
export class ListedChannels {
  readonly #byKey = new Map<string, ListedChannel>();
  /** For callers that know only the number of a stream. */
  readonly #keys = new Map<number, string>();

  static async of(streams: readonly ListedStream[]) {
    const list = new ListedChannels();
    const byKey = new Map<string, ListedStream[]>();
    for (const [at, stream] of streams.entries()) {
      const key = storedKey(cleanChannelName(stream.name));
      list.#keys.set(stream.id, key);
      const alike = byKey.get(key);
      if (alike) alike.push(stream);
      else byKey.set(key, [stream]);
      if (at % STREAMS_BETWEEN_RESTS === 0) await breathe();
    }
    for (const [key, alike] of byKey)
      if (key && areOneChannel(alike)) list.#add(key, alike);
      else for (const stream of alike) list.#add(withNumber({ id: stream.id, key }), [stream]);
    await list.#shareGuideIds();
    return list;
  }

  get all() {
    return this.#byKey.values();
  }

  keyOf(id: number) {
    return this.#keys.get(id) ?? '';
  }

  find({ id, key }: AskedChannel) {
    return keysOf({ id, key: key || this.keyOf(id) })
      .map((key) => this.#byKey.get(key))
      .find(Boolean);
  }

  #add(key: string, streams: readonly ListedStream[]) {
    const [{ id, group, shift }] = streams as [ListedStream];
    this.#byKey.set(key, {
      key,
      id,
      names: distinct(streams.flatMap(({ name, guideName }) => [name, guideName])),
      guideIds: distinct(streams.map(({ guideId }) => guideId)),
      group,
      groups: distinct(streams.map((stream) => stream.group)),
      shift,
      guides: distinct(streams.flatMap(({ guides }) => guides)),
    });
  }

  /** "FR| TF1 ᵁᴴᴰ" has another key than "FR| TF1 ᴴᴰ", which may be the only one with a guide id. */
  async #shareGuideIds() {
    const lacking = [...this.all].filter(({ guideIds }) => guideIds.length === 0);
    if (lacking.length === 0 || lacking.length === this.#byKey.size) return;
    const plainKey = ({ names, group }: ListedChannel) => `${group}\n${readChannelName(names[0] ?? '').key}`;
    const known = new Map<string, readonly string[]>();
    let count = 0;
    for (const channel of this.all) {
      if (channel.guideIds.length > 0) known.set(plainKey(channel), channel.guideIds);
      if (count++ % STREAMS_BETWEEN_RESTS === 0) await breathe();
    }
    for (const channel of lacking) {
      const guideIds = known.get(plainKey(channel));
      if (guideIds) this.#byKey.set(channel.key, { ...channel, guideIds });
      if (count++ % STREAMS_BETWEEN_RESTS === 0) await breathe();
    }
  }
}

/** "Nova TV" of two countries has two guide ids and two groups. */
function areOneChannel(streams: readonly ListedStream[]) {
  const named = streams.filter(({ guideId }) => guideId);
  const ids = new Set(named.map(({ guideId }) => plainGuideId(guideId)));
  return ids.size < 2 || named.every(({ group }) => group === named[0]!.group);
}

/** Some lists add a quality to the id: "one.fr@HD". */
export const plainGuideId = (guideId: string) => guideId.toLowerCase().split('@')[0]!;

const distinct = (texts: readonly string[]) => [...new Set(texts)].filter(Boolean);
