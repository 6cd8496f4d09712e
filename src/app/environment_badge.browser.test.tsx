/*
 * Renders the badge over a button that fills the window, in a real browser, because position,
 * colour and hit testing need an actual layout.
 */
import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { EnvironmentBadge } from './environment_badge.tsx';
import { renderWith } from './testing/render_with.tsx';

it('lies at the top in the middle and lets touches through', async () => {
  await renderWith(
    <EnvironmentBadge environment="preprod" isTvDevice={false}>
      <button type="button" style={{ position: 'fixed', inset: 0 }}>
        the screen
      </button>
    </EnvironmentBadge>,
  );
  const badge = screen.getByText('Preprod');
  const { left, right, top } = badge.getBoundingClientRect();
  expect([(left + right) / 2, top]).toEqual([innerWidth / 2, 4]);
  expect(getComputedStyle(badge).backgroundColor).toBe('rgb(255, 152, 0)');
  // Five pixels below its upper edge the point is within the badge, so finding the button there
  // proves that the badge takes no touches.
  expect(document.elementFromPoint(innerWidth / 2, top + 5)?.textContent).toBe('the screen');
});
