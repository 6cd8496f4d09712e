/*
 * Checks in a real layout that a banner still sliding in lets taps through above its area.
 */
import { expect, it } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { BannerArea, WarningBanner } from './warning_banner.tsx';

it('slides in without taking the taps on the header above it', async () => {
  document.documentElement.style.setProperty('--top-inset', '0px');
  const { getByRole } = await renderWith(
    <BannerArea>
      <WarningBanner isShown glyph="warning" title="Your provider cannot be reached" body="It may be down." />
    </BannerArea>,
  );
  const banner = getByRole('alert');
  const { left, top } = banner.parentElement!.getBoundingClientRect();
  const isBannerAt = (y: number) => banner.contains(document.elementFromPoint(left + 30, y));
  // The banner starts 20% of its height too high, so this proves that it really overlaps the
  // header at this moment.
  expect(banner.getBoundingClientRect().top).toBeLessThan(top - 5);
  // A point 3 px above the area must miss the banner, and one 3 px below its edge must hit it.
  expect([isBannerAt(top - 3), isBannerAt(top + 3)]).toEqual([false, true]);
});
