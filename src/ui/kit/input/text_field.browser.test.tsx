/*
 * Runs the television text fields in a real browser, with key presses and events instead of calls
 * into the components. The first test walks through a form of two fields and checks after each
 * stage where the focus is, whether the keyboard is open and what was typed. The second checks
 * which elements leave the browser's context menu alone.
 */
import { useState } from 'react';
import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '#app/testing/render_with.tsx';
import { TvBackHandlers } from '../focus/back_handlers.ts';
import { FocusScope } from '../focus/focus_scope.tsx';
import { PressGuard } from '../focus/press_guard.ts';
import { AppNavigator } from '../navigation/navigator.ts';
import { LabeledTextInput } from './labeled_text_input.tsx';
import { TvTextInput } from './tv_text_input.tsx';

/**
 * Neither field has `onSubmitted`, so the submit key of the first one falls back to moving the
 * focus down.
 */
function Form() {
  const [name, setName] = useState('');
  const [city, setCity] = useState('');
  return (
    <FocusScope isOnTop>
      <LabeledTextInput
        value={name}
        onChange={setName}
        label="Name"
        leadingIcon="person"
        keyboardAction="next"
      />
      <LabeledTextInput
        value={city}
        onChange={setCity}
        label="City"
        leadingIcon="home"
        keyboardAction="done"
      />
    </FocusScope>
  );
}

it('a form is filled in with arrows and OK alone, one field after the other', async () => {
  await renderWith(<Form />, {
    device: { isTvDevice: true, performanceTier: 'high' },
    navigator: new AppNavigator(),
    backHandlers: new TvBackHandlers(),
    pressGuard: new PressGuard(),
  });
  const press = (keys: string) => userEvent.keyboard(keys);
  // Read anew at each call, because the focus changes during the test.
  const focused = () => document.activeElement as HTMLInputElement;
  const keyboard = () => document.querySelector('[data-keyboard]');
  expect(focused().ariaLabel).toBe('Name');
  // "q", then down and round the last row to its last key
  await press('{Enter}{Enter}{ArrowDown}{ArrowDown}{ArrowDown}{ArrowLeft}{Enter}');
  // The letters page has the digits in row 0 and "q" in row 1, so three steps down end in row 4,
  // at its first key. Left wraps round to the submit key, which closes the keyboard and moves on
  // to the next field.
  expect(keyboard()).toBeNull();
  expect(focused().ariaLabel).toBe('City');
  expect(document.querySelector('input')!.value).toBe('q');

  // The first press opens the keyboard and the second types "q". Typing a letter must not close
  // it.
  await press('{Enter}{Enter}');
  expect(keyboard()).not.toBeNull();
  await press('{Escape}');
  expect(keyboard()).toBeNull();
  // Back closes just the keyboard: the focus and the typed text stay.
  expect([focused().ariaLabel, focused().value]).toEqual(['City', 'q']);
});

it("a television's field keeps the browser's menu, which can paste", async () => {
  const { container } = await renderWith(
    <FocusScope isOnTop>
      <TvTextInput
        value=""
        onChange={() => {}}
        onLeave={() => {}}
        hint="Film"
        height={60}
        fontSize={20}
        mode="search"
      />
    </FocusScope>,
    { device: { isTvDevice: true, performanceTier: 'high' }, pressGuard: new PressGuard() },
  );
  const showsMenu = (name: string) =>
    container
      .querySelector(name)!
      .dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
  // `dispatchEvent` returns false if a handler prevented the default, so true means that the menu
  // would appear. This works only because the event is cancelable.
  expect([showsMenu('input'), showsMenu('[role=button]')]).toEqual([true, false]);
});
