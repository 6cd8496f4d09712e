import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { type KnownFacts, runtimeLabel } from '#features/catalogue';
import { genreLabels } from '#features/metadata';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { formatDecimal, formatDuration, formatList } from '#kit/theme/formats.ts';

/** Keeps the place of a name while it is looked up. */
export const NO_NAME = '\u00a0';

export interface TitleFact {
  readonly id: string;
  readonly text: string;
  readonly glyph?: Glyph;
}

/** `tvColumn` is the narrow column of the television's series page. */
export type FactPlace = 'phone' | 'wide' | 'tv' | 'tvColumn';

export function useTitleFacts(place: FactPlace, known: KnownFacts) {
  const { t, i18n } = useTranslation();
  return titleFacts({ t, language: i18n.language }, place, known);
}

interface Wording {
  readonly t: TFunction;
  readonly language: string;
}

/**
 * The facts in the order in which pages show them. To add one, add a record here and
 * its value to `KnownFacts`.
 */
export function titleFacts({ t, language }: Wording, place: FactPlace, known: KnownFacts): TitleFact[] {
  const { kind, year, rating, minutes, seasonCount, episodeCount } = known;
  const runtime = () => {
    if (place === 'tv') return tvRuntimeLabel(t, minutes);
    if (kind === 'series') return minutes ? t('heroCarousel.perEpisode', { min: minutes }) : '';
    return runtimeLabel(t, { durationSecs: (minutes ?? 0) * 60, duration: known.duration ?? null });
  };
  const facts: (TitleFact & { on?: readonly FactPlace[] })[] = [
    { id: 'year', text: String(year ?? ''), glyph: 'date' },
    {
      id: 'genres',
      text: formatList(t, genreLabels(t, known.genres).slice(0, 2)),
      on: ['tv', 'tvColumn'],
    },
    { id: 'runtime', text: runtime(), glyph: 'time', on: ['phone', 'wide', 'tv'] },
    {
      id: 'seasons',
      text: seasonCount ? t('contentMessages.totalSeasons', { count: seasonCount }) : '',
      on: ['wide'],
    },
    {
      id: 'episodes',
      text: episodeCount ? t('contentMessages.totalEpisodes', { count: episodeCount }) : '',
      on: ['wide'],
    },
    { id: 'director', text: known.director ?? '', on: ['tv'] },
    { id: 'rating', text: rating && rating > 0 ? formatDecimal(language, rating) : '', glyph: 'star' },
    { id: 'quality', text: known.quality ?? '', on: ['phone', 'wide', 'tv'] },
  ];
  return facts.filter(({ text, on }) => text.trim() !== '' && (!on || on.includes(place)));
}

/** Empty below one minute. */
export const tvRuntimeLabel = (t: TFunction, minutes: number | null | undefined) =>
  !minutes || minutes < 1 ? '' : formatDuration(t, minutes);
