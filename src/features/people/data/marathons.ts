/*
 * Decides which film of a character group to offer next and from what position, and writes the
 * texts that go with it. The choice rests on two functions from the caller, one for what is at
 * home and one for progress, so nothing here reads a store.
 */
import type { TFunction } from 'i18next';
import { MINUTE_MS } from '#core/days.ts';
import { isCompleted, type WatchProgressItem } from '#features/library';
import type { FilmographyCredit } from '#features/metadata';
import { formatDuration, formatLine } from '#kit/theme/formats.ts';
import type { CharacterGroup } from './character_groups.ts';

export type CreditTest = (credit: FilmographyCredit) => boolean;

/**
 * The limit is inclusive: 29,000 ms counts as not begun, 30,000 ms as begun.
 */
const SHORTEST_RESUME_MS = 30_000;

type Progress = Pick<WatchProgressItem, 'positionMs' | 'durationMs' | 'updatedAt'>;

/**
 * Goes on like a series: with the film watched last, or the one after it if that was
 * seen, or else with the first.
 */
export function pickMarathonEntry(
  { credits }: CharacterGroup,
  isAtHome: CreditTest,
  progressOf: (credit: FilmographyCredit) => Progress | null,
) {
  // `at` keeps the place in the group, from which the search for the following film starts.
  const begun = credits.flatMap((credit, at) => {
    const progress = progressOf(credit);
    return progress && progress.positionMs >= SHORTEST_RESUME_MS ? { credit, at, progress } : [];
  });
  const last = begun.toSorted((a, b) => b.progress.updatedAt - a.progress.updatedAt)[0];
  const playable = (part: readonly FilmographyCredit[]) => part.find(isAtHome) ?? part[0];
  // An unfinished film is offered even if it is not at home. After a finished one, the first later
  // film at home wins, or else the very next. After the group's last film the slice is empty, so
  // the choice starts again from the whole group, which must not be empty.
  const credit =
    last && !isCompleted(last.progress)
      ? last.credit
      : ((last && playable(credits.slice(last.at + 1))) ?? playable(credits)!);
  // The chosen film may have been begun earlier than the last one, and then it resumes too. Null
  // means from the start.
  const progress = begun.find((each) => each.credit === credit)?.progress;
  return { credit, positionMs: progress && !isCompleted(progress) ? progress.positionMs : null };
}

export function marathonSummary(
  t: TFunction,
  { credits, totalRuntime }: CharacterGroup,
  isAtHome: CreditTest,
) {
  const count = credits.filter(isAtHome).length;
  return formatLine([
    t('actorFilmography.filmsInOrder', { count: credits.length }),
    totalRuntime && formatDuration(t, totalRuntime),
    count < credits.length ? t('actorFilmography.countAtHome', { count }) : t('actorFilmography.allAtHome'),
  ]);
}

export const resumeTimeLabel = (t: TFunction, positionMs: number) =>
  formatDuration(t, Math.round(positionMs / MINUTE_MS));
