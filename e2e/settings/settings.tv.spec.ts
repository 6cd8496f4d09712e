import { expect, test } from '../support/signed_in.ts';

for (const [language, toPanel, toList] of [
  ['English', 'ArrowRight', 'ArrowLeft'],
  ['العربية', 'ArrowLeft', 'ArrowRight'],
] as const)
  test(`in ${language} every section is entered and left by keys, and a category is hidden in the grid`, async ({
    page,
    app,
  }) => {
    const focused = page.locator(':focus');
    await app.open('Settings');
    await expect(focused).toHaveText('My playlists');
    if (language !== 'English') {
      await app.press('ArrowDown');
      await expect(page.getByText(language)).toBeVisible();
      await app.press('Enter', 'ArrowDown', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'Enter');
      await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
      await app.press('Escape', 'ArrowUp');
    }
    const settings = page.locator('[data-section]');
    const panel = settings.locator('> div').nth(1);
    const sections: (string | null)[] = [];
    for (let section = await settings.getAttribute('data-section'); section !== sections.at(-1); ) {
      sections.push(section);
      const tile = await focused.textContent();
      await expect(panel.getByRole('button').first()).toBeVisible();
      await app.press(toPanel);
      await expect(panel.locator(':focus')).toHaveCount(1);
      if (section === 'categories') {
        await expect(panel.getByText(/Visible|ظاهرة/).first()).toBeVisible();
        await app.press('ArrowDown', 'ArrowDown', 'Enter');
        await expect(focused).toContainText(/Hidden|مخفية/);
      }
      await page.screenshot({ path: test.info().outputPath(`${section}.png`) });
      await app.press(section === 'account' ? 'Escape' : toList);
      await expect(focused).toHaveText(tile!);
      await app.press('ArrowDown');
      section = await settings.getAttribute('data-section');
    }
    expect(sections).toEqual(
      expect.arrayContaining(['playlist', 'account', 'playback', 'categories', 'help']),
    );
  });
