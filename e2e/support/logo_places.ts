import type { Page } from '@playwright/test';

/** Records the logo's position in every frame until the first control appears. Call it before `goto`. */
export async function followLogo(page: Page) {
  await page.addInitScript(() => {
    const places = new Set<string>();
    Object.assign(globalThis, { logoPlaces: places });
    (function sample() {
      if (document.querySelector('button, input')) return;
      const place = document.querySelector('img')?.getBoundingClientRect();
      if (place?.width) places.add([place.x, place.y, place.width, place.height].map(Math.round).join());
      requestAnimationFrame(sample);
    })();
  });
  return () => page.evaluate(() => [...(globalThis as unknown as { logoPlaces: Set<string> }).logoPlaces]);
}
