/*
 * Pins down how the category names of providers are merged, cleaned and labelled, and which
 * language, platform and family are read from them, mostly in tables of written names and expected
 * results. Labels depend on the whole list, so names are read alone, among others that share a
 * code, and beside names that would look alike. Cleaned names lose their quality words, while
 * labels keep them.
 */
import { expect, it } from 'vitest';
import { labelBesidesPlatform, labelCategories, labelCategoryRows } from './category_labels.ts';
import { cleanCategoryName, cleanCategoryNames, mergeCategoriesByName } from './category_merging.ts';
import {
  categoryBadge,
  categoryFamilyOf,
  categoryLanguage,
  dominantCategoryPrefix,
  saysOnlyNew,
} from './category_names.ts';
import { platformOfCategoryName } from './platforms.ts';

/**
 * The labeller is built once from the whole list and then looks up each name, so equal strings
 * share one label.
 */
const labelsOf = (names: readonly string[]) => names.map(labelCategories(names));
const labelAlone = (name: string) => labelCategories([name])(name);
/**
 * Three names with one code outweigh the single name put beside them, so "FR" leads the list
 * whatever that name is.
 */
const FRENCH = ['FR | Un', 'FR | Deux', 'FR | Trois'];

// Take "VOD | FR | ACTION 4K": cleaning drops "VOD |" because a clear code follows, then "4K" and
// the divider, which leaves "FR ACTION". The label keeps the quality, "FR · Action 4K", and loses
// "FR" only where most names begin with it. Where cleaning leaves nothing, as with "FHD", the
// written name comes back.
it.each([
  // name, cleaned name, label, label where most begin with "FR", family, badge
  ['FR| ★ NETFLIX FHD ★', 'FR NETFLIX', 'FR · Netflix FHD', 'Netflix FHD', 'platform', null],
  ['ᴴᴰ SPORTS | BACKUP', 'SPORTS', 'HD sports · Backup', 'HD sports · Backup', 'genre', null],
  ['┃FR┃ SPORTS ʜᴅ', 'FR SPORTS', 'FR · Sports HD', 'Sports HD', 'genre', null],
  ['UK ➤ SKY CINEMA', 'UK SKY CINEMA', 'UK · Sky cinema', 'UK · Sky cinema', 'genre', null],
  ['◉◉ SPORTS ◉◉', 'SPORTS', 'Sports', 'Sports', 'genre', null],
  [
    'AR | أفلام عربية | Arabic Movies',
    'AR أفلام عربية Arabic Movies',
    'AR · Arabic Movies',
    'AR · Arabic Movies',
    'lang',
    null,
  ],
  ['أفلام | دراما', 'أفلام دراما', 'أفلام · دراما', 'أفلام · دراما', 'lang', null],
  ['|EN| SCI-FI !!!', 'EN SCI-FI !!!', 'EN · Science-fiction', 'EN · Science-fiction', 'genre', null],
  ['FR | Action', 'FR Action', 'FR · Action', 'Action', 'genre', null],
  ['VOD | FR | ACTION 4K', 'FR ACTION', 'FR · Action 4K', 'Action 4K', 'quality', '4K'],
  ['V|TR', 'TR', 'TR', 'TR', 'genre', null],
  ['IN CINEMAS', 'IN CINEMAS', 'In cinemas', 'In cinemas', 'genre', null],
  ['FILMS DE NOËL', 'FILMS DE NOËL', 'Films de noël', 'Films de noël', 'genre', null],
  ['TR | FİLM', 'TR FİLM', 'TR · Film', 'TR · Film', 'genre', null],
  ['FR', 'FR', 'FR', 'FR', 'lang', null],
  ['FHD', 'FHD', 'FHD', 'FHD', 'quality', null],
  ['★ 4K UHD ★', '★ 4K UHD ★', '4K UHD', '4K UHD', 'quality', '4K'],
  [
    'Films ( HD ) / ( vostfr )',
    'Films (vostfr)',
    'Films (HD) / (VOSTFR)',
    'Films (HD) / (VOSTFR)',
    'lang',
    null,
  ],
  ['Films Français', 'Films Français', 'Films Français', 'Films Français', 'lang', null],
  ['HEVC Films', 'Films', 'HEVC Films', 'HEVC Films', 'quality', null],
  ['DOLBY VISION 4K', 'DOLBY VISION', 'Dolby Vision 4K', 'Dolby Vision 4K', 'quality', 'DV'],
  ['Films 3D', 'Films 3D', 'Films 3D', 'Films 3D', 'quality', '3D'],
  ['Films 3DS', 'Films 3DS', 'Films 3DS', 'Films 3DS', 'genre', null],
  ['New York Stories', 'New York Stories', 'New York Stories', 'New York Stories', 'genre', null],
  ['VOD Movies (EN)', 'VOD Movies (EN)', 'VOD Movies (EN)', 'VOD Movies (EN)', 'genre', null],
  ['VOD MOVIES (EN)', 'VOD MOVIES (EN)', 'VOD movies (EN)', 'VOD movies (EN)', 'genre', null],
  ['UK | BBC DRAMA', 'UK BBC DRAMA', 'UK · BBC drama', 'UK · BBC drama', 'genre', null],
  ['FILMES | 2021', 'FILMES 2021', 'Filmes · 2021', 'Filmes · 2021', 'genre', null],
  ['TOP 10', 'TOP 10', 'Top 10', 'Top 10', 'picks', null],
  ['TOPGUN', 'TOPGUN', 'Topgun', 'Topgun', 'genre', null],
])('reads the category "%s"', (name, clean, label, labelInFrench, family, badge) => {
  expect([
    cleanCategoryName(name),
    labelAlone(name),
    labelCategories([name, ...FRENCH])(name),
    categoryFamilyOf(name, null),
    categoryBadge(name),
  ]).toEqual([clean, label, labelInFrench, family, badge]);
});

