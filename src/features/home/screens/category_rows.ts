import { categoryIdsOf, type LiveTvStore } from '#features/catalogue';
import { firstChannels, MOST_CHANNELS } from '#features/live';
import type { Category, LiveChannel } from '#provider/catalogue/records.ts';
import { splitCategoryIds } from '#text/category_merging.ts';
import { categoryLanguage } from '#text/category_names.ts';
import { isAdultCategory } from '#text/genre_words.ts';
import { languageRank, UNKNOWN_LANGUAGE } from '#text/language_rank.ts';

const MOST_ROWS = 6;
/** A shorter row would leave most of the page empty. */
const FEWEST_IN_ROW = 3;

interface CategoryRow {
  readonly category: Category;
  readonly channels: readonly LiveChannel[];
}

/**
 * The rows of categories on a home of channels: first the categories of the viewer's `own` channels, then those in their
 * language, then the others. No channel stands in two rows, or in one `above`.
 */
export function categoryRows(
  liveTv: Pick<LiveTvStore, 'visibleLiveCategories' | 'channelsForCategory' | 'isForAdults'>,
  { own, above, language }: { own: readonly LiveChannel[]; above: readonly LiveChannel[]; language: string },
): readonly CategoryRow[] {
  const categories = liveTv.visibleLiveCategories().filter(({ name }) => !isAdultCategory(name));
  const ofId = new Map(
    categories.flatMap((category) => splitCategoryIds(category.id).map((id) => [id, category])),
  );
  const ofViewer = own.flatMap((channel) => categoryIdsOf(channel).flatMap((id) => ofId.get(id) ?? []));
  const isReadable = (category: Category) =>
    languageRank({ name: '', categoryLanguage: categoryLanguage(category) }, language) < UNKNOWN_LANGUAGE;
  const shown = new Set(above);
  const rows: CategoryRow[] = [];
  for (const category of new Set([...ofViewer, ...categories.filter(isReadable), ...categories])) {
    if (rows.length === MOST_ROWS) break;
    const isFit = (channel: LiveChannel) => !shown.has(channel) && !liveTv.isForAdults(channel);
    const channels = firstChannels(liveTv.channelsForCategory(category.id), MOST_CHANNELS, isFit);
    if (channels.length < FEWEST_IN_ROW) continue;
    for (const channel of channels) shown.add(channel);
    rows.push({ category, channels });
  }
  return rows;
}
