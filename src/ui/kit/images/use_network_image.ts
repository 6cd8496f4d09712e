import { useEffect, useState } from 'react';
import type { PictureBox } from '#platform/contract.ts';
import { useImageServices } from './image_services.ts';
import { RETRY_MS } from './network_images.ts';

/** A picture that loads within this time appears without a fade. */
const AT_ONCE_MS = 60;

interface Shown {
  key: string;
  /** Undefined while it loads, null when there is none. */
  place: string | null | undefined;
  fadesIn: boolean;
}

/** Loads a picture for a box in logical pixels. Nothing loads until the box has a size. */
export function useNetworkImage(address: string | null | undefined, { width, height, fit }: PictureBox) {
  const { images } = useImageServices();
  const key = `${width} ${height} ${fit} ${address}`;
  const begin = (): Shown => ({
    key,
    place: !address ? null : (width && images.peek(address, { width, height, fit })) || undefined,
    fadesIn: false,
  });
  const [shown, setShown] = useState(begin);
  const current = shown.key === key ? shown : begin();
  if (current !== shown) setShown(current);

  const isLoading = current.place === undefined;
  useEffect(() => {
    if (!isLoading || !address || !width) return;
    const gone = new AbortController();
    const start = performance.now();
    void images.load(address, { width, height, fit }, gone.signal).then((place) => {
      if (gone.signal.aborted) return;
      setShown({ key, place, fadesIn: performance.now() - start > AT_ONCE_MS });
    });
    return () => gone.abort();
  }, [images, key, isLoading, address, width, height, fit]);

  const hasFailed = current.place === null && !!address;
  useEffect(() => {
    if (!hasFailed) return;
    const gone = new AbortController();
    // The network may be back.
    const retry = setInterval(async () => {
      const place = await images.load(address, { width, height, fit }, gone.signal);
      if (place && !gone.signal.aborted) setShown({ key, place, fadesIn: true });
    }, RETRY_MS);
    return () => {
      gone.abort();
      clearInterval(retry);
    };
  }, [images, key, hasFailed, address, width, height, fit]);
  return current;
}
