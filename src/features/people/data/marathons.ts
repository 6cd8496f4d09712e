import type { TFunction } from 'i18next';
import { isCompleted } from '#features/library';
import type { FilmographyCredit } from '#features/metadata';
import { formatDuration } from '#kit/theme/formats.ts';
import type { CharacterGroup } from './character_groups.ts';

export type CreditTest = (credit: FilmographyCredit) => boolean;

const SHORTEST_RESUME_MS = 30_000;

export const firstPlayable = ({ credits }: CharacterGroup, isAtHome: CreditTest) =>
  credits.find(isAtHome) ?? credits[0]!;

/** The film that the viewer is in the middle of, else the one to start with. */
export function pickMarathonEntry(
  group: CharacterGroup,
  isAtHome: CreditTest,
  progressOf: (credit: FilmographyCredit) => { positionMs: number; durationMs: number } | null,
) {
  for (const credit of group.credits) {
    const progress = progressOf(credit);
    if (progress && progress.positionMs >= SHORTEST_RESUME_MS && !isCompleted(progress))
      return { credit, positionMs: progress.positionMs };
  }
  return { credit: firstPlayable(group, isAtHome), positionMs: null };
}

export function marathonSummary(
  t: TFunction,
  { credits, totalRuntime }: CharacterGroup,
  isAtHome: CreditTest,
) {
  const count = credits.filter(isAtHome).length;
  return [
    t('actorFilmography.filmsInOrder', { count: credits.length }),
    totalRuntime && formatDuration(t, totalRuntime),
    count < credits.length ? t('actorFilmography.countAtHome', { count }) : t('actorFilmography.allAtHome'),
  ]
    .filter(Boolean)
    .join(' · ');
}

export const resumeTimeLabel = (t: TFunction, positionMs: number) =>
  formatDuration(t, Math.round(positionMs / 60_000));

export const postersOf = ({ credits }: CharacterGroup) => credits.flatMap(({ posterUrl }) => posterUrl ?? []);
