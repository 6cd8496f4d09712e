/*
 * Checks in a real browser that ReorderList can be reordered by keyboard alone. A small stateful
 * parent records each reported order and feeds it back as the new items. The test first waits
 * until arrow keys move the focus between rows, then grabs a row, moves it and releases it.
 */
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
  // Each paragraph is a direct child of its row, so its parent is the element that takes the
  // focus.
  const [row, next] = ['News', 'Sports'].map((name) => getByText(name).parentElement!);
  const press = (key: string) =>
    document.activeElement!.dispatchEvent(
      new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
    );
  // The rows are measured when the focus has moved, once the browser has loaded the code for that.
  const walk = async () => {
    // Ends on the first row, so that the arrow key has the second one to go to.
    for (const place of [next, row]) {
      place!.focus();
      await new Promise(requestAnimationFrame);
    }
    press('ArrowDown');
    return document.activeElement;
  };
  // Repeats the whole walk until the arrow key moves the focus.
  await expect.poll(walk).toBe(next);
  row!.focus();
  for (const key of [' ', 'ArrowDown', ' ']) press(key);
  // One move gives one call: neither press of Space reports an order.
  expect(save.mock.calls).toEqual([[['Sports', 'News', 'Films']]]);
});
