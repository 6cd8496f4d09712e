/*
 * Runs InteractionService against a client that records the owner and size of a batch, then
 * FeatureUsageTracker against a test platform's preferences. The first test is one sequence on a
 * single service: batch size, waiting time, profile change, sign-out. Emptying `batches` between
 * stages keeps their counts apart.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { FeatureUsageTracker } from './feature_usage_tracker.ts';
import { type InteractionEvent, InteractionService } from './interaction_service.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));

it('sends what viewers do in batches, and never in the name of somebody else', async () => {
  const batches: [owner: string, events: number][] = [];
  let isSignedIn = true;
  const clientOf = (owner: string) => ({
    post: async (_: string, body: unknown) => {
      batches.push([owner, (body as { events: [] }).events.length]);
      // Fails only after recording, so a retried batch would show up as an extra entry in a later
      // expectation.
      throw new Error('away');
    },
  });
  const http = { ...clientOf('nobody'), currentProfileId: 'ada', forProfile: clientOf };
  const service = new InteractionService(http, () => isSignedIn);
  const event: InteractionEvent = { tmdbId: 1, interactionType: 'SHARE', mediaType: 'MOVIE' };
  // The twentieth event sends a batch at once. The twenty-first waits, and with the single screen
  // view below makes the 2 that the timer sends.
  for (let i = 0; i < 21; i++) service.trackInteraction(event);
  expect(batches).toEqual([['ada', 20]]);
  service.trackScreenView('me');
  service.trackScreenView('me');
  await vi.advanceTimersByTimeAsync(120_000);
  expect(batches).toEqual([
    ['ada', 20],
    ['ada', 2],
  ]);

  batches.length = 0;
  service.trackInteraction(event);
  http.currentProfileId = 'kid';
  service.trackInteraction(event);
  expect(batches).toEqual([['ada', 1]]);
  // Back to ada before the timer fires: the waiting event still goes out for kid, whose profile
  // was current when it was tracked.
  http.currentProfileId = 'ada';
  await vi.advanceTimersByTimeAsync(120_000);
  expect(batches).toEqual([
    ['ada', 1],
    ['kid', 1],
  ]);

  batches.length = 0;
  service.trackInteraction(event);
  isSignedIn = false;
  // The queue is emptied before the sign-in check, so this event does not return after the next
  // sign-in.
  await service.flushInteractions();
  isSignedIn = true;
  service.trackInteraction(event);
  service.forget();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(batches).toEqual([]);
});

it('remembers what was tried and shown, and calls nothing news that came with the installation', async () => {
  const platform = await createTestPlatform();
  onTestFinished(() => platform.dispose());
  const usage = new FeatureUsageTracker(platform.preferences);
  let changes = 0;
  usage.subscribe(() => changes++);
  usage.markFeatureUsed('replay');
  usage.markFeatureUsed('replay');
  usage.markHintShown('zap');
  expect(changes).toBe(1);
  usage.markWhatsNewSeen();
  expect(usage.whatsNewSeenBuild).toBe(50);
  usage.rememberInstallation(120);
  usage.markWhatsNewSeen();

  const next = new FeatureUsageTracker(platform.preferences);
  // A second tracker on the same preferences keeps 120 as the installed build, although it is told
  // 121.
  next.rememberInstallation(121);
  expect(next).toMatchObject({ installBuild: 120, whatsNewSeenBuild: 120 });
  next.markFeatureUsed('xray');
  expect([...next.usedFeatures, ...next.hintsShown]).toEqual(['replay', 'xray', 'zap']);
});
