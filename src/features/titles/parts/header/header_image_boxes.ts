import { type DeviceRecord, isLowTierTv } from '#core/device_facts.ts';
import type { PictureBox } from '#platform/contract.ts';

const WIDTH_STEP = 320;

export const POSTER_CARD_BOX = { width: 220, height: 330, fit: 'cover' } as const;

export const logoBox = (isWide: boolean) =>
  ({ width: isWide ? 400 : 260, height: isWide ? 90 : 70, fit: 'contain' }) as const;

/** The box is square and does not crop, so that a portrait picture can be recognised and skipped. */
export function backdropBox(device: DeviceRecord): PictureBox {
  const covering = Math.max(1280, Math.ceil((innerWidth * devicePixelRatio) / WIDTH_STEP) * WIDTH_STEP);
  const side = Math.min(covering, isLowTierTv(device) ? 720 : 1920) / devicePixelRatio;
  return { width: side, height: side, fit: 'contain' };
}
