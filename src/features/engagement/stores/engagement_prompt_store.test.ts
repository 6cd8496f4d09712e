import type { Session } from '@supabase/supabase-js';
import { expect, it, onTestFinished, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { EngagementPromptStore } from './engagement_prompt_store.ts';

const daysAgo = (days: number) => Date.now() - days * 86_400_000;

/** A viewer who meets every condition, apart from the given ones. */
async function open({ stored = {}, accountDays = 4, chance = 0, storeUrl = 'https://store.example' } = {}) {
  const platform = await createTestPlatform();
  const { preferences } = platform;
  const regular = { first_launch_date: daysAgo(4), session_count: 3 };
  for (const [key, value] of Object.entries({ ...regular, ...stored }))
    await preferences.set(`engagement_${key}`, value);
  const user = { created_at: new Date(daysAgo(accountDays)).toISOString() };
  const openOutside = vi.fn(async () => {});
  const service = new EngagementPromptStore({
    preferences,
    openOutside,
    session: { currentSession: () => ({ user }) as Session },
    environment: { storeUrl, communityUrl: null },
    random: () => chance,
  });
  onTestFinished(async () => {
    service.dispose();
    await platform.dispose();
  });
  return { service, preferences, openOutside };
}

const lastEnded = (action: string, days: number) => ({
  stored: { last_dismiss_action: action, last_shown_at: daysAgo(days) },
});

it.each([
  ['a regular viewer', {}, 'soloDev'],
  ['a recent installation', { stored: { first_launch_date: daysAgo(2) } }, undefined],
  ['a recent account', { accountDays: 2 }, undefined],
  ['two sessions', { stored: { session_count: 2 } }, undefined],
  ['an unlucky draw', { chance: 0.4 }, undefined],
  ['13 days after a skip', lastEnded('userSkipped', 13), undefined],
  ['14 days after a skip', lastEnded('userSkipped', 14), 'soloDev'],
  ['59 days after its action', lastEnded('userTappedCta', 59), undefined],
  ['7 days after it was ignored', lastEnded('autoDismissed', 7), 'soloDev'],
  ['another variant than last time', { stored: { last_variant_id: 'soloDev' } }, 'appStoreRating'],
  ['no address for the others', { stored: { last_variant_id: 'soloDev' }, storeUrl: '' }, undefined],
])('decides on a prompt: %s', async (_, options, variant) => {
  const { service } = await open(options);
  service.recordEngagementEvent('movieFinished');
  expect(service.prompt).toBeNull();
  service.recordEngagementEvent('favouriteAdded');
  expect(service.prompt?.variant).toBe(variant);
});

it('remembers how a prompt ended', async () => {
  const rating = await open({ stored: { last_variant_id: 'soloDev' } });
  rating.service.recordEngagementEvent('liveWatched');
  rating.service.openEngagementCta();
  expect(rating.openOutside).toHaveBeenCalledWith('https://store.example');
  expect(rating.preferences.getText('engagement_last_dismiss_action')).toBe('userTappedCta');

  const { service, preferences } = await open();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  service.recordEngagementEvent('liveWatched');
  vi.advanceTimersByTime(15_000);
  expect([service.prompt, preferences.getText('engagement_last_dismiss_action')]).toEqual([
    null,
    'autoDismissed',
  ]);
});
