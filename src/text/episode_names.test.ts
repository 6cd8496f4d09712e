import { expect, it } from 'vitest';
import { episodeTitle, findEpisodeMark } from './episode_names.ts';

it.each([
  ['FR - Breaking Bad (2008) - S01E01', ''],
  ['Breaking.Bad.S01E01.MULTi.1080p', ''],
  ['EN| Breaking Bad S01 E01 Pilot', 'Pilot'],
  ['Breaking Bad 1x01 Pilot', 'Pilot'],
  ['Breaking Bad - S01E02 - Cat in the Bag... 1080p', 'Cat in the Bag...'],
  ['S01E01 FRENCH', ''],
  ['Breaking Bad (US) S01E01E02', ''],
  ['Breaking Bad - S01E01 - Pilot (Part 1)', 'Pilot (Part 1)'],
  ['Breaking Bad Saison 1 Episode 3', ''],
  ['Episode 3', ''],
  ['Breaking Bad: Pilot', 'Pilot'],
  ['Breaking Bad', ''],
  ['Breaking Badly', 'Breaking Badly'],
  ['Pilot', 'Pilot'],
  ['The French Connection', 'The French Connection'],
  ['[HD]', ''],
  ['1x2-LEG Animals', 'Animals'],
  ['odcinek 2 (Wybór Zawodu) Lektor PL HD720', 'Wybór Zawodu'],
  ['Breaking Bad (The Remake) S01E02 HD', ''],
])('calls the episode "%s" "%s"', (name, title) => expect(episodeTitle(name, 'Breaking Bad')).toBe(title));

it.each([
  ['Narcos Season 2 Episode 4', 2, 4],
  ['Кухня 1 сезон 5 серия', 1, 5],
  ['باب الحارة الحلقة 1', null, 1],
  ['باب الحارة الموسم 3 الحلقة 12', 3, 12],
  ['La casa de papel Temporada 1 Capítulo 2', 1, 2],
  ['Dark S1 Ep 03', 1, 3],
  ['La casa de papel T01E03', 1, 3],
  ['Kurtlar Vadisi 12. Bölüm', null, 12],
  ['Daredevil (2015) : Season # 2 : Episode # 12', 2, 12],
  ['TEMP 1 CAP 8', 1, 8],
  ['La Reina del Flow T1 CAP 8', 1, 8],
  ['Dark 2ª Temporada Ep 03', 2, 3],
  ['One Piece E1015', null, 1015],
])('finds season and episode in "%s"', (name, season, episode) =>
  expect(findEpisodeMark(name)).toMatchObject({ season, episode }),
);

it.each(['Apollo 13', 'Room 104', 'Ocean’s 8'])('finds no episode in "%s"', (name) =>
  expect(findEpisodeMark(name)).toBe(null),
);
