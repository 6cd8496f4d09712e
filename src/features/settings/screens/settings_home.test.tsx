/*
 * Checks where an address is cut, then walks through the settings list with two registered
 * entries: one with a page, one that only opens something.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { shortEmail } from './row_values.ts';
import { SettingsHome } from './settings_home.tsx';

const Page = () => <p>Four in ten</p>;

// The first address has exactly 22 characters and stays whole; the second has 23 and is cut after
// 19.
it.each([
  ['ada@lovelace.example.o', 'ada@lovelace.example.o'],
  ['ada@lovelace.example.or', 'ada@lovelace.exampl…'],
])('shows %s as %s', (email, shown) => expect(shortEmail(email)).toBe(shown));

it('lists what stands, with what it is set to, and Back leads from a page to the list', async () => {
  const openDocument = vi.fn();
  const pages = {
    videoQuality: { Page },
    termsOfUse: { open: openDocument },
  };
  const { services } = await renderApp(<SettingsHome pages={pages} />);
  const rows = screen.getAllByRole('button');
  // The text of a row is its label followed directly by its value. Unregistered names have no row.
  expect(rows.map((row) => row.textContent)).toEqual(['Video qualityAutomatic', 'Terms of use']);
  // The entry with `open` leaves the list in place, so `rows[0]` can still be clicked afterwards.
  fireEvent.click(rows[1]!);
  expect(openDocument).toHaveBeenCalledOnce();

  fireEvent.click(rows[0]!);
  await screen.findByText('Four in ten');
  expect(services.navigator.back()).toBe(true);
  // The page stays in the document until its exit animation ends, hence the wait. After that no
  // interceptor is active, and Back reports false.
  await waitFor(() => expect(screen.queryByText('Four in ten')).toBeNull());
  expect(services.navigator.back()).toBe(false);
});
