import { expect, test } from '../support/signed_in.ts';
import { withoutAgenda } from './without_agenda.ts';

test.use({ timezoneId: 'America/Sao_Paulo' });

test('stands in for a missing agenda, and counts calendar days west of Greenwich', async ({ page, app }) => {
  // A day in the past, so that the session's tokens are still valid on the page's clock.
  await page.clock.setSystemTime(new Date('2026-03-04T15:00:00-03:00'));
  await withoutAgenda(app, [
    { id: 'f', eventType: 'MOVIE_RELEASE', title: 'Low Tide', eventDate: '2026-03-05T00:00:00Z' },
  ]);
  await app.open('Agenda');
  await expect(page.getByRole('heading', { name: 'TOMORROW' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Low Tide, Film' })).toContainText(/Tomorrow\s*5 Mar/);
});
