import { expect, it } from 'vitest';
import { labelCategories, labelCategoryRows } from './category_labels.ts';
import { categoryMergeKey, cleanCategoryName } from './category_merging.ts';
import { saysOnlyNew } from './category_names.ts';
import { countryOfChannel } from './channels/country.ts';
import { cleanChannelName } from './channels/listed_name.ts';
import { parseChannelName } from './channels/match_key.ts';
import { channelSearchKey } from './channels/sent_key.ts';
import { isSeparatorName } from './channels/separator_names.ts';
import { channelDisplayName } from './channels/shown_name.ts';
import { favouriteKey } from './channels/stored_key.ts';
import { episodeTitle } from './episode_names.ts';
import { languageRank } from './language_rank.ts';
import { mainTitleOf } from './main_title.ts';
import { comparableWords, plainCapitals, unifyDividers } from './plain_letters.ts';
import { foldedTitleKey, titleMatchKey } from './title_keys.ts';
import { readTitleName } from './title_names.ts';

const readers: ((name: string) => unknown)[] = [
  ...[titleMatchKey, foldedTitleKey, readTitleName, comparableWords, plainCapitals, unifyDividers],
  ...[
    (name: string) => episodeTitle(name),
    cleanChannelName,
    channelSearchKey,
    isSeparatorName,
    parseChannelName,
  ],
  mainTitleOf,
  (name: string) => channelDisplayName({ name }),
  ...[cleanCategoryName, categoryMergeKey, saysOnlyNew],
  (name: string) => labelCategories([name])(name),
  (name: string) => labelCategoryRows([name], 'en')(name),
  ...[(name: string) => favouriteKey({ name }), (name: string) => countryOfChannel(name, name, name)],
  (name: string) => languageRank({ name, categoryLanguage: null }, 'fr'),
];

// Patterns that try again at each character would need minutes for these, not milliseconds.
it.each([
  '(',
  '[',
  '|',
  '(hd',
  ' ',
  'a ',
  '★ ',
  '/',
  '. ',
  '-',
  '!',
  '+ ',
  '▀ ',
  'fr|',
  'vip:',
  '&#',
  '(a',
  'A:  ',
])('reads a long row of "%s"', (unit) => {
  const name = `a${unit.repeat(100_000 / unit.length)}x`;
  for (const read of readers) expect(read(name)).not.toBe(undefined);
});
