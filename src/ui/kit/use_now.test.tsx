/*
 * Counts how often a page's clock moves while the page is in view, under a dialog, covered by
 * another page, in a hidden document or in a tab that is not chosen. Fake time makes each step
 * exact, and the counter starts again for each measurement.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { useEffect, useState } from 'react';
import { expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { fadeInRoute } from './navigation/routes.tsx';
import { TabContext } from './navigation/use_is_in_front.ts';
import { dialogRoute } from './overlays/dialog_frame.tsx';
import { useNow } from './use_now.ts';

const STEP_MS = 60_000;

/**
 * Reports once on mounting and once for each new time. The callback must stay the same function,
 * or a render alone would count as a step.
 */
function Clock({ onStep }: { onStep: () => void }) {
  const now = useNow(STEP_MS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step counts
  useEffect(() => onStep(), [now, onStep]);
  return null;
}
function Tab({ onStep }: { onStep: () => void }) {
  const [isChosen, setIsChosen] = useState(true);
  return (
    <>
      <button type="button" onClick={() => setIsChosen(!isChosen)}>
        switch tab
      </button>
      <TabContext value={isChosen}>
        <Clock onStep={onStep} />
      </TabContext>
    </>
  );
}

it('moves the clock of a page only while the viewer can see it, and at once on return', async () => {
  const onStep = vi.fn();
  const { services } = await renderApp(null);
  const { navigator } = services;
  const hidden = vi.spyOn(document, 'hidden', 'get');
  // Only the date and the timeouts are faked. Starting from the present keeps the date from
  // jumping.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: Date.now() });
  act(() => void navigator.push(<Tab onStep={onStep} />, fadeInRoute));
  // Each change gets its own act, so its effects have run before the next change begins.
  const stepsDuring = (...changes: readonly (() => void)[]) => {
    onStep.mockClear();
    for (const change of changes) act(change);
    return onStep.mock.calls.length;
  };
  const wait = () => void vi.advanceTimersByTime(STEP_MS);
  const setHidden = (isHidden: boolean) => {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const switchTab = () => void fireEvent.click(screen.getByText('switch tab'));

  expect(stepsDuring(wait, wait, wait)).toBe(3);
  // A dialog leaves the page below in view, so the clock goes on.
  act(() => void navigator.push('question', dialogRoute));
  expect(stepsDuring(wait, wait, wait)).toBe(3);
  for (const [cover, uncover] of [
    [() => void navigator.push('film', fadeInRoute), () => navigator.pop()],
    [() => setHidden(true), () => setHidden(false)],
    [switchTab, switchTab],
  ] as const) {
    act(cover);
    expect(stepsDuring(wait, wait, wait)).toBe(0);
    // Three missed steps are made up for by a single one.
    expect(stepsDuring(uncover)).toBe(1);
    // Covered again with no time passing, the page has missed no step, so its return moves
    // nothing.
    act(cover);
    expect(stepsDuring(uncover)).toBe(0);
  }
  hidden.mockRestore();
});
