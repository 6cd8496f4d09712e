import { expect, it } from 'vitest';
import {
  foldedTitleKey,
  foldToAscii,
  indexKeysOf,
  isSameName,
  isSavedTitle,
  listedNameKeys,
  titleMatchKey,
} from './title_keys.ts';
import { shownTitle } from './title_names.ts';

it.each([
  ['Ça va… l’Œuvre', "Ca va... l'OEuvre"],
  ['Straße\u00a0 9', 'Strasse 9'],
  ['Þór–Ødegård “İı”', 'Thor-Odegard "Ii"'],
  ['🎬🍿', null],
])('writes "%s" in ASCII', (text, ascii) => expect(foldToAscii(text)).toBe(ascii));

it.each([
  // name, match key, folded key, display title
  ['|FR| Le Parrain II (1972) [4K]', 'parrain 2', 'le parrain ii', 'Le Parrain II'],
  [
    'Spider-Man: No Way Home 2021 MULTI 1080p',
    'spider man no way home',
    'spider man no way home',
    'Spider-Man: No Way Home',
  ],
  ['| Inception', 'inception', 'inception', 'Inception'],
  ['Rocky V', 'rocky 5', 'rocky v', 'Rocky V'],
  ["L'Odyssée", 'odyssee', 'l odyssee', "L'Odyssée"],
  ['FR - Inception (2010) | 2010 4K', 'inception', 'inception', 'Inception'],
  ['|FR| Inception (2010) [4K]', 'inception', 'inception', 'Inception'],
  ['FR - Inception 4K HDR', 'inception', 'inception', 'Inception'],
  ['Cœur de Smørrebrød - 2019', 'coeur smorrebrod', 'coeur de smorrebrod', 'Cœur de Smørrebrød'],
  ['Брат 2', 'брат 2', 'брат 2', 'Брат 2'],
  ['RU - Брат 2', 'брат 2', 'брат 2', 'Брат 2'],
  ['AR | منارة', 'مناره', 'مناره', 'منارة'],
  ['It (2017)', 'it', 'it', 'It'],
  ['The (2019)', '', 'the', 'The'],
  ['S.W.A.T.', 'swat', 'swat', 'S.W.A.T.'],
  ['Dune: Part Two', 'dune part 2', 'dune part two', 'Dune: Part Two'],
  ['Alien³', 'alien 3', 'alien 3', 'Alien³'],
  // What else brackets hold
  [
    'DE - How to Sell Drugs Online (Fast) (2019) FHD',
    'how to sell drugs online',
    'how to sell drugs online',
    'How to Sell Drugs Online (Fast)',
  ],
  [
    'Kevin (Probably) Saves the World HD',
    'kevin probably saves world',
    'kevin probably saves the world',
    'Kevin (Probably) Saves the World',
  ],
  ['Vaiana (Nordic Subs)', 'vaiana', 'vaiana', 'Vaiana'],
  ['Chernobyl (Mini Series) (Thai)', 'chernobyl', 'chernobyl', 'Chernobyl'],
  ['Greek (2007) HD', 'greek', 'greek', 'Greek'],
  // Words that are marks elsewhere
  ['SD Gundam World (2021)', 'sd gundam world', 'sd gundam world', 'SD Gundam World'],
  ['Invasion U.S.A. (1985)', 'invasion usa', 'invasion usa', 'Invasion U.S.A.'],
  ['EN - IT: Welcome to Derry', 'it welcome to derry', 'it welcome to derry', 'IT: Welcome to Derry'],
  ['Super Mario Bros.', 'super mario bros', 'super mario bros', 'Super Mario Bros.'],
  ['Breaking Bad (2008) (US)', 'breaking bad', 'breaking bad', 'Breaking Bad'],
  // Seasons that are listed as series of their own
  ['FR - Naruto Saison 2 (2003) VF', 'naruto', 'naruto', 'Naruto S02'],
  ['Naruto (Season 2)', 'naruto', 'naruto', 'Naruto S02'],
  ['Daredevil (2015) : Season # 2', 'daredevil', 'daredevil', 'Daredevil S02'],
  ['Dark 2ª Temporada', 'dark', 'dark', 'Dark S02'],
  ['Dark (2 сезон)', 'dark', 'dark', 'Dark S02'],
  ['Dark 2nd Season', 'dark', 'dark', 'Dark S02'],
  ['NL - Dark Seizoen 2', 'dark', 'dark', 'Dark S02'],
  ['Dark Season 1-3', 'dark', 'dark', 'Dark'],
  ['The 4 Seasons', '4 seasons', 'the 4 seasons', 'The 4 Seasons'],
  ['Money Heist (La Casa de Papel) S02', 'money heist', 'money heist', 'Money Heist (La Casa de Papel) S02'],
  ['Open Season 2 (2008)', 'open season 2', 'open season 2', 'Open Season 2'],
])('reads the title of "%s"', (name, matchKey, foldedKey, title) => {
  expect([titleMatchKey(name), foldedTitleKey(name), shownTitle(name)]).toEqual([matchKey, foldedKey, title]);
});

