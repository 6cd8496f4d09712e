import { act, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { openTestPage } from '../../testing/test_page.ts';
import { episodeCursor } from '../episode_cursor.ts';
import { EpisodePrompts } from './episode_prompts.tsx';
import { NextEpisodeOverlay } from './next_episode_overlay.tsx';

function stubResizeObserver() {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  onTestFinished(() => void vi.unstubAllGlobals());
}

it('takes the hint that explains it away when it leaves', async () => {
  stubResizeObserver();
  const calls: string[] = [];
  const featureHints = {
    maybeShowFeatureHint: () => void calls.push('show'),
    dismissFeatureHint: (id: string) => void calls.push(`dismiss ${id}`),
  };
  const { page } = await openTestPage({ services: { featureHints } as never });
  const episodes = [1, 2].map(
    (episodeNum) => ({ id: `${episodeNum}`, season: 1, episodeNum }) as EpisodeItem,
  );
  await renderWith(<EpisodePrompts page={page} />, { device: { isTvDevice: false } });
  act(() => page.show({ isUpNextShown: true, episodeCursor: episodeCursor(episodes, 0) }));
  expect(calls).toEqual(['show']);
  act(() => page.show({ isUpNextShown: false }));
  expect(calls).toEqual(['show', 'dismiss autoplayNext']);
});

it('counts down only while it is visible, and asks for the next episode once', async () => {
  const onNext = vi.fn();
  const nextEpisode = { season: 1, episodeNum: 2, title: 'Two', movieImage: null } as EpisodeItem;
  const card = (isVisible: boolean) => (
    <NextEpisodeOverlay
      nextEpisode={nextEpisode}
      series={{ name: 'Numbers', posterUrl: null, backdropUrl: null }}
      isVisible={isVisible}
      onNext={onNext}
      onCancel={() => {}}
    />
  );
  stubResizeObserver();
  const { rerender } = await renderWith(card(false), {
    device: { isTvDevice: false },
    images: { shapeOf: () => null, peek: () => null },
    navigator: new AppNavigator(),
  });
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  const showFor = (isVisible: boolean, seconds: number) => {
    rerender(card(isVisible));
    act(() => void vi.advanceTimersByTime(seconds * 1000));
  };
  showFor(true, 8);
  showFor(false, 60);
  showFor(true, 0);
  expect(screen.getByRole('timer').textContent).toBe('12');
  expect(onNext).not.toHaveBeenCalled();
  showFor(true, 12);
  showFor(false, 1);
  showFor(true, 30);
  expect(onNext).toHaveBeenCalledOnce();
});
