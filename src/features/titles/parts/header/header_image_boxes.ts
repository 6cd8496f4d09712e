import { type DeviceRecord, isLowTierTv } from '#core/device_facts.ts';

/** A phone shows it smaller, and so does a low window. */
export const POSTER_CARD = { width: 300, height: 450 };

export const logoBox = (isWide: boolean) =>
  ({ width: isWide ? 400 : 260, height: isWide ? 90 : 70, fit: 'contain' }) as const;

/** As large as the pictures that film data lists. The original would keep the page waiting. */
export function backdropSize(device: DeviceRecord) {
  const width = (isLowTierTv(device) ? 720 : 1280) / devicePixelRatio;
  return { width, height: (width * 9) / 16 };
}
