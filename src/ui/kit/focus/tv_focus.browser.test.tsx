/*
 * Checks in a real browser where the focus goes as keys are pressed and elements come, go or ask
 * for it. Each test renders a small page with services of its own, sends keys, and compares the
 * text of the active element. The real layout matters, because several cases depend on positions,
 * sizes or scrolling. Where the focus must move without a key, the tests wait just a microtask, or
 * a frame and a microtask, so the length of the wait is part of what they check.
 */
import { expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '#app/testing/render_with.tsx';
import { AppNavigator } from '../navigation/navigator.ts';
import { TvBackHandlers } from './back_handlers.ts';
import { FocusArea, TvKeyHandler } from './focus_area.tsx';
import { FocusNode } from './focus_node.ts';
import { FocusScope } from './focus_scope.tsx';
import { ListFocus } from './list_focus.ts';
import { PressGuard } from './press_guard.ts';
import { TvFocusCard } from './tv_focus_card.tsx';
import { TvFocusList, TvFocusScope } from './tv_focus_list.tsx';
import { TvFocusable } from './tv_focusable.tsx';

/**
 * A function, not a shared constant: each test gets a new navigator, back handlers and press
 * guard, so no state passes from one test to the next.
 */
const tv = () => ({
  device: { isTvDevice: true, performanceTier: 'high' },
  navigator: new AppNavigator(),
  backHandlers: new TvBackHandlers(),
  pressGuard: new PressGuard(),
});
const press = (keys: string) => userEvent.keyboard(keys);
/**
 * With nothing focused the active element is the body, whose text is that of the whole page, so a
 * lost focus fails the comparison wherever the page holds more than the expected item.
 */
const focused = () => document.activeElement?.textContent;

/**
 * Cards are keyed by name, so naming one in `removed` unmounts just that card and keeps its
 * neighbours. A count of 0 still renders a list, only without items.
 */
function Rows({ counts, removed = [] }: { counts: number[]; removed?: string[] }) {
  return (
    <FocusScope isOnTop>
      <TvFocusScope>
        {counts.map((count, section) => (
          <TvFocusList key={section} style={{ display: 'flex', gap: 20 }}>
            {Array.from({ length: count }, (_, i) => `${section}.${i}`)
              .filter((name) => !removed.includes(name))
              .map((name) => (
                <TvFocusCard key={name}>
                  <div style={{ width: 120, height: 80 }}>{name}</div>
                </TvFocusCard>
              ))}
          </TvFocusList>
        ))}
      </TvFocusScope>
    </FocusScope>
  );
}

it('walks the lists of a chain, past empty ones, to the item left before', async () => {
  await renderWith(<Rows counts={[4, 0, 0, 3]} />, tv());
  expect(focused()).toBe('0.0');
  // Two steps right reach 0.2. Down skips the empty lists 1 and 2 and enters list 3 at 3.0, and
  // the last key moves on to 3.1.
  await press('{ArrowRight}{ArrowRight}{ArrowDown}{ArrowRight}');
  expect(focused()).toBe('3.1');
  await press('{ArrowUp}');
  expect(focused()).toBe('0.2');
  // Down returns to 3.1, where that list was left. One step reaches 3.2, the last item, and the
  // two further presses stay there.
  await press('{ArrowDown}{ArrowRight}{ArrowRight}{ArrowRight}');
  expect(focused()).toBe('3.2');
});

/**
 * The lower list gets its `ListFocus` from outside, so the test can move the focus without a key.
 */
function Columns({ lower, onFocusChange }: { lower: ListFocus; onFocusChange: (index: number) => void }) {
  const column = (name: string) => [0, 1, 2].map((i) => <TvFocusable key={i}>{`${name}${i}`}</TvFocusable>);
  return (
    <FocusScope isOnTop>
      <TvFocusScope>
        <TvFocusList axis="vertical" firstIndex={1}>
          {column('upper ')}
        </TvFocusList>
        <TvFocusable>between</TvFocusable>
        <TvFocusList axis="vertical" focus={lower} onFocusChange={onFocusChange}>
          {column('lower ')}
        </TvFocusList>
      </TvFocusScope>
    </FocusScope>
  );
}

it('goes from row to row in the order of the page, and into a list that is asked for the focus', async () => {
  const lower = new ListFocus();
  const told = vi.fn();
  await renderWith(<Columns lower={lower} onFocusChange={told} />, tv());
  await press('{ArrowDown}{ArrowDown}{ArrowDown}');
  expect(focused()).toBe('between');
  // From `between` this goes to lower 0, lower 1, back to lower 0, to `between`, and into the
  // upper list at its last item, where it was left.
  await press('{ArrowDown}{ArrowDown}{ArrowUp}{ArrowUp}{ArrowUp}');
  expect(focused()).toBe('upper 2');
  // The walk has already reported items of the lower list; clearing leaves only the call caused by
  // `focusItem`.
  told.mockClear();
  lower.focusItem(1);
  expect(focused()).toBe('lower 1');
  expect(told.mock.calls).toEqual([[1]]);
});

it('gives the focus to the neighbour of what disappears, before the next picture', async () => {
  const services = tv();
  const { rerender } = await renderWith(<Rows counts={[4, 2]} />, services);
  await press('{ArrowRight}');
  expect(focused()).toBe('0.1');
  rerender(<Rows counts={[4, 2]} removed={['0.1']} />);
  // One microtask and no frame: the focus has to be repaired before the browser can paint.
  await Promise.resolve();
  expect(focused()).toBe('0.2');
});

it('turns left and right round with the text, and leaves the start of a row to what lies before it', async () => {
  const onKey = vi.fn(() => true);
  await renderWith(
    <TvKeyHandler onKey={onKey}>
      <div dir="rtl">
        <Rows counts={[3]} />
      </div>
    </TvKeyHandler>,
    tv(),
  );
  // In right-to-left text Left leads forward: two presses reach 0.2, and the third is swallowed at
  // the end of the row, so the outer handler does not see it.
  await press('{ArrowLeft}{ArrowLeft}{ArrowLeft}');
  expect(focused()).toBe('0.2');
  expect(onKey).not.toHaveBeenCalled();
  // Two presses lead back to 0.0. The third leaves at the start of the row and is the single call
  // that `onKey` gets.
  await press('{ArrowRight}{ArrowRight}{ArrowRight}');
  expect(focused()).toBe('0.0');
  expect(onKey).toHaveBeenCalledOnce();
});

// Each entry pairs the words for the test's title with a way to make a button unable to hold the
// focus. All of them can be applied twice, which the loop over all buttons below relies on.
it.each<[string, (button: HTMLButtonElement) => void]>([
  ['disabled', (button) => (button.disabled = true)],
  ['hidden', (button) => (button.hidden = true)],
  ['hidden by its style', (button) => (button.style.display = 'none')],
  ['removed', (button) => button.remove()],
])(
  'goes to the nearest neighbour of an element that is %s, and rests while there is none',
  async (_, end) => {
    const { container } = await renderWith(
      <FocusScope isOnTop>
        <button type="button">far away</button>
        <p style={{ height: 300 }} />
        <div>
          <button type="button">first</button>
          <button type="button">second</button>
        </div>
      </FocusScope>,
      tv(),
    );
    // An array taken once, so a removed button can still be reached by its index: 0 is far away, 1
    // is first, 2 is second.
    const buttons = [...container.querySelectorAll('button')];
    buttons[2]!.focus();
    end(buttons[2]!);
    await new Promise(requestAnimationFrame);
    await Promise.resolve();
    expect(focused()).toBe('first');
    for (const button of buttons) end(button);
    await new Promise(requestAnimationFrame);
    await Promise.resolve();
    // With no button left, the focus must rest on something inside the container and not fall back
    // to the body.
    expect(container.contains(document.activeElement)).toBe(true);

    // Added through the DOM, so no React render announces it.
    const late = document.createElement('button');
    late.textContent = 'late';
    container.querySelector('p')!.append(late);
    await Promise.resolve();
    expect(focused()).toBe('late');
  },
);

/**
 * A name that starts with "wanted" makes a tile ask for the focus. Keys by name keep earlier tiles
 * mounted when more arrive.
 */
const Tiles = ({ names }: { names: string[] }) => (
  <FocusScope isOnTop>
    {names.map((name) => (
      <TvFocusable key={name} autofocus={name.startsWith('wanted')}>
        {name}
      </TvFocusable>
    ))}
  </FocusScope>
);

it('gives the first focus to who asks for it, also when it comes late, but never takes it from a viewer', async () => {
  const { rerender } = await renderWith(<Tiles names={['back']} />, tv());
  expect(focused()).toBe('back');
  // `back` has the focus without having asked for it, so a late tile that asks may take it over.
  rerender(<Tiles names={['back', 'wanted']} />);
  await Promise.resolve();
  expect(focused()).toBe('wanted');
  // Now the holder has asked for it itself, and another request changes nothing.
  rerender(<Tiles names={['back', 'wanted', 'wanted too']} />);
  await Promise.resolve();
  expect(focused()).toBe('wanted');
  // A click beside everything, just when more arrives.
  await press('{ArrowLeft}');
  // No tile is active when the next one that asks arrives. The focus still has to return to
  // `wanted` and not go to the newcomer.
  (document.activeElement as HTMLElement).blur();
  rerender(<Tiles names={['back', 'wanted', 'wanted too', 'wanted as well']} />);
  await Promise.resolve();
  expect(focused()).toBe('wanted');
});

it('goes into an area that is asked for the focus, also when that scrolls', async () => {
  const area = new FocusNode();
  await renderWith(
    <FocusArea node={area} style={{ height: 40, overflow: 'auto' }}>
      <div style={{ height: 200 }}>above</div>
      <TvFocusable>inside</TvFocusable>
    </FocusArea>,
    tv(),
  );
  // `inside` starts 200 pixels down in an area 40 high, so it is out of view when the area is
  // asked. The next line expects the focus at once, without waiting.
  area.requestFocus();
  expect(focused()).toBe('inside');
});

it('stays in its row with Left and Right, also where the nearest element is a little lower', async () => {
  const at = (left: number, top: number) =>
    ({ position: 'absolute', left, top, width: 120, height: 50 }) as const;
  await renderWith(
    <FocusScope isOnTop>
      <button type="button" style={at(0, 0)}>
        watch
      </button>
      <button type="button" style={at(500, 20)}>
        beside
      </button>
      <button type="button" style={at(300, 60)}>
        below
      </button>
    </FocusScope>,
    tv(),
  );
  // `below` is closer, 180 pixels to the right against 380, but it starts at 60, under the bottom
  // edge of `watch` at 50. `beside` spans 20 to 70 and shares that row. The second press finds
  // nothing further right.
  await press('{ArrowRight}{ArrowRight}');
  expect(focused()).toBe('beside');
  // The final Left must not end on `watch`, which shares no height with `below`.
  await press('{ArrowDown}{ArrowRight}{ArrowLeft}');
  expect(focused()).toBe('below');
});

it('leads from a wide field to the first tile below it', async () => {
  await renderWith(
    <FocusScope isOnTop>
      <input style={{ display: 'block', width: 480 }} />
      {['first', 'second', 'third'].map((name) => (
        <button key={name} type="button" style={{ width: 220, height: 100 }}>
          {name}
        </button>
      ))}
    </FocusScope>,
    tv(),
  );
  // The middle of the field, at about 240, lies beyond the right edge of the 220 wide first tile,
  // yet that tile is expected.
  await press('{ArrowDown}');
  expect(focused()).toBe('first');
});

it('leads from column to column with Left and Right only, to where each was left', async () => {
  const column = (name: string, count: number) => (
    <div data-focus-column style={{ width: 200 }}>
      <TvFocusScope>
        <TvFocusList axis="vertical">
          {Array.from({ length: count }, (_, i) => (
            <TvFocusable key={i}>{`${name} ${i}`}</TvFocusable>
          ))}
        </TvFocusList>
      </TvFocusScope>
    </div>
  );
  await renderWith(
    <FocusScope isOnTop>
      <TvFocusScope>
        <TvFocusable>above</TvFocusable>
        <div style={{ display: 'flex' }}>
          {column('day', 2)}
          {column('row', 9)}
          <FocusArea isColumn style={{ width: 200 }}>
            <p style={{ height: 300 }} />
            <TvFocusable>far below</TvFocusable>
          </FocusArea>
        </div>
      </TvFocusScope>
    </FocusScope>,
    tv(),
  );
  const walk = async (keys: string) => {
    await press(keys);
    return focused();
  };
  // The days end at 1, so the surplus Down presses stay there and do not slip into another column.
  expect(await walk('{ArrowDown}{ArrowLeft}{ArrowDown}{ArrowDown}{ArrowDown}')).toBe('day 1');
  expect(await walk('{ArrowRight}{ArrowDown}{ArrowDown}')).toBe('row 2');
  // The only element of that column is 300 pixels down, and Right still finds it.
  expect(await walk('{ArrowRight}')).toBe('far below');
  expect(await walk('{ArrowLeft}')).toBe('row 2');
  expect(await walk('{ArrowLeft}')).toBe('day 1');
  // Right returns to row 2; two steps up reach row 0, and the third leaves the columns at the top.
  expect(await walk('{ArrowRight}{ArrowUp}{ArrowUp}{ArrowUp}')).toBe('above');
});

it('a page of rows stands still when its last row gets another Down', async () => {
  const { container } = await renderWith(
    <FocusScope isOnTop>
      <div style={{ height: 300, overflow: 'auto' }}>
        <div data-rows>
          <TvFocusable>row</TvFocusable>
        </div>
        <div style={{ height: 900 }} />
      </div>
    </FocusScope>,
    tv(),
  );
  const page = container.querySelector('[data-rows]')!.parentElement!;
  await press('{ArrowDown}');
  // Gives a scroll, even an animated one, time to show. Checked at once, the position could still
  // be 0. The filler of 900 in a box of 300 makes scrolling possible.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(page.scrollTop).toBe(0);
});
