import { useEffect, useMemo, useState } from 'react';
import { useCatalogue } from '#features/catalogue';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useMatchedEvent } from '../agenda_services.ts';
import type { MatchedEvent } from '../data/channels/where_to_watch.ts';
import type { AgendaEntry, SportsEvent } from '../data/records.ts';
import { useLiveTick } from '../use_live_tick.ts';
import { effectiveMatchEvent, withoutChannels } from './match_presentation.ts';
import { matchWatchOptions } from './watch_options.ts';

/**
 * An event with everything that can be learned about it. The requests wait for `settleMs`, so that moving through a
 * list sends none for the matches passed over.
 */
export function useMatch(given: SportsEvent, settleMs: number) {
  const { matchDetailCache: cache, playlists } = useAgenda();
  const playlistId = useNotifier(playlists, (store) => store.activePlaylist?.id);
  const loaded = useNotifier(cache, () => cache.get(given.id));

  // biome-ignore lint/correctness/useExhaustiveDependencies: the cache holds a match once for each playlist
  useEffect(() => {
    if (cache.isFresh(given.id)) return;
    const request = new AbortController();
    const timer = setTimeout(() => void cache.loadMatchDetail(given.id, request.signal), settleMs);
    return () => {
      clearTimeout(timer);
      request.abort();
    };
  }, [cache, given.id, playlistId, settleMs]);

  useLiveTick(true, (signal) => {
    if (given.status === 'live' || !cache.isFresh(given.id)) void cache.loadMatchDetail(given.id, signal);
  });

  // The playlist can change under an open page, for example from another device.
  const [playlistOf] = useState(() => new WeakMap<SportsEvent, string | undefined>());
  if (!playlistOf.has(given)) playlistOf.set(given, playlistId);
  const isForeign = playlistOf.get(given) !== playlistId;
  const event = useMatchedEvent(
    useMemo(
      () => effectiveMatchEvent(isForeign ? withoutChannels(given) : given, loaded),
      [given, isForeign, loaded],
    ),
  );
  return {
    event,
    detail: loaded?.detail ?? null,
    isLoaded: loaded !== null,
    options: useWatchOptions(event),
  };
}

/** Follows the agenda, so that a new score shows while the page of a match is open. */
export function useCurrentEntry(opened: AgendaEntry) {
  const entry = useNotifier(useAgenda().agendaStore, (store) => store.findEntry(opened.event.id));
  // Search opens matches too, and the agenda held by then can be hours older than the entry.
  const [entryAtOpening] = useState(entry);
  return entry && entry !== entryAtOpening ? entry : opened;
}

export function useWatchOptions(event: MatchedEvent) {
  const { liveTv } = useCatalogue();
  useNotifier(liveTv, (store) => store.channels);
  return matchWatchOptions(event, (streamId) => liveTv.channelByStreamId(streamId));
}
