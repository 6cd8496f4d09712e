import type { ReactNode } from 'react';
import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '#app/testing/render_with.tsx';
import { TvBackHandlers } from '../focus/back_handlers.ts';
import { FocusScope } from '../focus/focus_scope.tsx';
import { TvFocusCard } from '../focus/tv_focus_card.tsx';
import { TvFocusList } from '../focus/tv_focus_list.tsx';
import { AppNavigator } from '../navigation/navigator.ts';
import { LazyGrid } from './lazy_grid.tsx';
import { LazyList } from './lazy_list.tsx';

interface FilmsProps {
  films: readonly string[];
  card: (film: string, focusNode?: Parameters<typeof TvFocusCard>[0]['focusNode']) => ReactNode;
}

const LISTS: Record<string, (props: FilmsProps) => ReactNode> = {
  LazyList: ({ films, card }) => (
    <LazyList
      axis="horizontal"
      height={120}
      itemExtent={150}
      itemCount={films.length}
      itemKey={(index) => films[index]!}
      itemBuilder={(index, node) => card(films[index]!, node)}
    />
  ),
  LazyGrid: ({ films, card }) => (
    <LazyGrid
      columns={4}
      mainSpacing={10}
      crossSpacing={10}
      aspectRatio={1}
      itemCount={films.length}
      itemKey={(index) => films[index]!}
      itemBuilder={(index, node) => card(films[index]!, node)}
    />
  ),
  TvFocusList: ({ films, card }) => (
    <TvFocusList columns={4} style={{ display: 'grid', gridTemplateColumns: 'repeat(4, 150px)' }}>
      {films.map((film) => (
        <div key={film}>{card(film)}</div>
      ))}
    </TvFocusList>
  ),
};

const FIRST = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h'];
const OTHERS = Array.from({ length: 50 }, (_, at) => `new ${at}`);
const CHANGES = {
  'others come before it': [...OTHERS, ...FIRST],
  'it moves to the front': ['c', 'a', ...OTHERS],
  'it moves to another row': ['a', 'b', ...OTHERS.slice(0, 5), 'c', ...OTHERS.slice(5)],
};

it.each(Object.keys(LISTS))('%s: the focus stays on a film that gets another place', async (name) => {
  const Films = LISTS[name]!;
  const opened: string[] = [];
  const page = (films: readonly string[]) => (
    <FocusScope isOnTop>
      <main style={{ width: 600, height: 400, overflow: 'auto' }}>
        <Films
          films={films}
          card={(film, focusNode) => (
            <TvFocusCard focusNode={focusNode} onSelect={() => opened.push(film)}>
              <p style={{ height: 100 }}>{film}</p>
            </TvFocusCard>
          )}
        />
      </main>
    </FocusScope>
  );
  const { container, rerender } = await renderWith(page(FIRST), {
    device: { isTvDevice: true, performanceTier: 'high' },
    navigator: new AppNavigator(),
    backHandlers: new TvBackHandlers(),
    pressGuard: { accept: () => true },
  });
  const focused = () => document.activeElement!;
  await expect.poll(() => focused().textContent).toBe('a');
  await userEvent.keyboard('{ArrowRight}{ArrowRight}');
  const isInView = () => {
    const view = container.querySelector('main')!.getBoundingClientRect();
    const card = focused().getBoundingClientRect();
    return (
      card.left >= view.left && card.right <= view.right && card.top >= view.top && card.bottom <= view.bottom
    );
  };
  for (const [change, films] of Object.entries(CHANGES)) {
    rerender(page(films));
    await expect.poll(() => [focused().textContent, isInView()], { message: change }).toEqual(['c', true]);
    opened.length = 0;
    await userEvent.keyboard('{Enter}');
    expect(opened, change).toEqual(['c']);
  }
  // The next key goes on from the new place.
  await userEvent.keyboard('{ArrowLeft}');
  await expect.poll(() => focused().textContent).toBe('new 4');
});
