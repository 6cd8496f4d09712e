import type { TFunction } from 'i18next';
import type { FilmographyCredit } from '#features/metadata';
import { formatDuration } from '#kit/theme/formats.ts';
import type { CharacterGroup } from './character_groups.ts';

export type CreditTest = (credit: FilmographyCredit) => boolean;

const SHORTEST_RESUME_MS = 30_000;
const FINISHED_SHARE = 0.95;

export const firstPlayable = ({ credits }: CharacterGroup, isAtHome: CreditTest) =>
  credits.find(isAtHome) ?? credits[0]!;

/** The film that the viewer is in the middle of, else the one to start with. */
export function pickMarathonEntry(
  group: CharacterGroup,
  isAtHome: CreditTest,
  progressOf: (credit: FilmographyCredit) => { positionMs: number; durationMs: number } | null,
) {
  for (const credit of group.credits) {
    const { positionMs = 0, durationMs = 0 } = progressOf(credit) ?? {};
    const isFinished = durationMs >= 1 && positionMs / durationMs >= FINISHED_SHARE;
    if (positionMs >= SHORTEST_RESUME_MS && !isFinished) return { credit, positionMs };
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
