/*
 * Checks that the demo provider agrees with itself: media files with the running times in the
 * catalogue, episode lists with the film data routes, and casts with the years of their titles.
 * One provider with 6000 entries is started before the tests, shared by them and closed
 * afterwards. The tests read its catalogue directly and, for files and episodes, compare it with
 * what is answered over HTTP.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Provider, startProvider } from './provider/index.ts';
import { titleRoutes } from './titles/routes.ts';
import { birthdayOf, castOf } from './world.ts';

let provider: Provider;
beforeAll(async () => {
  provider = await startProvider({ entries: 6000, pictures: () => 'http://pictures.example' });
});
afterAll(() => provider.close());

const account = 'username=demo&password=demo';

/** As the head of the file says. */
async function secondsOf(path: string) {
  const file = await fetch(`${provider.address}/${path}`, { headers: { Range: 'bytes=0-999' } });
  const head = Buffer.from(await file.arrayBuffer());
  // In a version 0 `mvhd` box the duration lies 20 bytes after the start of the name: 4 each for
  // name, version with flags, two times and time scale. Dividing by 1000 expects a scale of 1000 a
  // second.
  if (path.endsWith('.mp4')) return head.readUInt32BE(head.indexOf('mvhd') + 20) / 1000;
  // In the other files, 0x4489 marks Matroska's Duration. Adding 10 skips the two bytes of the
  // mark and a size written in eight.
  return head.readDoubleBE(head.indexOf(Buffer.of(0x44, 0x89)) + 10) / 1000;
}

it('has films that last as long as they say, of each kind of file', async () => {
  const { catalogue } = provider;
  const kinds = new Map(
    Array.from(catalogue.films(), (film) => [`${film.container} ${film.quality}`, film] as const),
  );
  expect(kinds.size).toBe(8);
  for (const film of kinds.values()) {
    const seconds = await secondsOf(`movie/demo/demo/${catalogue.filmId(film)}.${film.container}`);
    const late = seconds - film.title.runtimeMinutes * 60;
    expect(late).toBeGreaterThanOrEqual(0);
    expect(late).toBeLessThan(2);
  }
});

it('lists episodes from the day on which they air, and dates them like the film data', async () => {
  const today = new Date().toISOString();
  const titles = titleRoutes('key');
  let isAnyToCome = false;
  for (const entry of provider.catalogue.series()) {
    const { title } = entry;
    const id = provider.catalogue.seriesId(entry);
    const answer = await fetch(
      `${provider.address}/player_api.php?${account}&action=get_series_info&series_id=${id}`,
    );
    const { episodes } = (await answer.json()) as { episodes: Record<string, Row[]> };
    const pictures = new Set<string>();
    let count = 0;
    for (const { season, info } of Object.values(episodes).flat()) {
      count++;
      pictures.add(info.movie_image);
      // Comparing text is enough: a plain date is the beginning of the same day's timestamp and
      // sorts before it, so today's episodes pass.
      expect(info.releasedate <= today, `${title.names.en}, season ${season}`).toBe(true);
    }
    expect(pictures.size).toBe(count);
    const known: string[] = [];
    for (const season of title.seasons.keys()) {
      const about = await titles.request(`/tv/${title.tmdbId}/season/${season + 1}?api_key=key`);
      const rows = ((await about.json()) as { episodes: { air_date: string }[] }).episodes;
      known.push(...rows.map((row) => row.air_date));
    }
    const dates = Object.values(episodes).flatMap((rows) => rows.map(({ info }) => info.releasedate));
    expect(dates).toEqual(known.filter((date) => date <= today));
    isAnyToCome ||= known.length > dates.length;
  }
  // If no episode were still to come, the filter above would have dropped nothing and proved
  // nothing.
  expect(isAnyToCome).toBe(true);
});

interface Row {
  season: number;
  info: { releasedate: string; movie_image: string };
}

it('shows nobody on screen before they are 16 or when they are very old', () => {
  const birthdays = new Map<number, string>();
  const { catalogue } = provider;
  for (const { title } of [...catalogue.films(), ...catalogue.series()]) {
    for (const { person } of castOf(title)) {
      const birthday = birthdays.get(person.index) ?? birthdayOf(person);
      birthdays.set(person.index, birthday);
      // The difference in years can be one more than the age: someone born in December 2000 is 16
      // for most of 2017, yet this gives 17. Hence 16 itself fails.
      const age = title.year - Number(birthday.slice(0, 4));
      if (age <= 16 || age > 65) expect.fail(`${person.name} in ${title.names.en} at ${age}`);
    }
  }
  expect(birthdays.size).toBeGreaterThan(1000);
});
