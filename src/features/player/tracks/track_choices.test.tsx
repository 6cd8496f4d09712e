/*
 * Follows the audio choices through the gap in which a channel is opened again and has no tracks.
 * The test plays the part of the player and reads the labels and the mark from the hook.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { Track } from '#platform/contract.ts';
import { openTestPage } from '../testing/test_page.ts';
import { useAudioChoices } from './track_choices.ts';

it('keeps the list while a channel is opened again for another sound', async () => {
  const { page, players } = await openTestPage({ launch: { kind: 'channel' } });
  const tracks = ['eng', 'fra'].map(
    (language, at) => ({ kind: 'audio', id: `${at + 1}`, language }) as Track,
  );
  const plays = (audio: string) => {
    players.tell({ kind: 'track', audio, subtitle: null, video: null }, { kind: 'tracks', tracks });
    players.tellPlaying();
  };
  plays('1');
  const { result } = renderHook(() => useAudioChoices(page));
  const shown = () => result.current.map(({ label, isChosen }) => (isChosen ? `✓ ${label}` : label));
  expect(shown()).toEqual(['✓ English', 'Français']);
  act(() => {
    result.current[1]!.choose();
    // Buffering is told first, because only then does `useTracks` keep the last list when an empty
    // one follows.
    players.tell(
      { kind: 'buffering', value: true },
      { kind: 'track', audio: null, subtitle: null, video: null },
      { kind: 'tracks', tracks: [] },
    );
  });
  // No track is selected now, so the mark rests on the id that `choose` has remembered.
  expect(shown()).toEqual(['English', '✓ Français']);
  act(() => plays('2'));
  expect(shown()).toEqual(['English', '✓ Français']);
});
