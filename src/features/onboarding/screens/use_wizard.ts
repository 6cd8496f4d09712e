/*
 * Builds the objects behind the set-up wizard and turns their changes into rendered values.
 * useWizard keeps one flow and one set of picks per mount, resumes the flow on mount, stops it on
 * unmount and derives the position shown in the header. useSetupLoader does the same for the
 * loader screen: it starts the work on those picks and maps the loader's progress to the steps
 * that this viewer sees.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { FeatureDestination } from '#core/services/destinations.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { backendOffers } from '#features/playlists';
import { useNotifier } from '#kit/use_notifier.ts';
import { useSetUp } from '../onboarding_services.ts';
import type { OnboardingFlow } from '../services/onboarding_tracker.ts';
import { setupWork } from '../services/setup_work.ts';
import { type CountedStep, offeredTasteSteps, STEP_LABELS, WIZARD_STEPS } from '../services/wizard_steps.ts';
import { SetupFlow } from '../stores/setup_flow.ts';
import { SetupLoader } from '../stores/setup_loader.ts';
import { TastePicks } from '../stores/taste_picks.ts';
import { useReadyText } from './use_ready_text.ts';

/** Everything that the wizards of both layouts share. Only the first `onComplete` is used. */
export function useWizard(layout: OnboardingFlow, onComplete: () => void) {
  const { t } = useTranslation();
  const {
    onboardingState,
    onboardingTracker,
    offers,
    playlists,
    profiles,
    favourites,
    favouritesService,
    unsentPicks,
  } = useSetUp();
  // Kept in state because the flow carries the wizard's progress, which has to survive every
  // render.
  const [flow] = useState(
    () =>
      new SetupFlow({
        flow: layout,
        stored: onboardingState,
        tracker: onboardingTracker,
        hasPlaylist: () => playlists.playlists.length > 0,
        // A playlist that was just added may not be active yet, and the general offers would then
        // not reflect it. Until some playlist is active, the offers of the added one decide which
        // taste steps appear.
        tasteSteps: (added) =>
          offeredTasteSteps(added && !playlists.activePlaylist ? backendOffers(added) : offers.offered),
        // Resolves to whether the playlists store ended without an error. If playlists are already
        // held, the second entry is a plain false, which Promise.all passes through without a
        // request; an active profile skips the bootstrap likewise.
        loadAccount: () =>
          Promise.all([
            // What the wizard loads belongs to a profile, and would be loaded again
            // if that were set only later.
            profiles.active ?? profiles.bootstrap().then(() => profiles.restoreActiveProfile()),
            playlists.playlists.length === 0 && playlists.loadPlaylists({ force: true }),
          ]).then(
            () => !playlists.error,
            (error) => ignoreExpectedFailure(error) ?? false,
          ),
        onComplete,
      }),
  );
  const [picks] = useState(
    () =>
      new TastePicks({
        // A function, as with profileId below, because the id may be null now and set later; a
        // plain value would freeze that of the first render.
        playlistId: () => playlists.activePlaylist?.id ?? null,
        service: favouritesService,
        profileId: () => profiles.active?.id ?? null,
        unsent: unsentPicks,
        addFavouriteItem: (item) => favourites.addFavouriteItem(item),
        removeFavouriteItem: (tmdbId, kind) => favourites.removeFavouriteItem(tmdbId, kind),
        reload: () => favourites.loadFavouriteVodItems({ forceRefresh: true }),
      }),
  );
  useEffect(() => {
    void flow.resume();
    return () => flow.stop();
  }, [flow]);
  const playlistId = useNotifier(playlists, ({ activePlaylist }) => activePlaylist?.id);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another playlist offers other titles
  useEffect(() => {
    if (offers.has('filmData')) picks.prefetchCuratedLists();
  }, [offers, picks, playlistId]);
  const step = useNotifier(flow, (f) => f.step);
  const { countedSteps } = flow;
  // The step number points into WIZARD_STEPS, but the position is looked up by name among the
  // counted steps. If the second of three steps is not counted, step 2 gets index 1. A step that
  // is not counted gets -1.
  const position = {
    index: countedSteps.indexOf(WIZARD_STEPS[step ?? 0] as CountedStep),
    labels: countedSteps.map((name) => t(STEP_LABELS[name])),
  };
  return { flow, picks, position, step };
}

/** An own list without film data has no taste, recommendations or calendar to prepare. */
const LOADER_STEPS = [
  { name: 'Validation', ownList: 'Validation', withoutPlaylist: 'Space', glyph: 'facts', colour: '#7b73ff' },
  { name: 'Analysis', ownList: null, withoutPlaylist: 'Explorer', glyph: 'favouriteOn', colour: '#ff6b9d' },
  { name: 'Tmdb', ownList: 'Home', withoutPlaylist: 'Tmdb', glyph: 'sparkle', colour: '#ffd93d' },
  { name: 'Calendar', ownList: null, withoutPlaylist: 'Calendar', glyph: 'calendar', colour: '#06d6a0' },
  { name: 'Content', ownList: 'Content', withoutPlaylist: 'Content', glyph: 'liveTv', colour: '#38bdf8' },
  {
    name: 'Finalize',
    ownList: 'Finalize',
    withoutPlaylist: 'Finalize',
    glyph: 'checkCircle',
    colour: '#4ecdc4',
  },
] as const;

/** Runs the loader while the calling screen is shown. */
export function useSetupLoader(picks: TastePicks, onFinish: () => void) {
  const { t } = useTranslation();
  const services = useSetUp();
  // The playlist that was just added joins the list a moment later.
  const hasPlaylist = useNotifier(services.playlists, ({ playlists }) => playlists.length > 0);
  // False while no playlist is active, so the texts can change once the added one becomes active.
  const isOwnList = useNotifier(services.playlists, (p) => p.activePlaylist !== null && !p.hasFilmData);
  // The picks are passed as a function, so that picks.saved is read when the favourites step runs
  // and not when the screen mounts.
  const [loader] = useState(
    () =>
      new SetupLoader(
        setupWork(services, () => picks.saved),
        services.device.isTvDevice,
      ),
  );
  useEffect(() => {
    void loader.runLoaderSteps();
    return () => loader.stop();
  }, [loader]);
  const ready = useReadyText();
  const done = useNotifier(loader, (l) => l.currentStep);
  // A null text yields a null entry instead of a shorter list, so that places here still match the
  // loader's step numbers.
  const named = LOADER_STEPS.map(({ name, ownList, withoutPlaylist, glyph, colour }) => {
    const text = isOwnList ? ownList : hasPlaylist ? name : withoutPlaylist;
    const key = text && (`postRegistration.loader${text}` as const);
    return key && { title: t(key), subtitle: t(`${key}Sub`), glyph, colour };
  });
  const steps = named.filter((step) => step !== null);
  // The loader counts all its steps, the viewer only the visible ones. With an own list and done
  // at 4, the first four entries hold two nulls, so currentStep is 2.
  const currentStep = named.slice(0, done).filter((step) => step !== null).length;
  return {
    ready,
    steps,
    currentStep,
    shownStep: steps[Math.min(currentStep, steps.length - 1)]!,
    isDone: loader.isDone,
    // The destination is opened first, so that it has been requested by the time onFinish ends the
    // set-up.
    openFeature(destination: FeatureDestination) {
      services.destinations.open(destination);
      onFinish();
    },
  };
}
