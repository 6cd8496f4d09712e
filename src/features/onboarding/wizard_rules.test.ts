import { beforeEach, describe, expect, it, vi } from 'vitest';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { backendOffers, readPlaylist } from '#features/playlists';
import { Failure } from '#platform/contract.ts';
import { type OnboardingFlow, OnboardingTracker } from './services/onboarding_tracker.ts';
import { awaitCatalogueMatching } from './services/setup_work.ts';
import type { TvInputPoll } from './services/tv_input_api.ts';
import { offeredTasteSteps } from './services/wizard_steps.ts';
import { SetupFlow } from './stores/setup_flow.ts';
import { SetupLoader } from './stores/setup_loader.ts';
import { TvInput } from './stores/tv_input.ts';

// `performance` has to be faked too, since `SetupFlow` measures the page turn with
// `performance.now()`.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date', 'performance'] }));

function openTracker() {
  const batches: Record<string, unknown>[][] = [];
  const post = async (_: string, body: unknown) => {
    batches.push((body as { events: [] }).events);
    // Each batch is recorded before the call fails, so a resent one would show up in `batches`
    // twice.
    throw new Failure('timeout');
  };
  return { batches, tracker: new OnboardingTracker({ post }, { hasSession: () => true }) };
}

it('reports only inside a wizard, in batches of twenty, and never resends a lost batch', async () => {
  const { tracker, batches } = openTracker();
  tracker.recordOnboardingAction('submit', 'm3u');
  tracker.startOnboardingStep('tv', 'playlist');
  await vi.advanceTimersByTimeAsync(1000);
  // The view event of the started step and these 19 make 20, which sends the batch without any
  // further time passing.
  for (let count = 0; count < 19; count++) tracker.recordOnboardingAction('guide');
  expect(batches).toHaveLength(1);
  tracker.endOnboardingStep('done');
  // The step has ended, so this is dropped just like the submit before the start, and the second
  // batch holds only `done`.
  tracker.recordOnboardingAction('submit', 'm3u');
  await vi.runAllTimersAsync();
  const event = { flow: 'tv', step: 'playlist', at: expect.stringMatching(/Z$/) };
  expect(batches.map((batch) => batch.length)).toEqual([20, 1]);
  expect(batches[0]![0]).toStrictEqual({ ...event, action: 'view' });
  expect(batches[1]![0]).toStrictEqual({ ...event, action: 'done', durationMs: 1000 });
});

describe('the wizard', () => {
  async function resume(
    layout: OnboardingFlow,
    step: number,
    account: 'playlist' | 'ownList' | 'skipped' | 'empty' | 'slow',
  ) {
    const stored = { step, isSkipped: account === 'skipped' };
    const onComplete = vi.fn();
    const flow = new SetupFlow({
      flow: layout,
      stored: {
        readPostRegistrationStep: () => stored.step,
        savePostRegistrationStep: async (saved) => void Object.assign(stored, { step: saved }),
        isPlaylistStepSkipped: () => stored.isSkipped,
        markPlaylistStepSkipped: async () => void Object.assign(stored, { isSkipped: true }),
      },
      tracker: openTracker().tracker,
      hasPlaylist: () => account === 'playlist' || account === 'ownList',
      // `ownList` is a playlist already in use without film data; the check on `added` covers one
      // that was only just handed to `continueWith`.
      tasteSteps: (added) =>
        added?.hasFilmData === false || account === 'ownList' ? [] : ['movies', 'series', 'stars', 'team'],
      // `slow` makes loading report failure, so a stored step above 0 is trusted although no
      // playlist is known.
      loadAccount: async () => account !== 'slow',
      onComplete,
    });
    await flow.resume();
    return { flow, stored, onComplete };
  }

  // Stored steps are clamped to 1 through 4 on mobile and 1 through 5 on a television once the
  // playlist step is past, so 7 becomes 4 and 9 becomes 5. In the last row step 2 is not offered,
  // and the search moves forward to the loader at 5.
  it.each([
    ['mobile', 3, 'empty', 0],
    ['mobile', 0, 'skipped', 1],
    ['mobile', 7, 'playlist', 4],
    ['mobile', 3, 'slow', 3],
    ['mobile', 0, 'slow', 0],
    ['tv', 3, 'skipped', 3],
    ['tv', 0, 'playlist', 1],
    ['tv', 9, 'playlist', 5],
    ['tv', 2, 'ownList', 5],
  ] as const)('%s: resumes stored step %i (%s) at %i', async (layout, step, account, expected) => {
    const { flow, stored } = await resume(layout, step, account);
    expect([flow.step, stored.step]).toEqual([expected, expected]);
  });

  it('is ready at once with an own list, which is not active yet', async () => {
    const { flow } = await resume('tv', 0, 'empty');
    // `hasPlaylist` still says false here, so only the playlist passed along can tell the flow to
    // go from 0 straight to 5.
    flow.continueWith(readPlaylist({ id: 'own', hasFilmData: false })!);
    expect(flow.step).toBe(5);
  });

  it('turns one page at a time, never leaves the loader and completes once', async () => {
    const { flow, stored, onComplete } = await resume('mobile', 0, 'empty');
    for (const step of [1, 2, 3, 4, 5, 5]) {
      flow.advanceStep('skip');
      // This second press falls within the 400 ms of the page turn and is ignored; the last round
      // presses on the loader, where nothing advances.
      flow.advanceStep('skip');
      expect(flow.step).toBe(step);
      vi.advanceTimersByTime(400);
    }
    flow.stepBack();
    flow.complete();
    flow.complete();
    // A phone stores the loader as 4, the step before it. The skip flag comes from the first
    // press, made at step 0 without a playlist.
    expect([flow.step, stored]).toEqual([5, { step: 4, isSkipped: true }]);
    expect(onComplete).toHaveBeenCalledOnce();
  });
});

