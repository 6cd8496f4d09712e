import { AnimatePresence } from 'motion/react';
import { type CSSProperties, useEffect } from 'react';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { skipPromptOwnsKeys, upNextOwnsKeys } from '../../page/tv_player_keys.ts';
import { NextEpisodeOverlay } from './next_episode_overlay.tsx';
import styles from './prompts.module.css';
import { SeasonCompletedOverlay } from './season_completed_overlay.tsx';
import { SkipSegmentButton } from './skip_segment_button.tsx';

/** The skip button, the up-next card and the season panel, in both layouts. */
export function EpisodePrompts({ page }: { page: PlayerScreenState }) {
  const { device, featureHints } = page.services;
  const { isTvDevice } = device;
  const { upNext, episodes } = page.parts;
  const view = useNotifier(page, ({ view }) => view);
  // On a television the card's visibility also depends on this.
  useNotifier(page.engine, ({ state }) => state.isPlaying);
  const next = view.isUpNextShown ? view.episodeCursor?.nextEpisode : null;
  const isUpNext = Boolean(next);
  useEffect(() => {
    if (!isUpNext) return;
    // The hint explains the card, so its button has nothing to open.
    featureHints.maybeShowFeatureHint('autoplayNext', () => {});
    return () => featureHints.dismissFeatureHint('autoplayNext');
  }, [isUpNext, featureHints]);
  const isFree = view.intro === null && !view.isXRayOpen;
  const segment = (isTvDevice ? skipPromptOwnsKeys(page) : isFree) ? view.skipSegment : null;
  return (
    <>
      <div className={styles.prompts} style={{ '--covered': `${view.coveredBelow}px` } as CSSProperties}>
        <AnimatePresence>
          {segment && (
            <SkipSegmentButton key={segment.kind} kind={segment.kind} onSkip={() => upNext.skip()} />
          )}
        </AnimatePresence>
        {next && (
          <NextEpisodeOverlay
            key={next.id}
            nextEpisode={next}
            series={{ name: view.title, posterUrl: view.posterUrl, backdropUrl: view.backdropUrl }}
            isVisible={!view.isCovered && (isTvDevice ? upNextOwnsKeys(page) : isFree)}
            onNext={() => void episodes.playNext()}
            onCancel={() => upNext.dismiss()}
          />
        )}
      </div>
      {view.nextSeason && view.episode && (
        <SeasonCompletedOverlay
          completedSeason={view.episode.season}
          nextSeason={view.nextSeason}
          onContinue={() => void episodes.continueWithNextSeason()}
          onExit={() => page.exitPlayer()}
        />
      )}
    </>
  );
}
