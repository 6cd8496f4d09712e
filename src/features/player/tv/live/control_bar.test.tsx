/*
 * Renders the bar with a real LiveRemote on a test page and a stubbed live TV service, then checks
 * that an arrow key on the button row reaches stay, which restarts the hide timer.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import { openTestPage } from '../../testing/test_page.ts';
import { ControlBar } from './control_bar.tsx';
import { LiveRemote } from './live_remote.ts';

it('stays while the viewer moves between its buttons', async () => {
  const liveTv = {
    subscribe: () => () => {},
    isFavouriteChannel: () => false,
    hasReplays: () => true,
    requestEpg() {},
  };
  const { page } = await openTestPage({
    launch: { kind: 'channel' },
    device: { isTvDevice: true },
    services: { liveTv } as never,
  });
  const remote = new LiveRemote(page);
  await renderWith(<ControlBar remote={remote} />, {
    device: page.services.device,
    navigator: new AppNavigator(),
  });
  // The spy is set after rendering, so only calls caused by the key press below can satisfy the
  // expectation.
  const stay = vi.spyOn(remote, 'stay');
  fireEvent.keyDown(screen.getByRole('toolbar', { hidden: true }), { key: 'ArrowRight' });
  expect(stay).toHaveBeenCalled();
});
