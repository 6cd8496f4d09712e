import type { DeviceRecord } from '#core/device_facts.ts';
import { Failure, type PictureBox } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';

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

/**
 * Loads pictures through the host, which resizes them and serves them from the page's origin. Recent ones
 * stay decoded, so they appear instantly when shown again.
 */
export class NetworkImages {
  readonly #host: Pick<Platform, 'prepareImage'>;
  readonly #limits: ReturnType<typeof decodedImageLimits>;
  /** Least recently used first. */
  readonly #decoded = new Map<string, HTMLImageElement>();
  #bytes = 0;

  constructor(host: Pick<Platform, 'prepareImage'>, limits: ReturnType<typeof decodedImageLimits>) {
    this.#host = host;
    this.#limits = limits;
  }

  /** Returns the local address of an already decoded picture. The box is in logical pixels. */
  peek(address: string, box: PictureBox) {
    const key = keyOf(address, inSteps(box));
    const image = this.#decoded.get(key);
    if (image) this.#keep(key, image);
    return image?.src ?? null;
  }

  /** Resolves once the picture is decoded, or with null if there is none. */
  async load(address: string, box: PictureBox, signal?: AbortSignal): Promise<string | null> {
    const size = inSteps(box);
    const image = (await this.#load(address, size, signal)) ?? (await this.#load(address, size, signal));
    if (!image) return null;
    this.#keep(keyOf(address, size), image);
    return image.src;
  }

  preload(address: string, box: PictureBox) {
    return this.load(address, box);
  }

  clear() {
    this.#decoded.clear();
    this.#bytes = 0;
  }

  /** Returns undefined if the cached file was deleted in the meantime. */
  async #load(address: string, size: PictureBox, signal: AbortSignal | undefined) {
    const place = await this.#prepare(address, size, signal);
    if (!place) return null;
    const image = new Image();
    image.src = place;
    try {
      await image.decode?.();
      return image;
    } catch {
      return undefined;
    }
  }

  /** The host drops old requests when many newer ones arrive. */
  async #prepare(address: string, size: PictureBox, signal: AbortSignal | undefined) {
    do {
      try {
        return await this.#host.prepareImage(address, size);
      } catch (error) {
        if (!(error instanceof Failure && error.code === 'aborted')) return null;
      }
    } while (signal && !signal.aborted);
    return null;
  }

  #keep(key: string, image: HTMLImageElement) {
    this.#drop(key);
    this.#decoded.set(key, image);
    this.#bytes += bytesOf(image);
    for (const oldest of this.#decoded.keys()) {
      if (this.#decoded.size <= this.#limits.entries && this.#bytes <= this.#limits.bytes) break;
      this.#drop(oldest);
    }
  }

  #drop(key: string) {
    const image = this.#decoded.get(key);
    if (image && this.#decoded.delete(key)) this.#bytes -= bytesOf(image);
  }
}

const bytesOf = (image: HTMLImageElement) => image.naturalWidth * image.naturalHeight * 4;
const keyOf = (address: string, { width, height, fit }: PictureBox) => `${width} ${height} ${fit} ${address}`;

/** Converts to device pixels, rounded to steps so that other window sizes can reuse the cached files. */
const inSteps = ({ width, height, fit }: PictureBox): PictureBox => ({
  width: step(width * devicePixelRatio),
  height: step(height * devicePixelRatio),
  fit,
});
const step = (length: number) => Math.ceil(2 ** (Math.ceil(Math.log2(Math.max(length, 16)) * 4) / 4));