// Each name is the only one of its list, so the viewer's language alone decides whether the code
// goes. "FR FILMS" has nothing left without its code and kind, so the language is named instead.
// "VOSTFR" is no language that can be named and keeps its label, and "FILMS DE NOËL" keeps its
// kind because "de" follows.
it.each([
  ['EN SERIES DRAMA', 'Drama', 'EN · Drama'],
  ['EN SERIES SCI-FI', 'Science-fiction', 'EN · Science-fiction'],
  ['FR FILMS', 'French', 'Français'],
  ['FR COMÉDIE', 'FR · Comédie', 'Comédie'],
  ['TR', 'Turkish', 'Turc'],
  ['BR FILMES', 'Brazilian Portuguese', 'Portugais brésilien'],
  ['VOSTFR', 'VOSTFR', 'VOSTFR'],
  ['MOVIES DEUTSCH 2023', 'Deutsch 2023', 'Deutsch 2023'],
  ['FILMS DE NOËL', 'Films de noël', 'Films de noël'],
  ['Films', 'Films', 'Films'],
  ['★ 4K UHD ★', '4K UHD', '4K UHD'],
])('calls a row of "%s" "%s" in English and "%s" in French', (name, english, french) => {
  expect(['en', 'fr'].map((language) => labelCategoryRows([name], language)(name))).toEqual([
    english,
    french,
  ]);
});

// Names that would be called alike move on together to their next spelling. "FR | Drama" loses its
// code at first, meets "Drama" and gets it back, while "Comedy" and "News" stay short. The two
// "Action" names still clash with their code in front, so the Arabic part returns. The "Sport"
// names differ only as written, and the last two not even there, so those stay equal.
it.each([
  [
    ['EG | أفلام كوميدية', 'EG | مسرحيات', 'HU | Akció', 'BG: Екшън', 'AM-PM', 'VOD | أفلام'],
    ['EG · أفلام كوميدية', 'EG · مسرحيات', 'HU · Akció', 'BG · Екшън', 'Am-pm', 'VOD · أفلام'],
  ],
  [
    ['FR | Drama', 'FR | Comedy', 'FR | News', 'Drama'],
    ['FR · Drama', 'Comedy', 'News', 'Drama'],
  ],
  [
    ['AR | أكشن | Action', 'AR | دراما | Action', 'VOD | FR | Kids', 'FR | Kids'],
    ['AR · أكشن · Action', 'AR · دراما · Action', 'VOD · FR · Kids', 'FR · Kids'],
  ],
  [
    ['★ Sport', '● Sport', 'Sport', 'Sport'],
    ['★ Sport', '● Sport', 'Sport', 'Sport'],
  ],
  [
    ['VOD FR ACTION', 'TR/FILM ➤ AKSIYON', 'AR(🇪🇬)❖مسرحيات', 'FR| 4K/UHD ()', '(HD)'],
    ['FR · Action', 'TR · Aksiyon', 'AR · EG · مسرحيات', 'FR · 4K/UHD', 'HD'],
  ],
])('labels the categories %j together', (names, labels) => expect(labelsOf(names)).toEqual(labels));

it('names rows apart, too', () => {
  const names = ['EN | SERIES DRAMA', 'DRAMA', 'FR | FILMS', 'FR'];
  // In the first round "Drama" and "French" each occur twice, so all four take their second
  // spelling. That puts "EN" before the first, changes nothing for "DRAMA", which has no code, and
  // turns "French" into "FR · Films" and "FR".
  expect(names.map(labelCategoryRows(names, 'en'))).toEqual(['EN · Drama', 'Drama', 'FR · Films', 'FR']);
});

it.each([
  ['NEW', true],
  ['FR | LATEST MOVIES 2026', true],
  ['Subidas Recientemente', true],
  ['New York Stories', false],
  ['New Zealand', false],
  ['Films', false],
])('tells that "%s" only holds what is new: %s', (name, isNew) => expect(saysOnlyNew(name)).toBe(isNew));

