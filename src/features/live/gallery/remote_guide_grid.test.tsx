import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { MINUTE_MS } from '#core/days.ts';
import type { Programme } from '#features/catalogue';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { RemoteGuideGrid } from './remote_guide_grid.tsx';

// jsdom has no layout to scroll in.
Element.prototype.scrollTo = () => {};
const channels = ['Arena', 'Bridge'].map(
  (name, streamId) => ({ streamId, name, displayName: null, logo: null, versions: [] }) as never,
) as LiveChannel[];

it('describes the programme that the arrows reach, and replays one that has ended', async () => {
  const now = Date.now();
  const programme = (title: string, from: number, to: number) =>
    ({
      title,
      startTime: new Date(now + from * MINUTE_MS),
      endTime: new Date(now + to * MINUTE_MS),
    }) as Programme;
  const programmes = [programme('News', -25, -5), programme('Film', -5, 90)];
  const onOpen = vi.fn();
  const replay = Promise.resolve(null);
  const { services } = await renderApp(
    <RemoteGuideGrid channels={channels} now={now} onOpen={onOpen} onLongPress={() => {}} />,
    {
      launch: { isTelevision: true },
      async prepare({ liveTv }) {
        vi.spyOn(liveTv, 'guideStateOf').mockReturnValue('known');
        vi.spyOn(liveTv, 'programmesForChannel').mockReturnValue(programmes);
        vi.spyOn(liveTv, 'findReplay').mockReturnValue(replay);
      },
    },
  );
  const play = vi.spyOn(services.liveTuner, 'playLiveChannel').mockResolvedValue('opened');
  const press = (key: string) => {
    fireEvent.keyDown(document.activeElement!, { key });
    fireEvent.keyUp(document.activeElement!, { key });
  };
  await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('Guide')));
  expect(screen.getByRole('contentinfo').textContent).toMatch(/^ArenaFilm/);
  press('ArrowDown');
  press('Enter');
  expect(onOpen).toHaveBeenCalledExactlyOnceWith(channels[1]);
  press('ArrowLeft');
  expect(screen.getByRole('contentinfo').textContent).toMatch(/^BridgeNews.*replay$/);
  press('Enter');
  await waitFor(() => expect(document.activeElement?.textContent).toBe('Watch from the start'));
  press('Enter');
  await waitFor(() => expect(play).toHaveBeenCalledWith(channels[1], { replay }));
  expect(onOpen).toHaveBeenCalledOnce();
});
