import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { SearchDiscoveryView } from './search_discovery_view.tsx';

it('gives no hour to an episode of today, which has only a day', async () => {
  const account = await openDemoAccount();
  const event = {
    id: 'a',
    eventType: 'SERIES_EPISODE',
    title: 'Arena',
    eventDate: new Date().toISOString(),
    metadata: { seasonNumber: 1, episodeNumber: 10 },
  };
  const body = JSON.stringify({ success: true, data: { events: [event] } });
  account.weather.on('/api/calendar/today', { body });
  const view = <SearchDiscoveryView events={[]} onQuery={() => {}} onExample={() => {}} />;
  const { services } = await renderSignedIn(view, { account });
  await services.calendar.loadCalendarEvents({ force: true });
  expect((await screen.findByText('Arena')).parentElement?.textContent).toBe('ArenaS1 E10');
});
