/*
 * Checks that tapping a country updates the store and reaches the backend.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { TvCountryScreen } from './tv_country_screen.tsx';

it('chooses the country whose channels the agenda names', async () => {
  const { services, call } = await renderSignedIn(<TvCountryScreen />);
  fireEvent.click(await screen.findByText('Portugal'));
  // Expected right after the click, before any reply; the backend's value is polled for instead,
  // as it arrives later.
  expect(services.countries.countryCode).toBe('PT');
  await waitFor(async () => expect((await call('GET /preferences/tv-country')).tvCountryCode).toBe('PT'));
});
