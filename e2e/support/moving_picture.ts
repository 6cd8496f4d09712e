import { expect, type Page } from '@playwright/test';

/** Waits until the player shows something, and then something else. */
export async function expectMovingPicture(page: Page) {
  const picture = page.locator('canvas');
  await expect(picture).toBeVisible();
  await expectMovingPixels(() => picture.evaluate(readPixels));
}

/** The same for whatever drives the page. */
export async function expectMovingPixels(read: () => Promise<string>) {
  // Before the first frame all pixels have the same colour.
  const isLit = (data: string) => new Set(data.split(',')).size > 20;
  await expect.poll(async () => isLit(await read())).toBe(true);
  const before = await read();
  await expect.poll(read).not.toBe(before);
}

/** Runs in the page. */
export function readPixels(canvas: HTMLCanvasElement) {
  const copy = new OffscreenCanvas(64, 36).getContext('2d')!;
  copy.drawImage(canvas, 0, 0, 64, 36);
  return copy.getImageData(0, 0, 64, 36).data.join();
}
