import { startTransition, useEffect, useMemo, useState } from 'react';
import type { ScreenContext } from '#kit/screen_context.ts';
import { servicesHook } from '#kit/services_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { AgendaStore } from './data/agenda_store.ts';
import type { ChannelMatcher } from './data/channel_matcher.ts';
import type { DiscoveryClient } from './data/discovery_client.ts';
import type { Agenda, SportsEvent } from './data/records.ts';
import type { TeamCrestCache } from './data/team_crest_cache.ts';

export interface SportsServices {
  readonly discovery: DiscoveryClient;
  readonly agendaStore: AgendaStore;
  readonly crests: TeamCrestCache;
  readonly channelMatcher: ChannelMatcher;
  /** A screen of a later feature. It resolves when that has closed. */
  readonly agendaLinks: { openFavoriteSeries(screen: ScreenContext): Promise<unknown> };
}
export const useSports = servicesHook<SportsServices>();

/** Returns the crest lookups, and renders the component again when crests have been learned. */
export function useCrests() {
  const { crests } = useSports();
  useNotifier(crests, (cache) => cache.revision);
  return crests;
}

/** Returns the matcher, and renders the component again whenever a lookup may give another result. */
export function useChannelMatcher() {
  const { channelMatcher } = useSports();
  useNotifier(channelMatcher, (matcher) => matcher.indexRevision);
  return channelMatcher;
}

export const useMatchedEvent = (event: SportsEvent) => useChannelMatcher().withChannelMatches(event);

export function useMatchedAgenda(agenda: Agenda | null) {
  const { channelMatcher: matcher } = useSports();
  const [revision, setRevision] = useState(matcher.indexRevision);
  useEffect(() => {
    // A new index changes every row at once (70 ms for 40 rows). In a transition that work is split up.
    const update = () => startTransition(() => setRevision(matcher.indexRevision));
    update();
    return matcher.subscribe(update);
  }, [matcher]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision stands for the matcher's index
  return useMemo(() => agenda && matcher.matchAgendaChannels(agenda), [agenda, matcher, revision]);
}
