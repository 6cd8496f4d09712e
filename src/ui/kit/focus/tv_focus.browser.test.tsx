import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '../../../app/testing/render_with.tsx';
import { AppNavigator } from '../navigation/navigator.ts';
import { TvBackHandlers } from './back_handlers.ts';
import { FocusScope } from './focus_scope.tsx';
import { PressGuard } from './press_guard.ts';
import { TvFocusCard } from './tv_focus_card.tsx';
import { TvFocusList, TvFocusScope, useTvFocusSectionChain } from './tv_focus_list.tsx';

const tv = () => ({
  device: { isTvDevice: true, performanceTier: 'high' },
  navigator: new AppNavigator(),
  backHandlers: new TvBackHandlers(),
  pressGuard: new PressGuard(),
});
const press = (keys: string) => userEvent.keyboard(keys);
const focused = () => document.activeElement?.textContent;

function Rows({ counts, removed = [] }: { counts: number[]; removed?: string[] }) {
  const chain = useTvFocusSectionChain();
  return (
    <FocusScope isOnTop>
      <TvFocusScope chain={chain}>
        {counts.map((count, section) => (
          <TvFocusList key={section} section={section} itemCount={count} style={{ display: 'flex', gap: 20 }}>
            {(nodeAt) =>
              Array.from({ length: count }, (_, i) => `${section}.${i}`)
                .filter((name) => !removed.includes(name))
                .map((name, i) => (
                  <TvFocusCard key={name} focusNode={nodeAt(i)}>
                    <div style={{ width: 120, height: 80 }}>{name}</div>
                  </TvFocusCard>
                ))
            }
          </TvFocusList>
        ))}
      </TvFocusScope>
    </FocusScope>
  );
}

it('walks the lists of a chain, past empty ones, to the item left before', async () => {
  await renderWith(<Rows counts={[4, 0, 0, 3]} />, tv());
  expect(focused()).toBe('0.0');
  await press('{ArrowRight}{ArrowRight}{ArrowDown}{ArrowRight}');
  expect(focused()).toBe('3.1');
  await press('{ArrowUp}');
  expect(focused()).toBe('0.2');
  await press('{ArrowDown}{ArrowRight}{ArrowRight}{ArrowRight}');
  expect(focused()).toBe('3.2');
});

it('gives the focus to the neighbour of what disappears, before the next picture', async () => {
  const services = tv();
  const { rerender } = await renderWith(<Rows counts={[4, 2]} />, services);
  await press('{ArrowRight}');
  expect(focused()).toBe('0.1');
  rerender(<Rows counts={[4, 2]} removed={['0.1']} />);
  await Promise.resolve();
  expect(focused()).toBe('0.2');
});
