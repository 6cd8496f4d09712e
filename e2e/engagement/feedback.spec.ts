import sharp from 'sharp';
import { expect, test } from '../support/signed_in.ts';

test('sends a scaled picture, again after a refused token, and keeps the form after a refusal', async ({
  page,
  app,
  backend,
}) => {
  await app.open();
  await page.getByRole('button', { name: 'Me', exact: true }).click();
  await page.getByRole('button', { name: /Community/ }).click();
  await page.getByRole('button', { name: /Send feedback/ }).click();
  await page.getByRole('textbox').fill('The guide is empty');
  const create = { width: 4000, height: 3000, channels: 3, background: '#3388cc' } as const;
  await page.locator('input[type=file]').setInputFiles([
    { name: 'broken.png', mimeType: 'image/png', buffer: Buffer.from('no picture') },
    { name: 'large.jpg', mimeType: 'image/jpeg', buffer: await sharp({ create }).jpeg().toBuffer() },
  ]);
  await expect(page.getByText('A picture could not be read.')).toBeVisible();

  const send = page.getByRole('button', { name: 'Send', exact: true });
  await app.weather.on('/api/feedback', { status: 429, times: 1 });
  await send.click();
  await expect(page.getByText('a lot of feedback at once')).toBeVisible();
  await expect(page.getByRole('textbox')).toHaveValue('The guide is empty');

  await app.weather.on('/api/feedback', { status: 401, times: 1 });
  await send.click();
  await expect(page.getByText('your feedback was sent')).toBeVisible();
  const [, refused, resent, ...more] = backend.requests.filter(({ call }) => call === 'POST /api/feedback');
  expect(more).toEqual([]);
  expect(resent!.bytes.equals(refused!.bytes)).toBe(true);
  expect(resent!.body.match(/filename="[^"]*"/g)).toEqual(['filename="capture-1.png"']);
  // The random text between the parts can say "PNG", too.
  const picture = resent!.bytes.subarray(resent!.bytes.indexOf('\x89PNG', 'latin1'));
  expect(await sharp(picture).metadata()).toMatchObject({ format: 'png', width: 1600, height: 1200 });
});
