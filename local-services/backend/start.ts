import { Hono } from 'hono';
import { answer, type SignedIn, signedIn } from './calls.ts';
import type { BackendParts } from './index.ts';

const PLATFORMS = ['android', 'androidtv', 'firetv', 'ios', 'macos', 'windows', 'linux'];

/** What the application asks before anything else. */
export function startRoutes({ accounts, records }: BackendParts) {
  const app = new Hono<SignedIn>()
    .get('/health', (context) => context.json({ status: 'ok' }))
    .get('/system/app-version', (context) => {
      const platforms = Object.fromEntries(PLATFORMS.map((name) => [name, { latestBuild: 1, minBuild: 1 }]));
      return answer(context, { platforms, links: {} });
    });
  app.use('/auth/*', signedIn(accounts, records));
  return app.get('/auth/me', (context) => {
    const household = context.var.household;
    return answer(context, {
      user: {
        id: household.accountId,
        onboardingCompleted: household.get('onboarding-completed') !== undefined,
        stats: { playlistsCount: household.list('playlists').length },
      },
    });
  });
}
