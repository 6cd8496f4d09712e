/*
 * Tests the discovery side of this feature through rendered screens and the real stores: the
 * tiles, the set-up shortcuts, the feature hints and the news after an update. Tests that follow
 * navigation register a shell that only records each destination in `opened`. Where time or a
 * restart matters, the clock is moved by hand and new objects are built over the same preferences,
 * so the order of the steps in those tests counts.
 */
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { HOUR_MS } from '#core/days.ts';
import { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import { TabContext } from '#kit/navigation/use_is_in_front.ts';
import {
  DiscoverScreen,
  FeatureHintsStore,
  offerWhatsNew,
  SetupReadyPanel,
  useFeatureHint,
} from './index.ts';

/**
 * Waits for the button, because the pages load lazily, and fails when more than one matches.
 */
const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));

it('marks the pressed tile as tried and opens its place', async () => {
  const { services } = await renderApp(<DiscoverScreen />);
  const opened: string[] = [];
  services.destinations.registerShell({
    open: (destination) => void opened.push(destination),
    has: () => true,
  });
  await screen.findByText('0 of 25');
  within(screen.getByRole('region', { name: 'New' })).getByText('Now in Portuguese');

  for (const name of [/In sync everywhere/, /Player gestures/, /Now in Portuguese/]) await press(name);
  expect([...services.featureUsage.usedFeatures]).toEqual(['sync', 'gestures', 'portuguese']);
  // Three presses give two destinations: the gestures tile counts as used without asking the shell
  // to open anything.
  expect(opened).toEqual(['account', 'languageSettings']);
  screen.getByText('3 of 25');
  expect(screen.queryByRole('region', { name: 'New' })).toBeNull();
});

it('offers three shortcuts at the end of the set-up', async () => {
  const onFeature = vi.fn();
  const ready = { glyph: 'check', title: 'Ready', text: '' } as const;
  await renderApp(<SetupReadyPanel ready={ready} onFeature={onFeature} onEnter={() => {}} />);
  for (const name of [/tidy channel list/, /Mood roulette/, /Profiles/]) await press(name);
  // `flat()` joins the argument lists of the calls, so an additional argument would fail here too.
  expect(onFeature.mock.calls.flat()).toEqual(['liveTv', 'moodRoulette', 'profiles']);
});

it('shows one hint an evening, also after a restart, and none of them again, but always the one after pairing', async () => {
  const { services, platform } = await renderApp(null, {
    showsHints: true,
    // Three hints are asked for in a row, yet only `liveQuality` gets shown.
    async prepare({ featureHints }) {
      for (const id of ['tvLongPress', 'liveQuality', 'xray'] as const) featureHints.maybeShowFeatureHint(id);
    },
  });
  const opened: string[] = [];
  services.destinations.registerShell({
    open: (destination) => void opened.push(destination),
    has: () => true,
  });
  await screen.findByText('Several qualities per channel');
  await press('Show me');
  expect([opened, services.featureHints.current]).toEqual([['qualitySettings'], null]);
  // Only `Date` is faked, because `press` waits with real timers. Eleven hours on, another
  // ordinary hint is still refused.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11 * HOUR_MS });
  const showHere = vi.fn();
  act(() => services.featureHints.maybeShowFeatureHint('autoplayNext', showHere));
  expect(services.featureHints.current).toBeNull();
  // The pairing hint shows despite that pause. Its button runs `showHere` instead of opening a
  // destination, so `opened` keeps its single entry.
  act(() => services.featureHints.maybeShowFeatureHint('sync', showHere));
  await press('Show me');
  expect(showHere).toHaveBeenCalledOnce();
  expect(opened).toHaveLength(1);

  // Now the timers are faked as well, since the last step lets a hint run out. The clock stands 11
  // hours after the pairing hint, and `xray` is refused; at 12 hours it is accepted.
  vi.useFakeTimers({ now: Date.now() + 11 * HOUR_MS });
  // This store knows of earlier hints only through what it shares with the first one: the
  // preferences, offers and destinations.
  const restarted = new FeatureHintsStore(new FeatureUsageTracker(platform.preferences), {
    device: { isTvDevice: true },
    offers: services.offers,
    destinations: services.destinations,
  });
  restarted.attachLayer();
  restarted.maybeShowFeatureHint('xray');
  expect(restarted.current).toBeNull();
  vi.setSystemTime(Date.now() + HOUR_MS);
  // Asked first but already shown before the restart, so it must not take the place of `xray`.
  restarted.maybeShowFeatureHint('liveQuality');
  restarted.maybeShowFeatureHint('xray');
  // A hold hides the current hint without dropping it: `xray` is back after the release.
  const release = restarted.hold();
  expect(restarted.current).toBeNull();
  release();
  expect(restarted.current?.id).toBe('xray');
  vi.advanceTimersByTime(6000);
  expect(restarted.current).toBeNull();
});

function HintedPage() {
  useFeatureHint('moodRoulette');
  return null;
}

/**
 * `HintedPage` stays mounted on both tabs and only the context value changes, so the hint cannot
 * vanish merely through unmounting.
 */
function HintedTabs() {
  const [tab, setTab] = useState('home');
  return (
    <>
      <TabContext value={tab === 'home'}>
        <HintedPage />
      </TabContext>
      {['home', 'films'].map((name) => (
        <button key={name} type="button" onClick={() => setTab(name)}>
          {name}
        </button>
      ))}
    </>
  );
}

it('hides the hint of a tab that the viewer has left', async () => {
  await renderApp(<HintedTabs />, { showsHints: true });
  await screen.findByText('Can’t decide?');
  await press('films');
  await waitFor(() => expect(screen.queryByText('Can’t decide?')).toBeNull());
  await press('home');
  // The same hint returns, so leaving the tab does not use it up.
  await screen.findByText('Can’t decide?');
});

it('announces nothing on a fresh installation, and the news once after an update', async () => {
  const { services, platform } = await renderApp(null);
  await offerWhatsNew(services, services);
  expect(services.navigator.canPop).toBe(false);

  // A stored build makes the next start look like an update; the fresh installation above had none
  // set by the test.
  await platform.preferences.set('features.whatsNewSeenBuild', 47);
  // Each start gets a new tracker, so nothing it holds in memory carries over from the previous
  // start.
  const start = () =>
    offerWhatsNew(services, {
      device: services.device,
      offers: services.offers,
      destinations: services.destinations,
      featureUsage: new FeatureUsageTracker(platform.preferences),
    });
  const opened: string[] = [];
  services.destinations.registerShell({
    open: (destination) => void opened.push(destination),
    has: () => true,
  });
  // The promise is not awaited, so the test can press the news while the call may still be
  // pending.
  await act(async () => void start());
  await press(/Now in Portuguese/);
  expect(opened).toEqual(['languageSettings']);
  await start();
  expect(services.navigator.canPop).toBe(false);
});
