/*
 * Checks on both sides of the 600-pixel boundary which frame `showAdaptiveSheet` picks. The
 * content closes its route with the context value it sees, so the awaited answer tells whether it
 * stood in a dialog.
 */
import { screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { useRoute } from '../navigation/route_context.ts';
import { showAdaptiveSheet, useIsInsideAppSheet } from './show_adaptive_sheet.tsx';

function Content() {
  const { close } = useRoute();
  const isInside = useIsInsideAppSheet();
  return (
    <button type="button" onClick={() => close(isInside)}>
      choose
    </button>
  );
}

it.each([
  [599, false],
  [600, true],
])('in a window %i wide the content stands in a dialog: %s', async (width, isDialog) => {
  // Must come before the call, which reads `innerWidth` once when it opens.
  vi.stubGlobal('innerWidth', width);
  const { services } = await renderApp('page');
  const answer = showAdaptiveSheet<boolean>(services, <Content />);
  (await screen.findByRole('button', { name: 'choose' })).click();
  expect(await answer).toBe(isDialog);
});
