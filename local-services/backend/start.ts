import { oneOf, textOf } from '../unknown.ts';
import type { BackendParts } from './parts.ts';
import { Refused } from './refused.ts';
import { answer, answerWhole, bodyOf, done, publicRoutes, routes } from './routes.ts';

const PLATFORMS = ['android', 'androidtv', 'firetv', 'ios', 'macos', 'windows', 'linux'];
const REFERRAL_SOURCES = ['link', 'signup', 'onboarding', 'settings'];
const MOST_EVENTS = 20;

/** What the application asks before anybody is signed in. */
export function publicStartRoutes() {
  return publicRoutes()
    .get('/health', (context) => answerWhole(context, { status: 'ok' }))
    .get('/system/app-version', (context) => {
      const platforms = Object.fromEntries(PLATFORMS.map((name) => [name, { latestBuild: 1, minBuild: 1 }]));
      return answer(context, { platforms, links: {} });
    });
}

export function startRoutes({ accounts }: BackendParts) {
  // Analytics events are validated and then discarded.
  const checkEvents = (events: unknown) => {
    if (!Array.isArray(events) || events.length > MOST_EVENTS)
      throw new Refused(400, 'Up to 20 events', { code: 'VALIDATION_ERROR' });
  };
  return routes()
    .get('/auth/me', (context) => {
      const { household } = context.var;
      return answer(context, {
        user: {
          id: household.accountId,
          onboardingCompleted: household.get('onboarding-completed') !== undefined,
          stats: { playlistsCount: household.list('playlists').length },
        },
      });
    })
    .post('/auth/onboarding-complete', async (context) => {
      await context.var.household.put('onboarding-completed', new Date().toISOString());
      return done(context);
    })
    .post('/auth/onboarding-events', async (context) => {
      checkEvents((await bodyOf(context)).events);
      return done(context);
    })
    .post('/interactions/batch', async (context) => {
      checkEvents((await bodyOf(context)).events);
      return done(context);
    })
    .post('/auth/referral', async (context) => {
      const { code, source } = await bodyOf(context);
      const partnerCode = /^[A-Z0-9]{3,32}$/.exec(textOf(code) ?? '')?.[0];
      if (!partnerCode || !oneOf(REFERRAL_SOURCES, source)) throw new Refused(400, 'No such partner code');
      const { household } = context.var;
      // Only the first referral is kept.
      const known = household.get<{ partnerCode: string }>('referral');
      if (!known) await household.put('referral', { partnerCode, source, at: new Date().toISOString() });
      return answer(context, { partnerCode: known?.partnerCode ?? partnerCode });
    })
    .delete('/auth/account', async (context) => {
      await accounts.remove(context.var.household.accountId);
      return done(context);
    });
}
