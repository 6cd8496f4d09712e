/*
 * Checks both ends of a screen's life: `isMounted()` is true by the time layout effects run, and
 * false after the unmount.
 */
import { renderHook } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { expect, it, vi } from 'vitest';
import { useScreen } from './screen_context.ts';
import { ServicesProvider } from './services_context.ts';

it('counts a screen as there as soon as it is drawn, until it has gone', () => {
  const onDrawn = vi.fn();
  const { result, unmount } = renderHook(
    () => {
      const screen = useScreen();
      // Layout effects run before the passive effect in `useScreen`, so this sees the initial
      // value of its ref.
      useLayoutEffect(() => onDrawn(screen.isMounted()), [screen]);
      return screen;
    },
    { wrapper: ({ children }) => <ServicesProvider value={{}}>{children}</ServicesProvider> },
  );
  unmount();
  expect([onDrawn.mock.calls, result.current.isMounted()]).toEqual([[[true]], false]);
});
