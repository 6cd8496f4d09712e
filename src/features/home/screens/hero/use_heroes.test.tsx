/*
 * Checks which titles the hero keeps once the viewer has begun some of them. A small component
 * prints the titles that the hook returns, and the test saves progress for one film after the
 * other and reads the text again. With both begun, both come back.
 */
import { act, screen } from '@testing-library/react';
import { useMemo } from 'react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { useCatalogue } from '#features/catalogue';
import { backendTitle, type HeroItem } from '#features/metadata';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Film } from '#provider/catalogue/records.ts';
import { useHeroes } from './use_heroes.ts';

const heroOf = ({ id, name, tmdbId }: Film): HeroItem => ({
  ...backendTitle({ id: String(id), kind: 'movie', title: name, tmdbId }),
  tagline: null,
  logoUrl: null,
  accentColor: null,
  runtimeMinutes: null,
  seasons: null,
  personalized: false,
  themeLabel: null,
});
/**
 * Two films suffice: one begun leaves one, and two begun leave none. The component and the test
 * share this choice, so they speak of the same films.
 */
const offered = (films: readonly Film[]) =>
  films.filter(({ isAdult, tmdbId }) => !isAdult && tmdbId).slice(0, 2);

function Names() {
  const films = useNotifier(useCatalogue().films, ({ items }) => items);
  // Memoised so that the hook gets the same list until the films change.
  const heroes = useHeroes(useMemo(() => offered(films).map(heroOf), [films]));
  return <output>{heroes.map(({ title }) => title).join(' | ')}</output>;
}

it('leaves a film that is begun to the row below, unless no hero would be left', async () => {
  const { services, call, playlistId } = await renderSignedIn(<Names />);
  const { films, watchProgress } = services;
  // Before the films have loaded there would be nothing to take the two from.
  await vi.waitFor(() => expect(films.isLoaded).toBe(true));
  const [first, second] = offered(films.items) as [Film, Film];
  // An output element has the role status.
  const shown = () => screen.getByRole('status').textContent;
  const begin = async ({ id, name, tmdbId }: Film) => {
    // 100 of 600 seconds is a sixth of the film, so it is begun but far from its end.
    const times = { positionMs: 100_000, durationMs: 600_000 };
    await call('PUT /watch-progress', {
      streamId: id,
      tmdbId,
      playlistId,
      mediaType: 'movie',
      title: name,
      ...times,
    });
    // Inside act, so that the new progress is rendered before the next expectation reads the text.
    await act(() => watchProgress.loadContinueWatching({ force: true }));
  };
  await vi.waitFor(() => expect(shown()).toBe(`${first.name} | ${second.name}`));
  await begin(first);
  expect(shown()).toBe(second.name);
  await begin(second);
  expect(shown()).toBe(`${first.name} | ${second.name}`);
});
