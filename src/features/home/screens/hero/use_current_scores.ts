import { useCallback, useState } from 'react';
import { HOUR_MS } from '#core/days.ts';
import { isLiveOrNear, type SportsEvent, useAgenda, useEachMinute } from '#features/agenda';
import { usePlaylists } from '#features/playlists';

/** Shorter than any match, so one that began before and is missing from the live ones has ended. */
const SURELY_LISTED_MS = HOUR_MS;

/** A match that the backend no longer lists as live has ended with its latest score. */
const asOver = (event: SportsEvent): SportsEvent =>
  event.status === 'live' ? { ...event, status: 'finished', scores: event.liveScore } : event;

/**
 * Requests the scores of these matches every minute while one of them runs or is about to begin and the home
 * is in front. Returns a function that brings one of them up to date.
 */
export function useCurrentScores(matches: readonly SportsEvent[]) {
  const { discovery } = useAgenda();
  const { playlists } = usePlaylists();
  const [latest, setLatest] = useState<{ of: typeof matches; events: readonly SportsEvent[] }>();
  const load = async (signal: AbortSignal) => {
    const playlistId = playlists.activePlaylist?.id;
    const events = playlistId && (await discovery.fetchLiveEvents(playlistId, signal)).value;
    if (!events || signal.aborted) return;
    setLatest((previous) => {
      const before = previous?.of === matches ? previous.events : [];
      // It may have ended before the first of these requests.
      const begun = matches.filter(
        ({ status, startsAt }) =>
          status === 'live' && startsAt !== null && Date.now() - startsAt > SURELY_LISTED_MS,
      );
      const known = new Map([...begun, ...before].map((event) => [event.id, event]));
      for (const { id } of events) known.delete(id);
      return { of: matches, events: [...events, ...[...known.values()].map(asOver)] };
    });
  };
  const events = latest?.of === matches ? latest.events : null;
  const withScore = useCallback(
    (match: SportsEvent): SportsEvent => {
      const event = events?.find(({ id }) => id === match.id);
      if (!event) return match;
      const { status, minute, progress, liveScore, scores } = event;
      return { ...match, status, minute, progress, liveScore, scores };
    },
    [events],
  );
  useEachMinute((signal) => {
    if (matches.map(withScore).some(isLiveOrNear)) void load(signal);
  });
  return withScore;
}