it('offers the taste steps that have something to choose from', () => {
  const offered = (flags: object) => offeredTasteSteps(backendOffers(readPlaylist({ id: 'a', ...flags })!));
  expect(offered({})).toEqual(['movies', 'series', 'stars', 'team']);
  expect(offered({ hasMatchSchedule: false })).toEqual(['movies', 'series', 'stars']);
  expect(offered({ hasFilmData: false, hasMatchSchedule: false })).toEqual([]);
});

it.each([false, true])(
  'the loader waits for work, passes a failure and stops with its page (television: %s)',
  async (isTv) => {
    let finish = () => {};
    const last = vi.fn(async () => {});
    const loader = new SetupLoader(
      [
        () => Promise.reject(new Failure('timeout')),
        () =>
          new Promise<void>((resolve) => {
            finish = resolve;
          }),
        last,
      ],
      isTv,
    );
    void loader.runLoaderSteps();
    // Ten seconds is below the fifteen-second limit of a step, so the second one is still waiting
    // while the rejected first one counts as done.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(loader.currentStep).toBe(1);
    loader.stop();
    finish();
    await vi.runAllTimersAsync();
    expect(last).not.toHaveBeenCalled();
  },
);

it('the loader ends with a backend that never answers, and then stops asking it', async () => {
  const asked: PendingRequest[] = [];
  const wait = (run: PendingRequest) => new Promise(() => void asked.push(run));
  const loader = new SetupLoader([wait, wait, async () => {}], false);
  void loader.runLoaderSteps();
  // Entrance 800 ms, twice 15,000 + 600 for the steps that hang, and 600 for the last make 32,600
  // ms, which fits in 40 seconds.
  await vi.advanceTimersByTimeAsync(40_000);
  expect([loader.isDone, ...asked.map(({ isCurrent }) => isCurrent)]).toEqual([true, false, false]);
});

// A completed run is accepted at once when its total is 9, the 6 films and 3 series of the
// playlist below, or when it matches the total last seen running.
it.each([
  [['RUNNING 5', 'COMPLETED 5'], 2],
  [['RUNNING 5', 'COMPLETED 8'], 6], // another total belongs to another run
  [['COMPLETED 8'], 6], // an older run, from before the playlist grew
  [['COMPLETED 9'], 1],
  [['NOT_STARTED 0'], 4],
  [['FAILED 0'], 1],
  [['RUNNING 5'], 45],
])('polls a matching that reports %j %i times', async (answers, expected) => {
  let polls = 0;
  const getProgress = async () => {
    // The last answer repeats once the list is used up, so the `RUNNING 5` row ends only because
    // the polling itself gives up.
    const [status = '', total] = (answers[polls++] ?? answers.at(-1)!).split(' ');
    return { status, progress: 0, totalItems: Number(total) };
  };
  const playlist = readPlaylist({ id: 'playlist', channelCount: 1, movieCount: 6, seriesCount: 3 });
  void awaitCatalogueMatching({ getProgress }, playlist!, new Latest().next());
  await vi.runAllTimersAsync();
  expect(polls).toBe(expected);
});

it('takes a new code for the phone after an input and after the code has expired', async () => {
  const answers: TvInputPoll[] = [
    { state: 'pending' },
    { state: 'gone' },
    { state: 'ready', payload: { host: 'a' } },
  ];
  const polled: string[] = [];
  const onReceived = vi.fn();
  let codes = 0;
  const input = new TvInput(
    {
      // The third session is refused, which stops the cycle; with endless sessions
      // `runAllTimersAsync` would never run out of timers.
      createTvInputSession: async () => (++codes < 3 ? { code: `code ${codes}`, url: 'page' } : null),
      async pollTvInput(code) {
        polled.push(code);
        return answers.shift()!;
      },
    },
    onReceived,
  );
  await input.startTvInput();
  await vi.runAllTimersAsync();
  // Pending polls the same code again, gone moves on to the second code, and ready delivers its
  // input before the third session is asked for.
  expect(polled).toEqual(['code 1', 'code 1', 'code 2']);
  expect(onReceived.mock.calls).toEqual([[{ host: 'a' }]]);
  expect(input.session.kind).toBe('failed');
});
