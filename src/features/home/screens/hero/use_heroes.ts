import { useEffect, useMemo } from 'react';
import { DAY_MS } from '#core/days.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import { entryOf, type Titles, titlesOf, useCatalogue, useCatalogueMatcher } from '#features/catalogue';
import { type CardItem, titleOfProgress, useLibrary } from '#features/library';
import { backendTitle, type HeroItem } from '#features/metadata';
import { useKit } from '#kit/kit_services.ts';
import { useContinueWatching } from '../continue_watching/use_continue_watching.ts';

/** A title at the top of the home. */
export interface HomeHeroItem extends HeroItem {
  /** What the main button resumes. */
  readonly resume?: CardItem;
}

const FRESH_MS = 14 * DAY_MS;
/** What the row below the hero shows at first. */
const SEEN_TILES = 10;
/** What the hero resumed last on this device, by which the next start knows it before the lists have loaded. */
const SHOWN = 'home.resumed';

/**
 * On a television, puts what was begun last before the feed's titles, since OK resumes it at once. Whoever sits beside
 * the viewer sees it, so titles for adults and in hidden categories are left to the row. Elsewhere its row follows
 * directly, and the hero shows other titles.
 */
export function useHeroes(heroes: readonly HeroItem[]): readonly HomeHeroItem[] {
  const { device, platform } = useKit();
  const { preferences } = platform;
  const catalogue = useCatalogue();
  const matcher = useCatalogueMatcher();
  const { tiles } = useContinueWatching();
  const { viewer } = useLibrary().watchProgress;
  const itemOf = (card: CardItem) =>
    matcher.itemOf(card.mediaType === 'movie' ? card.streamId : card.seriesId);
  const find = (card: CardItem) =>
    matcher.find({ ...titleOfProgress(card), item: itemOf(card), sameKindOnly: true });
  // Another profile may hide the title. `cardKey` only lasts until the application ends.
  const keyOf = (card: CardItem) => JSON.stringify([viewer?.profileId, card.mediaType, itemOf(card)]);
  const keyInList = (kind: TitleKind, found: ReturnType<typeof find>) => {
    const entry = entryOf(found);
    return entry ? [`${kind} ${entry.id}`] : [];
  };
  const begun = (device.isTvDevice ? [] : tiles.slice(0, SEEN_TILES)).flatMap(({ kind, item }) =>
    kind === 'progress' ? keyInList(titleOfProgress(item).kind, find(item)) : [],
  );
  const isBegun = (hero: HeroItem) =>
    begun.length > 0 && keyInList(hero.kind, matcher.find(hero)).some((key) => begun.includes(key));
  const begunPlaces = heroes.flatMap((hero, at) => (isBegun(hero) ? String(at) : [])).join();
  const since = Date.now() - FRESH_MS;
  const resume =
    (device.isTvDevice ? tiles : [])
      .flatMap((tile) => (tile.kind === 'progress' && tile.item.updatedAt > since ? tile.item : []))
      .find((item) => {
        const found = find(item);
        if (found.status === 'unsure') return preferences.getText(SHOWN) === keyOf(item);
        if (found.status !== 'listed') return false;
        const titles: Titles = titlesOf(catalogue, found.entry.kind);
        return !titles.isForAdults(found.entry);
      }) ?? null;
  const entry = resume && entryOf(find(resume));
  const shownKey = resume && entry && keyOf(resume);
  useEffect(() => {
    if (shownKey && preferences.getText(SHOWN) !== shownKey)
      void preferences.set(SHOWN, shownKey).catch(ignoreExpectedFailure);
  }, [preferences, shownKey]);

  return useMemo(() => {
    if (begunPlaces) {
      const others = heroes.filter((_, at) => !begunPlaces.split(',').includes(String(at)));
      // Titles that are begun are better than an empty place.
      return others.length > 0 ? others : heroes;
    }
    if (!resume || heroes.length === 0) return heroes;
    const saved = titleOfProgress(resume);
    const first: HomeHeroItem = {
      ...backendTitle({
        ...saved,
        id: resume.cardKey,
        item: matcher.itemOf(entry?.id),
        tmdbId: saved.tmdbId ?? entry?.tmdbId ?? null,
        posterUrl: saved.posterUrl ?? entry?.posterUrl ?? null,
        backdropUrl: saved.backdropUrl ?? entry?.backdropUrl ?? null,
      }),
      tagline: null,
      logoUrl: null,
      accentColor: null,
      runtimeMinutes: null,
      seasons: null,
      personalized: true,
      themeLabel: null,
      resume,
    };
    const isOther = (hero: HeroItem) =>
      hero.kind !== first.kind || !(entry && entryOf(matcher.find(hero))?.id === entry.id);
    return [first, ...heroes.filter(isOther)];
  }, [heroes, begunPlaces, resume, entry, matcher]);
}
