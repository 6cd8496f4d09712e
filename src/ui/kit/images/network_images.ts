import { AskAgain } from '#core/ask_again.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import type { DeviceRecord } from '#core/device_facts.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import { Failure, type PictureBox } from '#platform/contract.ts';
import { isHostKnown, whenHostIsKnown } from '#platform/known_host.ts';
import type { Platform } from '#platform/platform.ts';
import type { PictureShape } from './choose_picture.ts';

const MEBIBYTE = 2 ** 20;

/** Limits for the cache of decoded images. */
export function decodedImageLimits({
  isTvDevice,
  performanceTier,
}: Pick<DeviceRecord, 'isTvDevice' | 'performanceTier'>) {
  if (isTvDevice)
    return performanceTier === 'low'
      ? { entries: 36, bytes: 14 * MEBIBYTE }
      : { entries: 60, bytes: 24 * MEBIBYTE };
  return {
    high: { entries: 300, bytes: 200 * MEBIBYTE },
    mid: { entries: 120, bytes: 100 * MEBIBYTE },
    low: { entries: 30, bytes: 20 * MEBIBYTE },
  }[performanceTier];
}

/** Copies of up to this side give a tile its colours. They must not push out the pictures that viewers look at. */
const SMALL_SIDE = 32;
const SMALL_COPIES = { entries: 600, bytes: 2 * MEBIBYTE };
const MOST_SHAPES = 20_000;
/** The host does not ask a server again sooner. */
const RETRY_MS = 40_000;

interface MissingPicture {
  readonly missingSince: number;
  readonly askAgain: AskAgain;
}

/**
 * Loads pictures through the host, which resizes them and serves them from the page's origin. Recent ones
 * stay decoded, so they appear instantly when shown again. Listeners are notified when a picture turns out to be
 * missing, and when a missing one has come.
 */
export class NetworkImages extends ChangeNotifier {
  readonly #host: Pick<Platform, 'prepareImage'>;
  readonly #decoded: DecodedImages;
  readonly #small = new DecodedImages(SMALL_COPIES);
  /** Width divided by height, or when the picture was found missing. */
  readonly #found = new Map<string, { readonly shape: number } | MissingPicture>();
  #revision = 0;

  constructor(host: Pick<Platform, 'prepareImage'>, limits: ReturnType<typeof decodedImageLimits>) {
    super();
    this.#host = host;
    this.#decoded = new DecodedImages(limits);
  }

  /** Returns the local address of an already decoded picture. The box is in logical pixels. */
  peek(address: string, box: PictureBox) {
    const key = keyOf(address, inSteps(box));
    return (this.#decoded.get(key) ?? this.#small.get(key))?.src ?? null;
  }

  /** What this run has learned about a picture when it was last loaded, in whatever size. */
  readonly shapeOf = (address: string): PictureShape => {
    const found = this.#found.get(fileOf(address));
    return found && ('shape' in found ? found.shape : null);
  };

  /** When a picture failed to load, by `performance.now()`. Null unless it did. */
  missingSince(address: string) {
    return this.#missing(address)?.missingSince ?? null;
  }

  /** Rises with each notification. */
  get revision() {
    return this.#revision;
  }

  /**
   * Resolves once the picture is there, or `signal` aborts. A missing one is asked for again after growing pauses, as
   * the network may be back. Wait for it only while the page is in front.
   */
  async loadWhenThere(address: string, box: PictureBox, signal: AbortSignal) {
    if (this.missingSince(address) === null && (await this.load(address, box, signal))) return;
    const askAgain = this.#missing(address)?.askAgain;
    if (signal.aborted || !askAgain) return;
    const stop = new AbortController();
    await new Promise<void>((resolve) => {
      const ends = [
        askAgain.watch(),
        this.subscribe(() => this.missingSince(address) === null && stop.abort()),
      ];
      const end = () => {
        for (const stopWatching of ends) stopWatching();
        resolve();
      };
      AbortSignal.any([signal, stop.signal]).addEventListener('abort', end);
    });
  }

  /** Resolves once the picture is decoded, or with null if there is none. */
  async load(address: string, box: PictureBox, signal?: AbortSignal): Promise<string | null> {
    const size = inSteps(box);
    let image = await this.#load(address, size, signal);
    if (image === undefined) image = await this.#load(address, size, signal);
    if (image === DROPPED) return null;
    this.#learn(address, box, image);
    if (!image) return null;
    const isSmall = Math.max(image.naturalWidth, image.naturalHeight) <= SMALL_SIDE;
    (isSmall ? this.#small : this.#decoded).keep(keyOf(address, size), image);
    return image.src;
  }

  preload(address: string, box: PictureBox) {
    return this.load(address, box);
  }

  clear() {
    this.#decoded.clear();
    this.#small.clear();
  }

  #missing(address: string) {
    const found = this.#found.get(fileOf(address));
    return found && 'askAgain' in found ? found : null;
  }

  #learn(address: string, box: PictureBox, image: HTMLImageElement | null | undefined) {
    const file = fileOf(address);
    const known = this.#missing(address);
    this.#found.delete(file);
    // A drawing may have no size of its own.
    const shape = image && image.naturalWidth / image.naturalHeight;
    if (shape) this.#found.set(file, { shape });
    if (image) known?.askAgain.reset();
    else {
      const ask = () => void this.load(address, box);
      const askAgain = known?.askAgain ?? new AskAgain({ ask, firstMs: RETRY_MS });
      askAgain.failed();
      this.#found.set(file, { missingSince: performance.now(), askAgain });
    }
    dropOldest(this.#found, MOST_SHAPES);
    if ((known !== null) === !image) return;
    this.#revision++;
    this.notifyListeners();
  }

  /** Returns null if there is no picture, and undefined if its cached file was deleted in the meantime. */
  async #load(address: string, size: PictureBox, signal: AbortSignal | undefined) {
    const place = await this.#prepare(address, size, signal);
    if (place === null || place === DROPPED) return place;
    const image = new Image();
    image.src = place;
    try {
      await image.decode?.();
      return image;
    } catch {
      return undefined;
    }
  }

