import { addTo } from '#core/add_to.ts';
import { doInSlices, type SlicedWork } from '#core/time_slices.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import { divideTitles } from '#text/same_title.ts';
import type { CatalogueTitle } from '../stores/title_index.ts';

const NAMES_IN_A_JOB = 4000;
const TITLES_IN_A_STEP = 50;

/**
 * The titles that have several of these entries by their names. The same name, season, country, addition in
 * brackets and year make one title, unless the list gives the entries different TMDB ids.
 */
export async function titlesOfSameNames<Title extends CatalogueTitle>(
  entries: readonly Title[],
  work: Pick<ProviderWork, 'run'>,
): Promise<readonly (readonly Title[])[]> {
  const byName = new Map<string, Title[]>();
  for (let from = 0; from < entries.length; from += NAMES_IN_A_JOB) {
    const part = entries.slice(from, from + NAMES_IN_A_JOB);
    const keys = await work.run(
      'keyListedNames',
      part.map(({ rawName, name }) => rawName ?? name),
    );
    for (const [at, entry] of part.entries()) for (const key of keys[at]!) addTo(byName, key, entry);
  }
  return doInSlices(divided(byName.values()));
}

function* divided<Title extends CatalogueTitle>(
  namesakes: Iterable<readonly Title[]>,
): SlicedWork<(readonly Title[])[]> {
  const titles: (readonly Title[])[] = [];
  let steps = 0;
  for (const entries of namesakes) {
    if (++steps % TITLES_IN_A_STEP === 0) yield;
    for (const title of divideTitles(entries)) {
      const ids = new Set(title.map(({ tmdbId }) => tmdbId).filter(Boolean));
      if (title.length > 1 && ids.size < 2) titles.push(title);
    }
  }
  return titles;
}
