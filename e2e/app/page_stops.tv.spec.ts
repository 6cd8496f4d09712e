import type { Page } from '@playwright/test';
import { startProvider } from '#local-services/provider/index.ts';
import { REAL_NAMES } from '#local-services/provider/testing/real_names.ts';
import { expect, test } from '../support/signed_in.ts';

/**
 * The texts and pictures through which the upper edge of the page with the focus cuts. At its end, they fade out, and
 * no third of the screen may be empty that the rows above could fill.
 */
const findFaults = (page: Page) =>
  page.evaluate(() => {
    let view = document.activeElement?.parentElement;
    while (view && !(getComputedStyle(view).overflowY === 'auto' && view.querySelector('[data-rows]')))
      view = view.parentElement;
    if (!view) return ['no page'];
    const lastRow = [...view.querySelectorAll('[data-rows] > :not([hidden])')]
      .at(-1)!
      .getBoundingClientRect();
    const empty = view.getBoundingClientRect().bottom - lastRow.bottom;
    if (view.scrollTop > 0 && empty > view.clientHeight / 3) return [`${empty} px are empty`];
    if (empty >= 0 && view.hasAttribute('data-cuts-top')) return [];
    const edge = view.getBoundingClientRect().top;
    const isCut = ({ top, bottom, width }: DOMRect) => width > 0 && top < edge - 1 && bottom > edge + 1;
    const found: string[] = [];
    for (const column of view.querySelectorAll('[data-rows]')) {
      const range = document.createRange();
      const texts = document.createTreeWalker(column, NodeFilter.SHOW_TEXT);
      while (texts.nextNode()) {
        range.selectNodeContents(texts.currentNode);
        // Further lines of a long text are hidden.
        const box = texts.currentNode.parentElement!.getBoundingClientRect();
        const lines = [...range.getClientRects()].filter(({ top }) => top < box.bottom - 1);
        // The font's own box is higher than a large numeral.
        if (isCut(box) && lines.some(isCut)) found.push(texts.currentNode.textContent!);
      }
      for (const picture of column.querySelectorAll('img'))
        if (isCut(picture.getBoundingClientRect())) found.push(picture.src);
    }
    return found;
  });

/** Goes down to the last row and up again. */
async function walk(page: Page) {
  for (const key of ['ArrowDown', 'ArrowUp'])
    for (let last = ''; ; ) {
      await page.keyboard.press(key);
      const place = await page.evaluate(() => {
        const focused = document.activeElement!;
        const { top, bottom } = focused.getBoundingClientRect();
        const row = focused.closest('section')?.ariaLabel;
        return `${focused.textContent} of "${row}", ${top >= 0 && bottom <= innerHeight ? 'in view' : 'hidden'}`;
      });
      expect(place).toContain('in view');
      expect(await findFaults(page), place).toEqual([]);
      if (place === last) break;
      last = place;
    }
}

for (const hasPeople of [true, false])
  test(`no text and no picture is cut off where a page stops, ${hasPeople ? 'with' : 'without'} rows of people`, async ({
    page,
    app,
  }) => {
    if (!hasPeople) {
      const provider = await startProvider({ entries: 200, names: REAL_NAMES });
      const url = `${provider.address}/get.php?username=demo&password=demo&type=m3u_plus`;
      await app.addPlaylist({ name: 'Own', type: 'M3U', url });
    }
    await app.open();
    const shown = page.locator('[data-tab]:not([inert])');
    const watch = shown.getByRole('button', { name: 'Watch', exact: true }).first();
    await expect(watch).toBeFocused();
    await walk(page);
    for (const tab of ['Films', 'Series']) {
      await app.openTab(tab);
      await expect(watch).toBeFocused();
      await walk(page);
      await expect(watch).toBeFocused();
      await app.press('Enter');
      await expect(page.getByRole('heading', { level: 1 }).last()).toBeVisible();
      await expect(page.getByRole('region', { name: 'Cast' })).toHaveCount(hasPeople ? 1 : 0);
      await walk(page);
      await app.press('Escape');
    }
    await page.getByRole('button', { name: 'All categories' }).last().focus();
    // So soon after the last OK, another one would count as an accident.
    await page.waitForTimeout(400);
    await app.press('Enter');
    await expect(page.getByRole('heading', { name: 'Categories' })).toBeVisible();
    await walk(page);
  });
