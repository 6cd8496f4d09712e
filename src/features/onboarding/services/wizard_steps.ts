import type { Offer } from '#core/services/offers.ts';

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

/** The steps that ask for the viewer's taste and have something to choose from. */
export const offeredTasteSteps = (offered: ReadonlySet<Offer>): readonly (typeof TASTE_STEPS)[number][] =>
  TASTE_STEPS.filter((step) => offered.has(step === 'team' ? 'matches' : 'filmData'));
