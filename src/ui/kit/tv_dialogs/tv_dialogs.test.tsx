/*
 * Drives the television dialogs and the two-column grid with key presses inside a rendered app and
 * checks where the focus lands and what each dialog resolves with. The dialog tests wait for the
 * first focus before they press a key, because a key goes to whatever element has the focus.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { TvFocusScope } from '../focus/tv_focus_list.tsx';
import { showTvChoiceDialog, showTvConfirmDialog } from './tv_dialogs.tsx';
import { TvOptionRow } from './tv_rows.tsx';
import { TvTwoColumnGrid } from './tv_two_column_grid.tsx';

const launch = { isTelevision: true };
const focused = () => document.activeElement?.textContent;
/**
 * Looks up the focused element again for each key, since the key before may have moved the focus.
 */
const press = (...keys: string[]) => {
  for (const key of keys) fireEvent.keyDown(document.activeElement!, { key });
};

// The columns are the current index, the option focused first and the number of ticks. Index 7 is
// clamped to the last option, "c", but equals no row's index, so nothing is ticked.
it.each([
  [1, 'b', 1],
  [7, 'c', 0],
  [-1, 'a', 0],
])('a choice that stands at %i begins with "%s"', async (currentIndex, first, marks) => {
  const { services } = await renderApp('page', { launch });
  const chosen = showTvChoiceDialog(services, {
    title: 'Quality',
    body: '',
    options: ['a', 'b', 'c'],
    currentIndex,
  });
  await waitFor(() => expect(focused()).toBe(first));
  expect(document.querySelectorAll('[role="dialog"] svg')).toHaveLength(marks);
  press('Enter');
  expect(await chosen).toBe('abc'.indexOf(first));
});

// Cancel has the focus at first, so Enter alone answers false. Escape gives false too.
it.each<[string[], boolean]>([
  [['Enter'], false],
  [['ArrowRight', 'Enter'], true],
  [['Escape'], false],
])('a question answered with %j: %s', async (keys, answer) => {
  const { services } = await renderApp('page', { launch });
  const confirmed = showTvConfirmDialog(services, { title: 'Clear?', body: '', confirmLabel: 'Clear' });
  await waitFor(() => expect(focused()).toBe('Cancel'));
  press(...keys);
  expect(await confirmed).toBe(answer);
});

function Grids() {
  return (
    <TvFocusScope>
      {['a', 'b'].map((name) => (
        <TvTwoColumnGrid key={name} columnGap={8} rowGap={8}>
          {[0, 1, 2, 3, 4].map((index) => (
            <TvOptionRow key={index} label={`${name}${index}`} />
          ))}
        </TvTwoColumnGrid>
      ))}
    </TvFocusScope>
  );
}

// Five cells leave a4 alone in the third row, with nothing to its right. From b1, going up enters
// the grid above at a0, not at the nearest cell.
it.each([
  ['a3', ['ArrowDown'], 'a4'],
  ['a4', ['ArrowDown'], 'b0'],
  ['a4', ['ArrowRight'], 'a4'],
  ['a1', ['ArrowRight'], 'a1'],
  ['a1', ['ArrowLeft'], 'a0'],
  ['b1', ['ArrowUp'], 'a0'],
])('in grids of two columns %s and %j lead to %s', async (from, keys, to) => {
  await renderApp(<Grids />, { launch });
  screen.getByRole('button', { name: from }).focus();
  press(...keys);
  expect(focused()).toBe(to);
});
