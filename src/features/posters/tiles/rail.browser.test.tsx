import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '#app/testing/render_with.tsx';
import { TvBackHandlers } from '#kit/focus/back_handlers.ts';
import { FocusScope } from '#kit/focus/focus_scope.tsx';
import { PressGuard } from '#kit/focus/press_guard.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import { Rail } from './rail.tsx';

const ROWS = 20;

it('draws no rail that is far from view, and a remote reaches it all the same', async () => {
  const { container } = await renderWith(
    <FocusScope isOnTop>
      <TvFocusScope>
        <div style={{ height: 400, overflow: 'auto' }}>
          {Array.from({ length: ROWS }, (_, row) => (
            <Rail
              key={row}
              items={['a', 'b', 'c']}
              keyOf={(letter) => letter}
              itemWidth={150}
              itemHeight={200}
              gap={10}
              padding={{ start: 0, end: 0 }}
            >
              {(letter, _, node) => (
                <TvFocusCard focusNode={node}>
                  <p>{`${row}${letter}`}</p>
                </TvFocusCard>
              )}
            </Rail>
          ))}
        </div>
      </TvFocusScope>
    </FocusScope>,
    {
      device: { isTvDevice: true, performanceTier: 'high' },
      navigator: new AppNavigator(),
      backHandlers: new TvBackHandlers(),
      pressGuard: new PressGuard(),
    },
  );
  const isDrawn = (name: string) =>
    [...container.querySelectorAll('p')]
      .find((card) => card.textContent === name)!
      .checkVisibility({ contentVisibilityAuto: true });
  await expect.poll(() => isDrawn('0a')).toBe(true);
  expect(isDrawn('19a')).toBe(false);

  await userEvent.keyboard(`{ArrowDown>${ROWS - 1}/}{ArrowRight}`);
  expect(document.activeElement!.textContent).toBe('19b');
  await expect.poll(() => [isDrawn('0a'), isDrawn('19a')]).toEqual([false, true]);
});
