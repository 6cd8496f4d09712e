import { COMPETITIONS } from '#local-services/fixtures.ts';
import { expect, test } from '../support/signed_in.ts';

// The backend knows only the broadcasters' names for this kind of playlist, so the
// device has to find the channels.
test.use({ demo: { type: 'M3U' } });

test('finds the channel of a live match once the channels have loaded, and plays it', async ({
  page,
  app,
}) => {
  // One of these competitions is live at any time.
  for (const { id: externalId, name, sport } of COMPETITIONS)
    await app.call('POST /follows', {
      entityType: 'competition',
      sport,
      source: 'thesportsdb',
      externalId,
      name,
    });
  await app.weather.on('/get.php', { lateMs: 3000 });
  await app.open('Agenda');

  const live = page.getByRole('button', { name: /Watch.*in your playlist · probable/ });
  await live.tap();
  const connections = async () => {
    const response = await fetch(`${app.demoAddress}/player_api.php?username=demo&password=demo`);
    return Number(((await response.json()) as { user_info: { active_cons: string } }).user_info.active_cons);
  };
  await expect.poll(connections).toBeGreaterThan(0);
});
