import type { ReactNode } from 'react';
import { expect, onTestFinished, vi } from 'vitest';
import { type ServicesOptions, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '#local-services/testing.ts';
import { type RenderOptions, renderApp } from './render_app.tsx';

interface AccountOptions {
  /** Which demo playlist the account has; by default the Xtream one, named "Home". */
  demo?: Parameters<typeof demoPlaylist>[1];
  /** Options for the embedded services, such as the size of the demo provider. */
  embedded?: Partial<ServicesOptions>;
}
type DemoAccount = Awaited<ReturnType<typeof openDemoAccount>>;

const EMAIL = 'ada@example.org';

/** Starts embedded services for this test alone, with one account that has the demo playlist. */
export async function openDemoAccount(options: AccountOptions = {}) {
  const embedded = await startServices({
    store: new MemoryStore(),
    accounts: { confirmsAddresses: false },
    ...options.embedded,
  });
  onTestFinished(() => embedded.close());
  const { call, userId } = await openTestAccount(embedded, EMAIL);
  const playlist = demoPlaylist(embedded.settings.KORVELLO_DEMO_ADDRESS, options.demo);
  const playlistId = await addTestPlaylist(call, playlist);
  return { embedded, weather: embedded.weather, call, userId, playlistId };
}

/**
 * Renders a screen in a whole application that is signed in and has loaded the channels of the demo playlist.
 * Pass an `account` from `openDemoAccount` to add data before the start, or to open a second device.
 */
export async function renderSignedIn(
  screen: ReactNode = null,
  options: RenderOptions & AccountOptions & { account?: DemoAccount } = {},
) {
  const account = options.account ?? (await openDemoAccount(options));
  const app = await renderApp(screen, {
    ...options,
    launch: { ...options.launch, settings: { ...account.embedded.settings, ...options.launch?.settings } },
    async prepare(services) {
      await services.auth.signInWithEmail(EMAIL, 'correct horse');
      await services.appStart.completeSignIn();
      await vi.waitFor(() => expect(services.liveTv.channels).not.toHaveLength(0));
      await options.prepare?.(services);
    },
  });
  return { ...app, ...account };
}

/** Starts the application again on the same device, with its playlist and profile but before any refresh. */
export async function restartApp(
  { platform, embedded }: Pick<Awaited<ReturnType<typeof renderSignedIn>>, 'platform' | 'embedded'>,
  launch: RenderOptions['launch'] = {},
) {
  await platform.stop();
  const { settings } = embedded;
  const app = await renderApp(null, { data: platform.data, launch: { ...launch, settings } });
  const { playlists, profiles } = app.services;
  await playlists.loadPlaylists({ force: true });
  await profiles.bootstrap();
  profiles.restoreActiveProfile();
  return app;
}
