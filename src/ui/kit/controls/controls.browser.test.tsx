import { screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '#app/testing/render_with.tsx';
import { TvBackHandlers } from '../focus/back_handlers.ts';
import { FocusScope } from '../focus/focus_scope.tsx';
import type { PressGuard } from '../focus/press_guard.ts';
import { AppNavigator } from '../navigation/navigator.ts';
import { ActionButton } from './action_button.tsx';
import { SegmentedControl, SwitchRow, ValueSlider } from './choices.tsx';

const SIZES = ['small', 'large'].map((value) => ({ value, label: value }));

function Settings() {
  const [isOn, setIsOn] = useState(false);
  const [size, setSize] = useState('small');
  const [volume, setVolume] = useState(0.5);
  return (
    <FocusScope isOnTop>
      <SwitchRow label="subtitles" value={isOn} onChange={setIsOn} />
      <SegmentedControl label="size" options={SIZES} value={size} onChange={setSize} />
      <ValueSlider label="volume" value={volume} step={0.1} onChange={setVolume} />
      <ActionButton label="save" busy onPress={() => setVolume(0)} />
      <output>{`${isOn} ${size} ${Math.round(volume * 100)}`}</output>
    </FocusScope>
  );
}

it.each([true, false])('are set by keys and by touch (television: %s)', async (isTvDevice) => {
  await renderWith(<Settings />, {
    device: { isTvDevice, performanceTier: 'high' },
    navigator: new AppNavigator(),
    backHandlers: new TvBackHandlers(),
    // The real guard would drop presses this fast as accidental double presses.
    pressGuard: { accept: () => true } satisfies Pick<PressGuard, 'accept'>,
  });
  const told = screen.getByRole('status');
  if (isTvDevice) {
    await userEvent.keyboard('{Enter}{ArrowDown}{ArrowRight}{Enter}');
    expect(told.textContent).toBe('true large 50');
    await userEvent.keyboard('{ArrowDown}{ArrowLeft}{ArrowLeft}{ArrowRight}{ArrowDown}{Enter}');
    expect(document.activeElement?.textContent).toBe('save');
  } else {
    await userEvent.click(screen.getByRole('button', { name: 'subtitles' }));
    await userEvent.click(screen.getByRole('button', { name: 'large' }));
    await userEvent.click(screen.getByRole('slider'), { position: { x: 1, y: 10 } });
    expect(told.textContent).toBe('true large 0');
  }
  expect(screen.getByRole('button', { name: 'subtitles' })).toHaveProperty('ariaPressed', 'true');
  if (isTvDevice) expect(told.textContent).toBe('true large 40');
});
