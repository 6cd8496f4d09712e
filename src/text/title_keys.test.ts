import { expect, it } from 'vitest';
import {
  cleanDisplayTitle,
  foldedTitleKey,
  foldToAscii,
  isSameTitle,
  splitLeadingTags,
  titleMatchKey,
  versionDisplayTitle,
} from './title_keys.ts';

it.each([
  ['Ça va… l’Œuvre', "Ca va... l'OEuvre"],
  ['Straße\u00a0 9', 'Strasse 9'],
  ['Þór–Ødegård “İı”', 'Thor-Odegard "Ii"'],
  ['🎬🍿', null],
])('writes "%s" in ASCII', (text, ascii) => expect(foldToAscii(text)).toBe(ascii));

it.each([
  ['|FR|VOSTFR|HD| Title', ' Title', 'FR VOSTFR HD'],
  ['|Dolby Vision|H.D||Title', 'Title', 'Dolby Vision H.D'],
  ['|FR|Marvel|Title', 'Marvel|Title', 'FR'],
  ['|Marvel| Iron Man', '|Marvel| Iron Man', ''], // a long word that is no tag
  ['|FR HD UHD 4K 3D| Title', '|FR HD UHD 4K 3D| Title', ''], // too long for a tag
  ['|★| Title', '|★| Title', ''],
])('splits the tags off "%s"', (name, rest, tags) => expect(splitLeadingTags(name)).toEqual({ rest, tags }));

it.each([
  // name, match key, folded key, display title
  ['|FR| Le Parrain II (1972) [4K]', 'parrain 2', 'le parrain ii', 'Le Parrain II'],
  [
    'Spider-Man: No Way Home 2021 MULTI 1080p',
    'spider man no way home',
    'spider man no way home 2021 multi 1080p',
    'Spider-Man: No Way Home 2021 MULTI 1080p',
  ],
  ['| Inception', 'inception', 'inception', 'Inception'],
  ['Rocky V', 'rocky 5', 'rocky v', 'Rocky V'],
  ["L'Odyssée", 'odyssee', 'l odyssee', "L'Odyssée"],
  ['FR - Inception (2010) | 2010 4K', 'inception', 'inception', 'Inception'],
  ['|FR| Inception (2010) [4K]', 'inception', 'inception', 'Inception'],
  ['FR - Inception 4K HDR', 'inception', 'inception 4k hdr', 'Inception 4K HDR'],
  ['Cœur de Smørrebrød - 2019', 'cœur smørrebrød', 'coeur de smorrebrod', 'Cœur de Smørrebrød - 2019'],
  ['Брат 2', 'брат 2', 'брат 2', 'Брат 2'],
  ['RU - Брат 2', 'брат 2', 'брат 2', 'Брат 2'],
  ['AR | منارة', 'منارة', 'منارة', 'منارة'],
  ['It (2017)', 'it', 'it', 'It'],
  ['The (2019)', '', 'the', 'The'],
])('reads the title of "%s"', (name, matchKey, foldedKey, title) => {
  expect([titleMatchKey(name), foldedTitleKey(name), cleanDisplayTitle(name)]).toEqual([
    matchKey,
    foldedKey,
    title,
  ]);
});

it.each([
  ['FR - Inception 4K HDR', 'Inception'],
  ['|EN| Dune | VOSTFR - 1080p', 'Dune'],
  ['FR - Dune - 2021 MULTI', 'Dune'],
  ['Blade Runner 2049', 'Blade Runner 2049'],
  ['4K', '4K'],
  ['[4K]', '[4K]'],
])('shows a version named "%s" as "%s"', (name, title) => expect(versionDisplayTitle(name)).toBe(title));

it.each([
  ['Dune', 'Duna', 438631, 438631, true],
  ['Dune', 'Dune', 438631, 841, false],
  ['The Dune (2021)', 'Dune FHD', 438631, null, true],
  ['The', 'THE [4K]', 0, 0, true], // articles alone leave the loose key empty
  ['!', '!', null, null, false],
])('compares "%s" with "%s"', (a, b, tmdbA, tmdbB, same) =>
  expect(isSameTitle(a, b, tmdbA, tmdbB)).toBe(same),
);
