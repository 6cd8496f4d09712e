/*
 * Checks the replays sheet for a page without a channel.
 */
import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { ReplaysSheet } from './controls_sheets.tsx';

it('has no replays for a demo channel, and does not wait for any', async () => {
  // liveTv is empty on purpose: asking it for a list would throw, so the text can appear only if
  // the sheet skips that call.
  const page = { view: { channel: null }, services: { liveTv: {} } } as unknown as PlayerScreenState;
  await renderApp(<ReplaysSheet page={page} />);
  await screen.findByText('This channel has nothing to watch again.');
  expect(screen.queryByLabelText('Loading…')).toBeNull();
});
