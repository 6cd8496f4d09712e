/*
 * Checks that the film overlay has no Cast button at first and gains one when the page learns of a
 * cast member.
 */
import { act, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { openTestPage } from '../testing/test_page.ts';
import { PhoneVodOverlay } from './film_overlay.tsx';
import type { PlayerSheets } from './player_sheets.tsx';
import { TouchControls } from './touch_controls.ts';

it('offers the cast once it is known', async () => {
  const { page } = await openTestPage();
  await renderWith(
    <PhoneVodOverlay controls={new TouchControls(page)} sheets={{} as PlayerSheets} />,
    page.services,
  );
  // Looks the button up anew at each call, and gives null instead of throwing when there is none.
  const button = () => screen.queryByRole('button', { name: 'Cast' });
  expect(button()).toBeNull();
  act(() => page.show({ cast: [{ id: 1, name: 'Ada', character: null, profileUrl: null, gender: null }] }));
  expect(button()).not.toBeNull();
});
