import { expect, test } from '../support/signed_in.ts';
import { withoutAgenda } from './without_agenda.ts';

const match = (homeTeam: string) => ({
  id: homeTeam,
  eventType: 'MATCH',
  title: `${homeTeam} - Birch`,
  eventDate: '2099-01-05T20:00:00Z',
  iptvChannels: ['Arena 1', 'Arena 2', 'Arena 3', 'Arena 4'],
  metadata: { homeTeam, awayTeam: 'Birch' },
});

test('opens the second card, scrolls its page and returns to the card', async ({ page, app }) => {
  await withoutAgenda(app, [match('Alder'), match('Cedar')]);
  await app.open('Agenda');
  await expect(page.getByRole('button', { name: /^Alder vs/ })).toBeFocused();
  await app.press('ArrowRight', 'Enter');
  await expect(page.getByRole('button', { name: 'Cedar - Birch' })).toBeFocused();
  const lastChannel = page.getByText('Arena 4');
  await expect(lastChannel).not.toBeInViewport();
  await expect(async () => {
    await app.press('ArrowDown');
    await expect(lastChannel).toBeInViewport({ timeout: 1000 });
  }).toPass();
  await app.press('Escape');
  await expect(page.getByRole('button', { name: /^Cedar vs/ })).toBeFocused();
});
