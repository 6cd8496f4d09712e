/*
 * Gives a component the place of its picture, at once if `images` already holds it and otherwise
 * through two effects that take turns. The first loads while the place is undefined. If that ends
 * in null, the second waits until the picture can be had, but only while the page is in front. The
 * `key` of box and address ties each result to what was asked for.
 */
import { useEffect, useState } from 'react';
import type { PictureBox } from '#platform/contract.ts';
import { useIsInFront } from '../navigation/use_is_in_front.ts';
import { useImageServices } from './image_services.ts';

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
  // After a change of address or box the old picture must not be returned even once, so the state
  // starts anew during the render.
  const current = shown.key === key ? shown : begin();
  if (current !== shown) setShown(current);

  const isLoading = current.place === undefined;
  useEffect(() => {
    if (!isLoading || !address || !width) return;
    const gone = new AbortController();
    const start = performance.now();
    void images.load(address, { width, height, fit }, gone.signal).then((place) => {
      // An aborted load may still settle, and would then replace the newer picture.
      if (gone.signal.aborted) return;
      setShown({ key, place, fadesIn: performance.now() - start > AT_ONCE_MS });
    });
    return () => gone.abort();
  }, [images, key, isLoading, address, width, height, fit]);

  // Without an address the place is null too, but there is nothing to ask for again.
  const hasFailed = current.place === null && !!address;
  const isInFront = useIsInFront();
  useEffect(() => {
    if (!hasFailed || !isInFront) return;
    const gone = new AbortController();
    const { signal } = gone;
    const showOnceThere = async () => {
      const box = { width, height, fit };
      await images.loadWhenThere(address, box, signal);
      const place = signal.aborted ? null : await images.load(address, box, signal);
      if (place && !signal.aborted) setShown({ key, place, fadesIn: true });
    };
    void showOnceThere();
    return () => gone.abort();
  }, [images, key, hasFailed, isInFront, address, width, height, fit]);
  return current;
}
