/*
 * Connects the carousels to the application's data: records come in, become slides, and go to the
 * carousel that fits the device and the window. Film details are loaded in the background one by
 * one, and each arrival renders the slides again with more of their fields filled. The slides keep
 * the order of the records, so the number a carousel reports leads straight back to the record to
 * open or play.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { type CatalogueTitle, catalogueRatingScale, type FilmDetail, knownTitle } from '#features/catalogue';
import { usePosters } from '#features/posters';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { HeroCarousel } from './hero_carousel.tsx';
import { HeroPageCarousel } from './hero_page_carousel.tsx';
import { filmSlide, type HeroProps, seriesSlide } from './hero_slide.ts';
import { TvHeroCarousel } from './tv_hero_carousel.tsx';

/**
 * On a television, details are loaded for this many films from the front of the list; the later
 * slides show what the record alone offers.
 */
const TV_DETAIL_COUNT = 3;

interface SectionProps<Item> {
  /** Must keep its identity between renders. */
  items: readonly Item[];
  onSelect: (item: Item) => void;
  /** False while the hero's tab is hidden. */
  autoPlay: boolean;
}

export function FilmHeroCarousel({
  items,
  onSelect,
  onPlay = onSelect,
  autoPlay,
}: SectionProps<Film> & { onPlay?: (film: Film) => void }) {
  const { t } = useTranslation();
  const films = useNotifier(usePosters().films, (films) => films.items);
  // Judged from all films of the store, not just those in the hero: a few low ratings, say 4.2 and
  // 3.9, could look like a scale of five although a 6 elsewhere proves it is ten.
  const scale = useMemo(() => catalogueRatingScale(films), [films]);
  const details = useFilmDetails(items);
  const shownAs = useShownAs();
  const slides = items.map((film) => filmSlide(t, film, shownAs(film), details.get(film), scale));
  return (
    <Hero
      slides={slides}
      autoPlay={autoPlay}
      onSelect={(at) => onSelect(items[at]!)}
      onPlay={(at) => onPlay(items[at]!)}
    />
  );
}

export function SeriesHeroCarousel({ items, onSelect, autoPlay }: SectionProps<Series>) {
  const { t } = useTranslation();
  const all = useNotifier(usePosters().series, (store) => store.items);
  const scale = useMemo(() => catalogueRatingScale(all), [all]);
  const shownAs = useShownAs();
  const slides = items.map((series) =>
    seriesSlide(series, shownAs(series), scale, (min) => t('heroCarousel.perEpisode', { min })),
  );
  const select = (at: number) => onSelect(items[at]!);
  return <Hero slides={slides} autoPlay={autoPlay} onSelect={select} onPlay={select} />;
}

/** The titles come from TMDB's lists, which say what they are called. */
function useShownAs() {
  const { shownTitles, films } = usePosters();
  return (entry: CatalogueTitle) => {
    const title = knownTitle(entry, films.activePlaylistId ?? '');
    return { ...title, title: shownTitles.of(title).name };
  };
}

function Hero(props: HeroProps) {
  const { isTvDevice } = useKit().device;
  const { isWideLayout } = useLayoutMetrics();
  // The wide and the television carousel read their current slide unchecked, so an empty list has
  // to end here.
  if (props.slides.length === 0) return null;
  // Tested before the width, so a television gets its own carousel whatever the layout.
  if (isTvDevice) return <TvHeroCarousel {...props} />;
  return isWideLayout ? <HeroPageCarousel {...props} /> : <HeroCarousel {...props} />;
}

/**
 * Loads one detail after the other. They are keyed by the film's record, because stream
 * ids repeat between playlists.
 */
function useFilmDetails(items: readonly Film[]) {
  const { films, device } = usePosters();
  const [details, setDetails] = useState<ReadonlyMap<Film, FilmDetail>>(new Map());
  // Reads the latest details without making them a dependency of the effect. As a dependency, each
  // loaded detail would cancel the loop and start it again.
  const isKnown = useEffectEvent((film: Film) => details.has(film));
  useEffect(() => {
    let isCurrent = true;
    void (async () => {
      for (const film of device.isTvDevice ? items.slice(0, TV_DETAIL_COUNT) : items) {
        if (isKnown(film)) continue;
        // Awaited inside the loop, so one request runs at a time. An expected failure yields no
        // detail, and the loop goes on to the next film.
        const detail = await films.load(film.id).catch(ignoreExpectedFailure);
        // Once the list has changed or the hero is gone, the late answer is dropped and no further
        // film is requested.
        if (!isCurrent) return;
        if (detail)
          setDetails((known) => new Map([...known].filter(([one]) => items.includes(one))).set(film, detail));
      }
    })();
    return () => {
      isCurrent = false;
    };
  }, [items, films, device]);
  return details;
}
