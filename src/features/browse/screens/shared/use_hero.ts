import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { CatalogueTitle } from '#features/catalogue';
import { contentKey } from '#features/metadata';
import { useCarouselClock, useNextSlide, usePreloadedHero } from '#features/posters';
import { useBrowse } from '../../browse_services.ts';
import type { HubEntry } from '../../hub_data/hub.ts';
import { useHeroLook } from '../hub/use_shown_hub_entry.ts';

const SLIDE_MS = 6500;

const logoKey = ({ kind, tmdbId }: HubEntry) => (tmdbId ? contentKey(kind, tmdbId) : '');

/**
 * Returns a lookup of the entries' logos, which gives undefined while one is asked for. It is keyed by kind and id, so a
 * late response cannot land on another title.
 */
export function useHeroLogos(entries: readonly HubEntry[]) {
  const { explorerService } = useBrowse();
  const [logos, setLogos] = useState<ReadonlyMap<string, string | null>>(new Map());
  useEffect(() => {
    for (const entry of entries) {
      if (!entry.tmdbId) continue;
      const key = logoKey(entry);
      void explorerService
        .fetchLogo(entry.tmdbId, entry.kind)
        .then((found) =>
          setLogos((known) => (known.get(key) === found ? known : new Map(known).set(key, found))),
        );
    }
  }, [explorerService, entries]);
  return (entry: HubEntry) => (entry.tmdbId ? logos.get(logoKey(entry)) : null);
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
  const logoOf = useHeroLogos(useMemo(() => (entry ? [entry] : []), [entry]));
  return entry && logoOf(entry);
};

/**
 * The current entry of a hub's hero, which advances by itself while `mayAdvance` holds, and once the pictures of the
 * next one are there. `entries` is not empty.
 */
export function useHeroCarousel(entries: readonly HubEntry[], mayAdvance: boolean) {
  const hero = useRef<HTMLElement>(null);
  const [{ chosen, steps }, setPosition] = useState({ chosen: 0, steps: 0 });
  const count = entries.length;
  const index = chosen < count ? chosen : 0;
  const show = (target: number) => setPosition({ chosen: target, steps: steps + 1 });
  const step = (by: number) => show((index + by + count) % count);
  const { next, passOver } = useNextSlide(entries, index);
  const logoOf = useHeroLogos(entries);
  const nextEntry = entries[next]!;
  const isRunning = mayAdvance && next !== index;
  const isNextReady = usePreloadedHero(
    hero,
    { look: useHeroLook(nextEntry), logoUrl: logoOf(nextEntry) },
    { isWanted: isRunning, onMissing: passOver },
  );
  const clock = useCarouselClock(
    { durationMs: SLIDE_MS, isRunning, round: String(steps) },
    () => show(next),
    isNextReady,
  );
  const entry = entries[index]!;
  const logos = { logoUrl: logoOf(entry), nextLogoUrl: logoOf(nextEntry) };
  return { hero, entry, index, count, step, clock, logos };
}