// Three of five are enough, whichever way the code is divided from the name. Two of four are not,
// and a list of one has no common prefix.
it.each([
  [['FR | Action', '[FR] Drama', 'FR: Kids', 'EN | Kids', 'Sport'], 'FR'],
  [['FR | Action', 'FR | Drama', 'EN | Kids', 'Sport'], null],
  [['FR | Action'], null],
  [['Action', 'XX | Drama'], null],
])('finds what most of %j begin with', (names, prefix) => expect(dominantCategoryPrefix(names)).toBe(prefix));

// The platform is cut from the label, not from the written name: "FR · Canal+ cinéma" loses
// "Canal" and then the plus sign. "Series" alone says nothing beside a platform, so the result is
// empty.
it.each([
  ['EN | NETFLIX', 'EN'],
  ['NETFLIX KIDS', 'Kids'],
  ['Netflix Series', ''],
  ['FR | CANAL+ CINÉMA', 'FR · Cinéma'],
  ['Amazon Prime Video', ''],
])('tells "%s" from the other categories of its platform by "%s"', (name, detail) =>
  expect(labelBesidesPlatform(labelAlone(name))).toBe(detail),
);

it('merges categories that differ by quality', () => {
  // Without quality, the names with ids 3 and 9 share the key "films", and the repeated 9 is
  // listed once. "HD" and "SD" would be left empty, so each is its own key and they stay apart.
  // The row without an id is skipped. The last name keeps "3D", which is not among the quality
  // words, and so does not join "FILMS".
  const categories = [
    { category_id: 3, category_name: 'FILMS FHD' },
    { category_id: '5', category_name: 'HD' },
    { category_id: '9', category_name: 'Films 4K' },
    { category_id: '9', category_name: '| films |' },
    { category_id: '6', category_name: 'SD' },
    { category_id: null, category_name: 'Films' },
    { category_id: '7', category_name: 'VOD - 4K' },
    { category_id: '8', category_name: 'FILMS [4K]/3D' },
  ];
  expect(mergeCategoriesByName(categories)).toEqual([
    { category_id: '3,9', category_name: 'FILMS' },
    { category_id: '5', category_name: 'HD' },
    { category_id: '6', category_name: 'SD' },
    { category_id: '7', category_name: 'VOD - 4K' },
    { category_id: '8', category_name: 'FILMS 3D' },
  ]);
});

it('names categories that stay apart as the merged ones, unless two would be equal', () => {
  const names = ['FR| CINÉMA ★', 'FR| NEWS HD', 'FR| NEWS FHD'];
  // Both news names would become "FR NEWS", so both stay as written; the first is unique and is
  // cleaned.
  expect([...cleanCategoryNames(names).values()]).toEqual(['FR CINÉMA', 'FR| NEWS HD', 'FR| NEWS FHD']);
});

it('keeps the dividers of a merged category, which tell a code from a word', () => {
  const [category] = mergeCategoriesByName([
    { category_id: '1', category_name: 'EN | CINES HD' },
    { category_id: '2', category_name: 'EN | CINES 4K' },
  ]);
  expect(category).toEqual({ category_id: '1,2', category_name: 'EN CINES', divided_name: 'EN | CINES' });
  // "EN CINES" by itself gives no language, since "EN" may be a word there. The divided name
  // settles it.
  const read = { name: 'EN CINES', dividedName: 'EN | CINES' };
  expect([categoryLanguage(read), labelCategories([read])(read)]).toEqual(['en', 'EN · Cines']);
});

// Platform words count only when they stand alone: "MAX" is found, but not in "Maximum".
it.each([
  ['Amazon Prime FR', 'prime'],
  ['|FR| Apple TV+', 'apple'],
  ['AppleTV+', null],
  ['HBO', 'max'],
  ['MAX', 'max'],
  ['Mad Maximum', null],
  ['Canal Plus Séries', 'canal'],
  ['Disney+ 4K', 'disney'],
])('finds the platform of "%s": %s', (name, platform) => expect(platformOfCategoryName(name)).toBe(platform));

// A divider makes a code of two letters that could be a word: "HU | Akció" is Hungarian, "HU
// Akció" gives null. Codes of countries lead to a language, as "KW" to "ar", but not all do: "BE"
// gives null.
it.each([
  ['FR| COMÉDIE', 'fr'],
  ['|EN| NETFLIX 4K', 'en'],
  ['UK - Drama', 'en'],
  ['BR | Ação', 'br'],
  ['EX-YU: Filmovi', 'hr'],
  ['AR', 'ar'],
  ['VOSTFR', 'vostfr'],
  ['Arabic Series', 'ar'],
  ['Films de Noël', null],
  ['4K | Action', null],
  ['MA| Cinéma', 'ar'],
  ['BE| Cinéma', null],
  ['EN | CINES', 'en'],
  ['IN | HINDI', 'hi'],
  ['HU | Akció', 'hu'],
  ['KW: Drama', 'ar'],
  ['HU Akció', null],
  // These begin with a word.
  ['IN THEATERS', null],
  ['NO CINEMA', null],
  ['AL CINEMA', null],
  ['EN CINES', null],
])('takes from the category "%s" the language %s', (name, language) =>
  expect(categoryLanguage(name)).toBe(language),
);
