import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { CatalogueTitle } from '#features/catalogue';
import { contentKey } from '#features/metadata';
import { useCarouselClock } from '#features/posters';
import { useAnimationsDisabled } from '#kit/motion/reduced_motion.ts';
import { useBrowse } from '../../browse_services.ts';
import type { HubEntry } from '../../hub_data/hub.ts';

const SLIDE_MS = 6500;

interface HeroArt {
  readonly logoUrl: string | null;
  readonly posterUrl: string | null;
}
const NO_ART: HeroArt = { logoUrl: null, posterUrl: null };

const artKey = ({ kind, tmdbId }: HubEntry) => (tmdbId ? contentKey(kind, tmdbId) : '');

/**
 * Returns a lookup of the entries' logos and posters. It is keyed by kind and id, so a late response
 * cannot land on another title.
 */
export function useHeroArt(entries: readonly HubEntry[]) {
  const { explorerService } = useBrowse();
  const [art, setArt] = useState<ReadonlyMap<string, HeroArt>>(new Map());
  useEffect(() => {
    for (const entry of entries) {
      if (!entry.tmdbId) continue;
      const key = artKey(entry);
      void explorerService.fetchCardArt(entry.tmdbId, entry.kind).then((found) => {
        if (found.logoUrl || found.posterUrl)
          setArt((known) => (known.get(key) === found ? known : new Map(known).set(key, found)));
      });
    }
  }, [explorerService, entries]);
  return (entry: HubEntry) => art.get(artKey(entry)) ?? NO_ART;
}

/**
 * Returns a lookup of the wide pictures that the provider tells only with a film's details, which are asked
 * for one after the other. Undefined while that is under way.
 */
export function useProvidedBackdrops(entries: readonly HubEntry[]) {
  const { films } = useBrowse();
  const [backdrops, setBackdrops] = useState<ReadonlyMap<CatalogueTitle, string | null>>(new Map());
  const isKnown = useEffectEvent((title: CatalogueTitle) => backdrops.has(title));
  useEffect(() => {
    let isCurrent = true;
    void (async () => {
      for (const { entry } of entries.filter(hasUnknownBackdrop)) {
        if (isKnown(entry)) continue;
        // The first details are the provider's own.
        const { value } = await films.details(entry.id).next();
        if (!isCurrent) return;
        setBackdrops((known) => new Map(known).set(entry, value?.backdropUrl || null));
      }
    })().catch(ignoreExpectedFailure);
    return () => {
      isCurrent = false;
    };
  }, [films, entries]);
  return (shown: HubEntry) => (hasUnknownBackdrop(shown) ? backdrops.get(shown.entry) : null);
}

const hasUnknownBackdrop = ({ kind, tmdbId, backdropUrl }: HubEntry) =>
  kind === 'movie' && !tmdbId && !backdropUrl;

export const useFeaturedLogo = (entry: HubEntry | undefined) => {
  const artOf = useHeroArt(useMemo(() => (entry ? [entry] : []), [entry]));
  return entry && artOf(entry).logoUrl;
};

/**
 * The current entry of a hub's hero, which advances by itself while `mayAdvance`
 * holds. `entries` is not empty.
 */
export function useHeroCarousel(entries: readonly HubEntry[], mayAdvance: boolean) {
  const isStill = useAnimationsDisabled();
  const [{ chosen, steps }, setPosition] = useState({ chosen: 0, steps: 0 });
  const count = entries.length;
  const index = chosen < count ? chosen : 0;
  const step = (by: number) => setPosition({ chosen: (index + by + count) % count, steps: steps + 1 });
  const clock = useCarouselClock(
    { durationMs: SLIDE_MS, isRunning: mayAdvance && count > 1 && !isStill, round: String(steps) },
    () => step(1),
  );
  const artOf = useHeroArt(entries);
  const entry = entries[index]!;
  const logos = {
    logoUrl: artOf(entry).logoUrl,
    nextLogoUrl: artOf(entries[(index + 1) % count]!).logoUrl,
  };
  return { entry, index, count, step, clock, artOf, logos };
}
