/*
 * Lets another device and a download compete for the only connection of an account. The test
 * fetches a channel straight from the provider, then asks the application for a film, which must
 * wait as `elsewhere` without ending the channel. The wait has to survive a failing provider and
 * new film ids. It ends when the channel is given up or the viewer insists.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from './testing/render_signed_in.tsx';

const SECOND_MS = 10;

it.each([
  ['that has ended', (television: AbortController) => television.abort()],
  [
    'the viewer wants it all the same',
    async () => {
      fireEvent.click(screen.getByRole('button', { name: 'Waiting' }));
      fireEvent.click(await screen.findByText('Continues when nobody is watching'));
      fireEvent.click(await screen.findByRole('button', { name: /Retry|Try again/ }));
    },
  ],
])('leaves a channel on another device its only connection, and downloads when %s', async (_, letGo) => {
  const { services, embedded, playlistId } = await renderSignedIn(<div />, {
    demo: { viewer: 'single' },
    embedded: { provider: { entries: 600, troubles: { endsOldest: true } } },
    transferSecondMs: SECOND_MS,
  });
  const { catalogue, address } = embedded.provider;
  await vi.waitFor(() => expect(services.films.items.length).toBeGreaterThan(10));

  const television = new AbortController();
  // The controller itself serves as the options of `fetch`, which reads its `signal`.
  const channel = await fetch(`${address}/live/single/single/3.ts`, television);
  let isCutOff = false;
  // An end from the provider's side resolves the pipe and counts as cut off. An abort by the test
  // rejects it and is ignored.
  const watched = channel.body!.pipeTo(new WritableStream()).then(
    () => (isCutOff = true),
    () => {},
  );

  const button = (name: string) => screen.queryByRole('button', { name });
  const films = [...catalogue.films()].filter(({ isAdult }) => !isAdult).slice(0, 10);
  // Each former page must be gone first, or its button would satisfy the wait for the next. Only
  // the last film is downloaded; merely opening the others must not cut off the channel either.
  for (const film of films) {
    act(() => services.navigator.pop());
    await vi.waitFor(() => expect(button('Download')).toBeNull());
    const item = { playlistId, id: String(catalogue.filmId(film)) };
    const link = { kind: 'movie', title: film.title.names[film.language], item } as const;
    act(() => void services.titleLinks.open('title', link));
    await vi.waitFor(() => expect(button('Download')).not.toBeNull());
  }
  fireEvent.click(button('Download')!);
  fireEvent.click(await screen.findByRole('button', { name: 'I accept' }));
  const download = () => services.downloads.downloadEntriesForUser()[0];
  await vi.waitFor(() => expect(download()?.status).toBe('elsewhere'));
  // A failed answer does not say that the connection is free, so the download must go on waiting.
  // The pause lasts 300 shortened seconds, 3 real ones.
  embedded.weather.on('/player_api.php', { status: 502 });
  await wait(300 * SECOND_MS);
  embedded.weather.clear();
  expect([isCutOff, download()?.status]).toEqual([false, 'elsewhere']);

  // After the renumbering the old id leads nowhere, so the waiting download has to take on the new
  // id of its film.
  const former = download()!.contentId;
  catalogue.renumber();
  await act(() => services.films.loadItems({ force: true }));
  expect(services.films.byId(former)).toBeNull();
  await vi.waitFor(() => expect(services.films.byId(download()!.contentId)).not.toBeNull());

  await letGo(television);
  // Settles either way: through the abort, or because the provider ends the channel when the
  // download takes the connection.
  await watched;
  await vi.waitFor(() => expect(download()?.receivedBytes).toBeGreaterThan(0));
});
