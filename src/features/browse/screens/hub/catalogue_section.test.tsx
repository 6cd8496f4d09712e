/*
 * Checks a row of posters and a hero's buttons inside the signed-in app, with a film from the
 * local services. The film stands in the row twice, once with a rating and once as a new episode,
 * so one render covers both badges. The card, "See all" and the button that saves are then clicked
 * in turn.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { titleById } from '#local-services/world.ts';
import { listedEntry } from '../../hub_data/hub_entries.ts';
import { CatalogueSection } from './catalogue_section.tsx';
import { HeroActionButtons } from './hero_pieces.tsx';

it('opens titles and the platform from a row, and saves the one in front for later', async () => {
  // jsdom has no layout, and a virtual list renders only what fits.
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(1000);
  const { services } = await renderSignedIn();
  // The films may arrive after rendering, so this waits for the first that has a `tmdbId`, which
  // `titleById` needs further down.
  const item = await vi.waitUntil(() => services.films.items.find(({ tmdbId }) => tmdbId));
  const entry = { ...listedEntry(item, 'prime'), rating: 7 };
  const actions = {
    openTitle: vi.fn(),
    resumeItem: vi.fn(),
    openPlatform: vi.fn(),
    openCategory: vi.fn(),
    openMyList: vi.fn(),
    openAll: vi.fn(),
  };
  // Both entries have a rating of 7, yet the second must show the new episode badge and no rating.
  const entries = [entry, { ...entry, isNewEpisode: true }];
  void services.navigator.push(
    <>
      <CatalogueSection
        row={{ id: 'bestOf', kind: 'posters', platform: 'prime', entries }}
        kind="movie"
        actions={actions}
      />
      <HeroActionButtons entry={entry} actions={actions} height={40} fontSize={15} />
    </>,
    fadeInRoute,
  );
  const { names } = titleById('movie', item.tmdbId!)!;
  const cards = await screen.findAllByRole('button', { name: names.en });
  expect(cards.map(({ textContent }) => textContent)).toEqual([`7.0${names.en}`, `New episode${names.en}`]);
  fireEvent.click(cards[0]!);
  fireEvent.click(screen.getByRole('button', { name: 'See all' }));
  // The callback gets the catalogue item itself, not the hub entry that was built around it.
  expect(actions.openTitle).toHaveBeenCalledWith(item);
  expect(actions.openPlatform).toHaveBeenCalledWith('prime');

  fireEvent.click(screen.getByRole('button', { name: 'Watch later' }));
  await screen.findByRole('button', { name: 'Saved' });
});
