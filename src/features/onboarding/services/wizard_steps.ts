import type { PlaylistStore } from '#features/playlists';

/** A step's position is what is stored, and its name is what is reported. */
export const WIZARD_STEPS = ['playlist', 'movies', 'series', 'stars', 'team', 'loader'] as const;
export const LOADER_STEP = WIZARD_STEPS.indexOf('loader');

export const STEP_LABELS = {
  playlist: 'postRegistration.stepPlaylist',
  movies: 'postRegistration.stepMovies',
  series: 'postRegistration.stepSeries',
  stars: 'postRegistration.stepStars',
  team: 'postRegistration.stepTeam',
} as const;
export type CountedStep = keyof typeof STEP_LABELS;
const TASTE_STEPS = ['movies', 'series', 'stars', 'team'] as const;

/**
 * The steps that ask for the viewer's taste and have something to choose from for the playlist in use. Without a
 * playlist, invented teams are offered as little as invented films.
 */
export const offeredTasteSteps = ({
  hasFilmData,
  activePlaylist,
}: Pick<PlaylistStore, 'hasFilmData' | 'activePlaylist'>): readonly (typeof TASTE_STEPS)[number][] =>
  TASTE_STEPS.filter((step) =>
    step === 'team' ? (activePlaylist?.hasMatchSchedule ?? hasFilmData) : hasFilmData,
  );
