import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { backendTitle, type CuratedList } from '#features/metadata';
import { collectionTitle } from './collection_facts.ts';
import { openAllCollections } from './open_collection.tsx';

const item = (title: string, known: object = {}) =>
  backendTitle({ id: title, title, kind: 'movie', posterUrl: `${title}.jpg`, ...known });
const list = (titleEn: string, known: Partial<CuratedList> = {}): CuratedList => ({
  id: titleEn,
  title: 'En français',
  titleEn,
  source: '',
  showRanking: false,
  items: [],
  type: null,
  backdropUrl: null,
  tags: [],
  ...known,
});

it.each([
  ['fr', list('English'), 'En français'],
  ['fr', list('English', { title: '' }), 'English'],
  ['es', list('English'), 'English'],
  ['en', list(''), 'En français'],
])('names a collection in %s', (language, collection, title) => {
  expect(collectionTitle(collection, language)).toBe(title);
});

it('narrows the collections by tag and opens a title of one', async () => {
  const { services } = await renderSignedIn(<div />);
  const open = vi.spyOn(services.titleLinks, 'open').mockResolvedValue();
  const stream = { playlistId: 'other', id: '12' };
  const items = [item('Reef', { tmdbId: 9, item: stream })];
  act(
    () =>
      void openAllCollections(services, [
        list('Sea', { tags: ['Drama'], items }),
        list('Land', { tags: ['drama'] }),
      ]),
  );

  fireEvent.click(await screen.findByRole('button', { name: 'Drama' }));
  expect(screen.queryByRole('button', { name: 'Land' })).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Sea' }));
  fireEvent.click(await screen.findByRole('button', { name: /Reef/ }));
  expect(open.mock.lastCall).toMatchObject(['title', { kind: 'movie', tmdbId: 9, item: stream }]);
});

it('opens a link to a collection of the feed, and says so when there is none', async () => {
  const { services } = await renderSignedIn(<div />);
  await act(() => services.titleLinks.open('collection', { id: 'gone' }));
  await screen.findByText('This collection cannot be opened right now.');
  act(() => void services.titleLinks.open('collection', { id: 'nineties' }));
  await screen.findByRole('heading', { name: 'The nineties' });
});
