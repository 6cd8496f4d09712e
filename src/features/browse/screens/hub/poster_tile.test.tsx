/*
 * Renders two television tiles without a poster, one with a name and one without, and checks which
 * text appears.
 */
import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { TvPosterImage } from './poster_tile.tsx';

it("shows a title's name on a television's tile when there is no poster", async () => {
  const tile = (name: string | null, label: string) => (
    <TvPosterImage shown={{ name, label, posterUrl: null, backdropUrl: null }} width={140} height={210} />
  );
  await renderSignedIn(
    <>
      {tile('Lupin', 'Lupin')}
      {tile(null, 'Still looked up')}
    </>,
  );
  await screen.findByText('Lupin');
  // `queryByText` doesn't wait, so this check means something only after the named tile has
  // appeared.
  expect(screen.queryByText('Still looked up')).toBeNull();
});
