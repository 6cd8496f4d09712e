import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { ReorderList } from './reorder_list.tsx';

function Categories({ onSave }: { onSave: (names: string[]) => void }) {
  const [names, setNames] = useState(['News', 'Sports', 'Films']);
  const save = (order: string[]) => {
    onSave(order);
    setNames(order);
  };
  return (
    <ReorderList items={names} keyOf={(name) => name} onReorder={save}>
      {(name) => <p>{name}</p>}
    </ReorderList>
  );
}

it('saves an order that is made by keyboard', async () => {
  const save = vi.fn();
  const { getByText } = await renderWith(<Categories onSave={save} />);
  const row = getByText('News').parentElement!;
  const aMoment = () => new Promise((resolve) => setTimeout(resolve, 300));
  // The rows are measured after each change.
  await aMoment();
  row.focus();
  for (const key of [' ', 'ArrowDown', ' ']) {
    row.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
    await aMoment();
  }
  expect(save.mock.calls).toEqual([[['Sports', 'News', 'Films']]]);
});