it.each([
  ['FR - Inception 4K HDR', 'Inception'],
  ['|EN| Dune | VOSTFR - 1080p', 'Dune'],
  ['FR - Dune - 2021 MULTI', 'Dune'],
  ['Blade Runner 2049', 'Blade Runner 2049'],
  ['4K', '4K'],
  ['[4K]', '[4K]'],
])('shows a version named "%s" as "%s"', (name, title) => expect(shownTitle(name)).toBe(title));

it.each([
  ['The Dune (2021)', 'Dune FHD', true],
  ['The', 'THE [4K]', true], // articles alone leave the loose key empty
  ['Ultra Violet', 'Ultraviolet', true],
  ['!', '!', false],
  // Called alike, but not the same
  ['Dune (1984)', 'Dune (2021) HD', false],
  ['Matrix (Reloaded)', 'Matrix (Revolutions)', false],
  ['The Office (US)', 'The Office (UK)', false],
  ['Naruto S01', 'Naruto S02', false],
  ['Amélie (Le fabuleux destin)', "Amélie (Le Fabuleux Destin d'Amélie Poulain)", true],
])('compares "%s" with "%s"', (a, b, same) => expect(isSameName(a, b)).toBe(same));

it.each([
  // Names that earlier versions saved
  ['The Dispatch', 'The French Dispatch', true],
  ['Violet', 'Ultra Violet', true],
  ['Days of Summer', '(500) Days of Summer', true],
  ['D+ - Encanto', 'Encanto', true],
  ['Dune.Part.Two.2024.BluRay.x264', 'Dune Part Two', true],
  ['Kiss', 'French Toast', false],
  ['4K', 'HD', false],
])('takes the saved name "%s" for "%s": %s', (saved, title, isSame) =>
  expect(isSavedTitle(saved, title)).toBe(isSame),
);

it('finds a title by its whole name, its main title and with what stands in brackets', () => {
  expect(indexKeysOf(['Le Parrain: Partie II', '|FR| Matrix (Reloaded)'])).toEqual({
    keys: ['parrainpart2', 'matrix'],
    mainKeys: ['parrain', ''],
    wholeKeys: ['', 'matrixreloaded'],
  });
});

it.each([
  [true, 'FR - Heat (1995)', 'DE - Heat HD'],
  [true, 'EN - The Avengers (2012)', 'FR - Avengers (2012)'],
  [true, 'Rocky V (1990)', 'Rocky 5 (1990)'],
  [true, 'John Wick: Chapter 4 (2023)', 'FR - John Wick : Chapitre 4 (2023)'],
  [true, 'Dune: Part Two (2024)', 'FR - Dune : Deuxième partie (2024)'],
  [false, 'Che: Part One (2008)', 'FR - Che : 2ème partie (2008)'],
  [false, 'Chapter 4 (2020)', 'Episode 4 (2020)'],
  [false, 'Batman', 'The Batman'],
  [false, 'Matrix (Reloaded)', 'Matrix'],
  [false, 'The Office (US)', 'The Office (UK)'],
  [false, 'Naruto S01', 'Naruto S02'],
])('lists without ids name one title: %s, "%s" and "%s"', (isOne, a, b) => {
  const keys = listedNameKeys(a);
  expect(listedNameKeys(b).some((key) => keys.includes(key))).toBe(isOne);
});
