import { expect, it, vi } from 'vitest';
import { renderApp } from '../testing/render_app.tsx';

/** Opens an application that records which links and places it opened. */
async function openApplication() {
  const { services, platform } = await renderApp('');
  const opened: string[] = [];
  const open = (link: URL) => void opened.push(link.href);
  let missing = Number.POSITIVE_INFINITY;
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  services.deepLinks.start({
    help: { open },
    'content/live': {
      open(link) {
        open(link);
        return missing-- > 0 ? 'later' : undefined;
      },
    },
    invite: { open, isImmediate: true },
  });
  const letPass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  return {
    services,
    opened,
    letPass,
    showShell: () =>
      services.destinations.registerShell({ open: (place) => void opened.push(place), has: () => true }),
    arrive(link: string) {
      platform.links.arrive(link);
      return letPass(1);
    },
    /** Makes this many further attempts find no data. */
    loadAfter(attempts: number) {
      missing = attempts;
    },
  };
}

it('keeps a link until there is a shell to lie above; the last one counts', async () => {
  const app = await openApplication();
  await app.arrive('korvello://invite?code=AB12');
  await app.arrive('korvello://content/live/7');
  await app.arrive('korvello://help/2');
  for (const foreign of ['https://example.org/help', 'korvello://toString', 'korvello://content/x', '?'])
    await app.arrive(foreign);
  await app.letPass(600_000);
  expect(app.opened).toEqual(['korvello://invite?code=AB12']);
  const hide = app.showShell();
  await app.letPass(1);
  hide();
  app.showShell();
  await app.letPass(60_000);
  expect(app.opened.slice(1)).toEqual(['korvello://help/2']);
});

it('asks again while data are missing, for half a minute, and then says where to go instead', async () => {
  const app = await openApplication();
  app.showShell();
  const link = 'korvello://content/live/55?fb=nextup';
  await app.arrive(link);
  await app.letPass(29_000);
  expect(app.opened).toHaveLength(12);
  // A new link gets the full number of attempts.
  await app.arrive(`${link}&again`);
  await app.letPass(29_000);
  expect(app.opened).toHaveLength(24);
  const push = vi.spyOn(app.services.navigator, 'push').mockResolvedValue(undefined);
  await app.letPass(60_000);
  expect(app.opened.slice(24)).toEqual([`${link}&again`]);
  await vi.dynamicImportSettled();
  expect(push.mock.lastCall).toHaveProperty('0.type.name', 'NextUpPage');

  app.loadAfter(2);
  await app.arrive(link);
  await app.letPass(60_000);
  expect(app.opened).toHaveLength(28);
});

it('forgets a link with the user that it was for', async () => {
  const app = await openApplication();
  await app.arrive('korvello://help');
  app.services.session.signOutEvents.add('user');
  app.showShell();
  await app.letPass(1);
  expect(app.opened).toEqual([]);
});
