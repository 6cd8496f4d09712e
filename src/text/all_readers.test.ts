/*
 * Runs the readers of film, episode, channel and category names over whole lists and looks for
 * general faults in what is shown, not for exact spellings. The lists are built while the module
 * loads, as pairs of written and shown name, so a failure prints both. Both kinds of category
 * labels come from one merged list, because labels are told apart only within the list they were
 * made for.
 */
import { expect, it } from 'vitest';
import { labelCategories, labelCategoryRows } from './category_labels.ts';
import { mergeCategoriesByName } from './category_merging.ts';
import { readChannelName } from './channels/provider_name.ts';
import { channelDisplayName } from './channels/shown_name.ts';
import { episodeTitle } from './episode_names.ts';
import { CHANNELS, HABITS, SAVED_KEYS } from './testing/real_channels.ts';
import { FILM_ROWS } from './testing/real_films.ts';
import { readTitleName, shownName } from './title_names.ts';

const FILMS = FILM_ROWS.map(({ name }) => name);
/**
 * Every habit is a pattern whose first asterisk gives way to each channel in turn.
 */
const CHANNEL_NAMES = [
  ...HABITS.flat().flatMap((habit) => CHANNELS.map((channel) => habit.replace('*', channel))),
  ...SAVED_KEYS.map(([name]) => name),
];
const CATEGORIES = [
  ...[
    'FR| ★ NETFLIX FHD ★',
    'FR | SÉRIES 4K/UHD',
    'FR | NETFLIX',
    'VOD | FR | NETFLIX',
    '[HD]',
    '(4K)',
    'DRAMA ()',
  ],
  ...['EG | أفلام كوميدية', 'EG | مسرحيات', 'EG', 'AR(🇪🇬)❖مسرحيات', 'AR | أفلام عربية | Arabic Movies'],
  ...['RU | Боевики', 'BG: Екшън', 'GR ➤ ΚΩΜΩΔΙΕΣ', 'IL | קומדיה', 'IN | हिंदी फिल्में', 'TH | ภาพยนตร์'],
  ...['JP | アニメ', 'KR | 드라마', 'CN | 电影 [HD]', 'GE | კომედია', 'AM | Կատակերգություն', 'TA | தமிழ்'],
];

const read: Record<string, readonly (readonly [name: string, shown: string])[]> = {
  films: FILMS.map((name) => [name, shownName(readTitleName(name))]),
  'episodes, which may have no name': FILMS.map((name) => [name, episodeTitle(name) || 'Episode 1']),
  channels: CHANNEL_NAMES.map((name) => [name, channelDisplayName(readChannelName(name))]),
};
const merged = mergeCategoriesByName(
  CATEGORIES.map((category_name, at) => ({ category_id: at + 1, category_name })),
).map((row) => ({ name: row.category_name, dividedName: row.divided_name }));
// Has to come before the tests below, which take the entries of `read` as soon as they are
// declared.
for (const [what, labelOf] of [
  ['categories', labelCategories(merged)],
  ['rows', labelCategoryRows(merged, 'en')],
] as const)
  read[what] = merged.map((category) => [category.name, labelOf(category)]);

it.each(Object.entries(read))('leaves no holes in the names of %s', (_, names) => {
  // Whole means a letter or digit, no empty or unclosed brackets, and no year twice: "Dune 2021
  // (2021)" fails. Closed pairs are cut out first, so a bracket that remains is unclosed or
  // nested.
  const isWhole = (text: string) =>
    /[\p{L}\p{N}]/u.test(text) &&
    !/\(\s*\)|\[\s*\]/.test(text) &&
    !/[()[\]]/.test(text.replace(/\([^()]*\)|\[[^[\]]*\]/g, '')) &&
    !/(?<!\d)((?:19|20)\d\d)(?!\d).*(?<!\d)\1(?!\d)/.test(text);
  expect(names.filter(([, shown]) => !isWhole(shown))).toEqual([]);
});

it.each(['categories', 'rows'])('gives no two %s the same name', (what) => {
  const labels = read[what]!.map(([, label]) => label);
  expect(labels.filter((label, at) => labels.indexOf(label) !== at)).toEqual([]);
});
