/*
 * Checks `HighlightList` in a real browser, where a viewport of 400 and rows 40 apart make ten
 * rows fit and let scroll positions be worked out by hand. `List` holds the highlight in state, as
 * the controlled list needs, and its outer element records the keys that bubble out. `openList`
 * renders it, gives it the focus and returns what the tests read, which then send keys or context
 * menu events and compare highlight, scroll position and calls.
 */
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '#app/testing/render_with.tsx';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { HighlightList } from './highlight_list.tsx';

const HEIGHT = 400;
/**
 * Distance from one row to the next: a row height of 36 plus a gap of 4.
 */
const ROW = 40;

/**
 * Made anew for each list, so that no calls carry over from one test to the next.
 */
const listeners = () => ({
  onVisibleChange: vi.fn(),
  onActivate: vi.fn(),
  onLongPress: vi.fn(),
  /** Keys that the list leaves to those around it. */
  onLeft: vi.fn(),
});

function List({ count, onLeft, ...heard }: { count: number } & ReturnType<typeof listeners>) {
  const [highlighted, setHighlighted] = useState(0);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it listens to what the list leaves
    <div style={{ height: HEIGHT }} onKeyDown={({ key }) => onLeft(key)}>
      <HighlightList
        node={useFocusNode()}
        label="Channels"
        contentKey="all"
        rowHeight={ROW - 4}
        gap={4}
        context={2}
        pageStep={7}
        rowBuilder={(index) => `Row ${index}`}
        onHighlight={setHighlighted}
        count={count}
        highlighted={highlighted}
        {...heard}
      />
    </div>
  );
}

async function openList(count: number) {
  const heard = listeners();
  const { container } = await renderWith(<List count={count} {...heard} />, { device: { isTvDevice: true } });
  // Keyboard input goes to the focused element, so without this the list would hear nothing.
  container.querySelector<HTMLElement>('[role=button]')!.focus();
  const scroller = container.querySelector('[class*=scroller]')!;
  // A function, because the highlighted element changes with each move and has to be looked up
  // again.
  const row = () => container.querySelector('[data-highlighted]')?.textContent;
  return { scroller, row, ...heard };
}
const press = (keys: string) => userEvent.keyboard(keys);

it('moves its highlight with two rows of context, and lets nothing but Up at the first row out', async () => {
  const { scroller, row, onVisibleChange, onActivate, onLeft } = await openList(30_000);
  expect(onVisibleChange).toHaveBeenLastCalledWith(0, 9);
  await press('{PageDown}');
  // Row 7 with two rows of context needs rows up to 9, which are already in view, so nothing
  // scrolls.
  expect([row(), scroller.scrollTop]).toEqual(['Row 7', 0]);
  await press('{PageDown}');
  // Row 16 is the last row of context and ends at 17 * 40 = 680. Less the height of 400 this
  // scrolls to 280, which puts row 7 at the top.
  expect([row(), scroller.scrollTop]).toEqual(['Row 14', 17 * ROW - HEIGHT]);
  expect(onVisibleChange).toHaveBeenLastCalledWith(7, 16);
  await press('{PageUp}{PageUp}{ArrowUp}');
  expect([row(), scroller.scrollTop]).toEqual(['Row 0', 0]);
  expect(onLeft.mock.calls).toEqual([['ArrowUp']]);
  await press('{PageUp}{Enter}');
  expect(onActivate).toHaveBeenLastCalledWith(0);
});

it('jumps while a key is held, and glides to the place of a single press', async () => {
  const { scroller, row } = await openList(100);
  // One press and its repeats make twelve moves. Row 14 must be in view, so the list stands at 600
  // - 400 = 200.
  await press('{ArrowDown>12}');
  expect([row(), scroller.scrollTop]).toEqual(['Row 12', 15 * ROW - HEIGHT]);
  // Only the frames and their clock are faked, and only after the held key, so the glide can be
  // stopped midway while timeouts run on.
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'performance'] });
  await press('{/ArrowDown}{ArrowDown}');
  // The highlight moves at once, but no frame has run yet, so the scroll position is still the old
  // one.
  expect([row(), scroller.scrollTop]).toEqual(['Row 13', 15 * ROW - HEIGHT]);
  vi.advanceTimersByTime(50);
  expect(scroller.scrollTop).toBeGreaterThan(15 * ROW - HEIGHT);
  expect(scroller.scrollTop).toBeLessThan(16 * ROW - HEIGHT);
  vi.advanceTimersByTime(1000);
  expect(scroller.scrollTop).toBe(16 * ROW - HEIGHT);
});

it('stays at its last row, and hears OK held on it', async () => {
  const { row, onLongPress, onActivate, onLeft } = await openList(3);
  await press('{PageDown}{ArrowDown}');
  expect(row()).toBe('Row 2');
  expect(onLeft).not.toHaveBeenCalled();
  await press('{Enter>}');
  await vi.waitFor(() => expect(onLongPress).toHaveBeenCalledWith(2));
  // Letting go after a long press must not count as a press as well.
  await press('{/Enter}');
  expect(onActivate).not.toHaveBeenCalled();
});

it('takes the Menu key for OK held on the highlighted row, and a right click for OK held on the row under it', async () => {
  const { row, scroller, onLongPress, onActivate } = await openList(3);
  await press('{ArrowDown}');
  // The focused element stands for the Menu key and acts on row 1. The scroller lies in no row and
  // must do nothing, and row 2 acts on itself.
  const places = [document.activeElement!, scroller, document.querySelector('[data-row="2"]')!];
  for (const element of places) element.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
  await vi.waitFor(() => expect(row()).toBe('Row 2'));
  expect(onLongPress.mock.calls).toEqual([[1], [2]]);
  expect(onActivate).not.toHaveBeenCalled();
});
