import { expect, test } from '../support/signed_in.ts';
import { withoutAgenda } from './without_agenda.ts';

const match = (homeTeam: string) => ({
  id: homeTeam,
  eventType: 'MATCH',
  title: `${homeTeam} - Birch`,
  eventDate: '2099-01-05T20:00:00Z',
  iptvChannels: ['Belragard Sport 1'],
  metadata: { homeTeam, awayTeam: 'Birch' },
});

test('opens the match of the second card and returns to the card', async ({ page, app }) => {
  await withoutAgenda(app, [match('Alder'), match('Cedar')]);
  await app.open('Agenda');
  await expect(page.getByRole('button', { name: /^Alder vs/ })).toBeFocused();
  await app.press('ArrowRight', 'Enter');
  await expect(page.getByRole('button', { name: /^Belragard Sport 1/ }).first()).toBeFocused();
  await expect(page.getByRole('heading', { name: 'Cedar' })).toBeVisible();
  await app.press('Escape');
  await expect(page.getByRole('button', { name: /^Cedar vs/ })).toBeFocused();
});
