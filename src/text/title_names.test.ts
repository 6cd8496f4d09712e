/*
 * Checks that readTitleName gets the title and year out of a listed name, whatever marks surround
 * them. Rows of FILM_ROWS are compared with the reading stored beside them. Then each form in
 * FORMS is filled with each entry of TITLES, so that titles resembling marks, years or codes meet
 * every decoration. The last two tests cover the spaces that decide where a shown name may wrap.
 */
import { expect, it } from 'vitest';
import { FILM_ROWS } from './testing/real_films.ts';
import { readTitleName, withBoundMarks, withBreakableMark, withOwnMark } from './title_names.ts';

// toMatchObject compares just these four fields, so season, country or addition may differ without
// failing here. The languages must still match in full, order included.
it.each(FILM_ROWS)('reads "$name"', ({ name, title, year, languages, quality }) => {
  expect(readTitleName(name)).toMatchObject({ title, year, languages, quality });
});

/** "*" stands for the title, "%" for its year. */
const FORMS = [
  '* (%)',
  '*',
  '|FR| * (%) [4K]',
  'FR - * (%)',
  'EN: * FHD',
  '[FR] * (%)',
  '* - % MULTI',
  '* % 1080p',
  'D+ - * (%)',
  'NF| *',
  'SC - *',
  '4K-FR - * (%)',
  '* (%) HDLight',
  '* (%) TRUEFRENCH',
  '* ⁴ᴷ',
  '* ᴴᴰ',
  '* ᴜʜᴅ',
  '┃FR┃ *',
  'FR ✪ *',
  'EN • *',
  '* (%) VOSTFR',
  '* (%) [MULTI]',
  'VOD FR | *',
  '🇫🇷 *',
  '* (%) 4K HDR',
  '* % 4K',
  '* 4K',
  '* FHD MULTI',
  'FR| * 4K',
  '* [%] [1080p] [WEBRip]',
  'A+ - *',
  '* (%) (VF)',
];
/** Titles that have something of a mark, a year or a code. */
const TITLES: [title: string, year: number][] = [
  ['The French Dispatch', 2021],
  ['French Kiss', 1995],
  ['Ultra Violet', 2006],
  ['(500) Days of Summer', 2009],
  ['Blade Runner 2049', 2017],
  ['1917', 2019],
  ['2012', 2009],
  ['Us', 2019],
  ['It', 2017],
  ['It Chapter Two', 2019],
  ['[REC]', 2007],
  ['S.W.A.T.', 2003],
  ['E.T. the Extra-Terrestrial', 1982],
  ['U-571', 2000],
  ['WALL·E', 2008],
  ['Se7en', 1995],
  ['Alien 3', 1992],
  ['F9', 2021],
  ['Wonder Woman 1984', 2020],
  ['Death Race 2000', 1975],
  ['2001: A Space Odyssey', 1968],
  ['Mission: Impossible - Fallout', 2018],
  ['Spider-Man: No Way Home', 2021],
  ['John Wick: Chapter 4', 2023],
  ['Amélie', 2001],
  ['Johnny English', 2003],
  ['Uncut Gems', 2019],
  ['Raw', 2016],
  ['Cam', 2018],
  ['Max Payne', 2008],
  ['Mad Max', 1979],
  ['X', 2022],
  ['M', 1931],
  ['Z', 1969],
  ['Up', 2009],
  ['300', 2006],
  ['21', 2008],
  ['9', 2009],
  ['1408', 2007],
  ['District 9', 2009],
  ['Apollo 13', 1995],
  ["Ocean's Eleven", 2001],
  ["L'Auberge espagnole", 2002],
  ['Dr. Strangelove', 1964],
  ['Monsters, Inc.', 2001],
  ['Fast & Furious', 2009],
  ['Face/Off', 1997],
  ['Tár', 2022],
  ['Dune: Part Two', 2024],
  ['The Back-up Plan', 2010],
  ['Resolution', 2012],
  ['Low Tide', 2019],
  ['New World', 2013],
  ['The New World', 2005],
  ['Dual', 2022],
  ['Saw 3D', 2010],
  ['X-Men', 2000],
  ['K-19: The Widowmaker', 2002],
  ['Life', 2017],
  ['Multi', 2020],
  ['The Italian Job', 2003],
  ['The English Patient', 1996],
  ['The Danish Girl', 2015],
  ['The Good German', 2006],
  ['French Exit', 2020],
  ["Paris, je t'aime", 2006],
  ["De rouille et d'os", 2012],
  ['En guerre', 2018],
  ['IP Man', 2008],
  ['Vo', 2010],
  ['كثيب', 2021],
  ['Левиафан', 2014],
  ['Kış Uykusu', 2014],
  ['千と千尋の神隠し', 2001],
  ['No Time to Die', 2021],
  ['No', 2012],
  ['I, Robot', 2004],
  ['Hero', 2002],
  ['Extraction 2', 2023],
  ['Web of Spies', 2016],
  ['Top Gun', 1986],
  ['Sub Terrain', 2010],
  ['Final Cut', 2022],
  ['Complete Unknown', 2016],
  ['A Complete Unknown', 2024],
  ['Just Like Heaven', 2005],
  ['Chef', 2014],
  ['Argentina, 1985', 2022],
];

it.each(FORMS)('finds the title in names like "%s"', (form) => {
  // A function as the replacement keeps a "$" in a title from being read as a pattern. The title
  // goes in before the year and only the first "%" is replaced, so a title containing "%" could
  // take the year itself. "* - % MULTI" becomes "Dune: Part Two - 2024 MULTI".
  const nameOf = ([title, year]: (typeof TITLES)[0]) =>
    form.replace('*', () => title).replace('%', `${year}`);
  const read = TITLES.map((each) => {
    const { title, year } = readTitleName(nameOf(each));
    // A form without "%" carries no year, so the listed one is filled in and the title alone
    // decides.
    return [title, form.includes('%') ? year : each[1]];
  });
  // Comparing the whole list at once lets a failing form show every title that it misreads.
  expect(read).toEqual(TITLES);
});

it('lets no line of a French name begin with a colon', () => {
  // Only the space before the colon changes; the one after it stays ordinary, so the line can
  // still break there.
  expect(withBoundMarks('Dune : Première partie')).toBe('Dune\u00a0: Première partie');
});

it('lets the year of a namesake stand on a line of its own in narrow columns', () => {
  // The joining non-breaking space becomes an ordinary one, after which ownMarkOf finds no mark in
  // the name.
  expect(withBreakableMark(withOwnMark('Ghostbusters', 2016))).toBe('Ghostbusters (2016)');
});