  /** The host drops old requests when many newer ones arrive, and all of them when it restarts. */
  async #prepare(address: string, size: PictureBox, signal: AbortSignal | undefined) {
    for (;;) {
      try {
        return await this.#host.prepareImage(address, size);
      } catch (error) {
        const code = error instanceof Failure ? error.code : null;
        const isHostAway = code === 'closed' && !isHostKnown();
        if (isHostAway) await whenHostIsKnown();
        else if (code !== 'aborted') return null;
        if (signal ? signal.aborted : !isHostAway) return DROPPED;
      }
    }
  }
}

/** The request was given up, which says nothing about the picture. */
const DROPPED = Symbol('dropped');

/** The images that were used last, up to a number and a size. */
class DecodedImages {
  /** Least recently used first. */
  readonly #images = new Map<string, HTMLImageElement>();
  #bytes = 0;

  constructor(private readonly limits: { readonly entries: number; readonly bytes: number }) {}

  get(key: string) {
    const image = this.#images.get(key);
    if (image) this.keep(key, image);
    return image;
  }

  keep(key: string, image: HTMLImageElement) {
    this.#drop(key);
    this.#images.set(key, image);
    this.#bytes += bytesOf(image);
    for (const oldest of this.#images.keys()) {
      if (this.#images.size <= this.limits.entries && this.#bytes <= this.limits.bytes) break;
      this.#drop(oldest);
    }
  }

  clear() {
    this.#images.clear();
    this.#bytes = 0;
  }

  #drop(key: string) {
    const image = this.#images.get(key);
    if (image && this.#images.delete(key)) this.#bytes -= bytesOf(image);
  }
}

const bytesOf = (image: HTMLImageElement) => image.naturalWidth * image.naturalHeight * 4;
const keyOf = (address: string, { width, height, fit }: PictureBox) => `${width} ${height} ${fit} ${address}`;
/** TMDB serves the same picture in several sizes. */
const fileOf = (address: string) => address.replace(/\/t\/p\/\w+\//, '/t/p/');

/** Converts to device pixels, rounded to steps so that other window sizes can reuse the cached files. */
const inSteps = ({ width, height, fit }: PictureBox): PictureBox => ({
  width: step(width * devicePixelRatio),
  height: step(height * devicePixelRatio),
  fit,
});
const step = (length: number) => Math.ceil(2 ** (Math.ceil(Math.log2(Math.max(length, 16)) * 4) / 4));
