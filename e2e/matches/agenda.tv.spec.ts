/*
 * Drives the agenda with the keys of a remote and reads the outcome mostly from the focused
 * element. The first test replaces the agenda's answer with two made-up matches but keeps a real
 * follow behind them, so a reminder set on screen can be checked in the backend. The second works
 * with three real follows. Every press starts where the one before left the focus, so the key
 * sequences can't be reordered or shortened on their own.
 */
import type { Page } from '@playwright/test';
import { COMPETITIONS } from '#local-services/fixtures.ts';
import { type App, expect, test } from '../support/signed_in.ts';

const focused = (page: Page) => page.locator(':focus');

const follow = async (app: App, entityType: string, { id, name }: { id: string; name: string }) =>
  (
    await app.call('POST /follows', {
      entityType,
      sport: 'football',
      source: 'thesportsdb',
      externalId: id,
      name,
    })
  ).data.follow;

/**
 * Keeps Enter down until the given check has passed, so the effect has to show while the key is
 * still held. The check decides how long the hold lasts and should therefore be an assertion that
 * waits.
 */
async function holdOk(page: Page, until: () => Promise<unknown>) {
  await page.keyboard.down('Enter');
  await until();
  await page.keyboard.up('Enter');
}

test('sets an alert by holding OK, and opens the channels of a live match', async ({ page, app }) => {
  // A team that can be followed, "Soldosia City". Cards may leave out the second word.
  const home = COMPETITIONS[0]!.teams[2]!.name;
  // "Soldosia City" gives "Soldosia", which toContainText finds in both the short and the full
  // form.
  const [shown] = home.split(' ') as [string];
  const league = await follow(app, 'competition', COMPETITIONS[0]!);
  // The alert starts switched off, so the 15 found later can only come from the held key.
  await app.call(`PATCH /follows/${league.id}`, { settings: { alertBefore: null } });
  const match = (home: string, startsInMs: number, more: object) => ({
    id: home,
    sport: 'football',
    teams: { home, away: 'Visitors' },
    startsAt: new Date(Date.now() + startsInMs).toISOString(),
    ...more,
  });
  // The second match names the stored follow by its real id. Holding OK on its reminder can
  // therefore change a follow that the backend knows.
  const events = [
    match(home, 0, { status: 'live', channels: [{ streamId: 9, name: 'Velrador Arena' }] }),
    match('Larks', 2 * 86_400_000, { followedBy: [{ followId: league.id, name: league.name }] }),
  ];
  await app.weather.on('/api/agenda', {
    body: JSON.stringify({ success: true, data: { buckets: [{ key: 'later', events }] } }),
  });
  await app.open('Agenda');
  await expect(focused(page)).toContainText(shown);

  await app.press('ArrowDown');
  await expect(focused(page)).toContainText('Remind me');
  await holdOk(page, () => expect(focused(page)).toContainText('Reminder on'));
  // The changed label alone doesn't prove that anything was saved, so the backend is asked until
  // it returns the new value.
  await expect
    .poll(async () => (await app.call('GET /follows')).data.follows[0].settings.alertBefore)
    .toBe(15);
  // The alert belongs to the league and not to this match alone.
  await expect(page.getByText(`Stop reminders: ${league.name}`)).toBeVisible();

  await app.press('ArrowLeft', 'ArrowUp', 'ArrowRight');
  await expect(focused(page)).toContainText(shown);
  await app.press('ArrowRight', 'Enter');
  await expect(page.getByRole('heading', { name: 'Where to watch' })).toBeVisible();
  await expect(focused(page)).toContainText('Velrador Arena');
  await app.press('ArrowRight');
  await expect(focused(page)).toContainText(`Follow ${shown}`);
  await app.press('ArrowLeft');
  await expect(focused(page)).toContainText('Velrador Arena');
  // Closing must give the focus back to the button of the match, not to the start of the page.
  await app.press('Escape');
  await expect(focused(page)).toContainText('Other channels');
});

test('moves to the third follow when the second is unfollowed, and from there to its next match', async ({
  page,
  app,
}) => {
  const [first, second, third] = [0, 2, 4].map((index) => COMPETITIONS[index]!);
  // Followed one after another in reverse, so that the newest follow is the first. The steps below
  // expect them on screen in the order first, second, third.
  for (const competition of [third!, second!, first!]) await follow(app, 'competition', competition);
  await app.open('Agenda');
  await expect(focused(page)).toContainText('–');
  // The first row is the top of the page, so Back leaves it.
  await app.press('Escape');
  await expect(focused(page)).toHaveText('Agenda');
  await app.press('ArrowRight');
  await expect(focused(page)).toContainText('–');
  // The six steps are a fixed count: another entry on the way would make Enter land elsewhere.
  await app.press('ArrowLeft', ...Array(6).fill('ArrowDown'), 'Enter');
  await expect(focused(page)).toHaveAccessibleName(first!.name);

  // Right goes from the first follow to the second, and Enter unfollows that one. The focus must
  // pass to the third instead of vanishing with the removed element.
  await app.press('ArrowRight', 'Enter');
  await expect(focused(page)).toHaveAccessibleName(third!.name);
  const panel = page.getByRole('complementary');
  await expect(panel).toContainText(third!.name);
  await expect(panel).toContainText(/Next match|Live now/);

  await holdOk(page, () => expect(focused(page)).toContainText(third!.name));
  // The hidden home may name it too, when one of its matches is on tonight.
  await expect(page.getByText(second!.name).filter({ visible: true })).toHaveCount(0);
});
