import { expect, it } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { series } from '#local-services/world.ts';

it('gets the segments of demo episodes, and asks again only after a failure', async () => {
  const { services, weather } = await renderSignedIn('');
  const kindsOf = async (tmdbId: number) =>
    (await services.introSegments.fetchIntroSegments(tmdbId, 1, 2)).map(({ kind }) => kind);
  const { tmdbId } = series(2);
  weather.on('/intro-segments', { status: 404, times: 1 });
  expect(await kindsOf(tmdbId)).toEqual([]);
  expect(await kindsOf(tmdbId)).toEqual(['intro', 'recap', 'outro']);
  expect(await kindsOf(1396)).toEqual([]);
  weather.on('/intro-segments', { status: 404 });
  expect(await kindsOf(tmdbId)).toHaveLength(3);
});
