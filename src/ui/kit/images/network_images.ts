import type { DeviceRecord } from '#core/device_facts.ts';
import { Failure, type PictureBox } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';

const MEBIBYTE = 2 ** 20;

/** How much of what was shown stays decoded. */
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
 * Pictures as the page can show them: brought by the host in the size needed, from the page's own origin. Those shown
 * lately are kept decoded, so that they are there at once when the viewer comes back to them.
 */
export class NetworkImages {
  readonly #host: Pick<Platform, 'prepareImage'>;
  readonly #limits: ReturnType<typeof decodedImageLimits>;
  /** The one unused for longest first. */
  readonly #decoded = new Map<string, HTMLImageElement>();
  #bytes = 0;

  constructor(host: Pick<Platform, 'prepareImage'>, limits: ReturnType<typeof decodedImageLimits>) {
    this.#host = host;
    this.#limits = limits;
  }

  /** Where a picture lies that needs no loading. The box is in logical pixels. */
  peek(address: string, box: PictureBox) {
    const key = keyOf(address, inSteps(box));
    const image = this.#decoded.get(key);
    if (image) this.#keep(key, image);
    return image?.src ?? null;
  }

  /** Resolves when it can be shown without a wait; with null when there is none. */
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

  /** Gives the memory back. */
  clear() {
    this.#decoded.clear();
    this.#bytes = 0;
  }

  /** Undefined when the file went in the meantime. */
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

  /** The host drops what many others came after. */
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

/** In device pixels. In steps, so that a window of another size can use the same files. */
const inSteps = ({ width, height, fit }: PictureBox): PictureBox => ({
  width: step(width * devicePixelRatio),
  height: step(height * devicePixelRatio),
  fit,
});
const step = (length: number) => Math.ceil(2 ** (Math.ceil(Math.log2(Math.max(length, 16)) * 4) / 4));
