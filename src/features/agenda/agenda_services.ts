import { startTransition, useEffect, useMemo, useState } from 'react';
import type { BackendClient } from '#core/net/backend_client.ts';
import type { Destinations } from '#core/services/destinations.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { TitleLinks } from '#features/catalogue';
import type { PlaylistStore } from '#features/playlists';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import { servicesHook } from '#kit/services_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { AgendaStore } from './data/agenda_store.ts';
import type { CalendarService } from './data/calendar/calendar_service.ts';
import type { CalendarStore } from './data/calendar/calendar_store.ts';
import type { FoundReminderChecker } from './data/calendar/found_reminder_checker.ts';
import type { ChannelMatcher } from './data/channels/channel_matcher.ts';
import type { TeamCrestCache } from './data/crests/team_crest_cache.ts';
import type { DiscoveryClient } from './data/discovery_client.ts';
import type { Agenda, SportsEvent } from './data/records.ts';
import type { FollowEditor } from './follows/follow_editor.ts';
import type { MatchDetailCache } from './match/match_detail_cache.ts';

export interface AgendaServices {
  readonly discovery: DiscoveryClient;
  readonly agendaStore: AgendaStore;
  readonly crests: TeamCrestCache;
  readonly channelMatcher: ChannelMatcher;
  readonly followEditor: FollowEditor;
  readonly matchDetailCache: MatchDetailCache;
  readonly calendarService: CalendarService;
  readonly calendar: CalendarStore;
  readonly foundReminders: FoundReminderChecker;
  /** Screens of later features. */
  readonly agendaLinks: {
    /** Resolves when the viewer has closed it. */
    openFavouriteSeries(screen: ScreenContext): Promise<unknown>;
    openAddFavourites(screen: ScreenContext): unknown;
    /** Resolves with true when the viewer has finished choosing teams. */
    openTvTeamsSetup(screen: ScreenContext): Promise<boolean | undefined>;
  };
}

export const useAgenda = servicesHook<
  AgendaServices & {
    readonly http: BackendClient;
    readonly titleLinks: TitleLinks;
    readonly destinations: Destinations;
    readonly featureUsage: FeatureUsageTracker;
    readonly playlists: PlaylistStore;
    readonly playback: PlaybackActivity;
    /** With `force` it asks for the permission to notify even if that was refused before. */
    readonly pushPermission: { maybeShow(options: { force: boolean }): Promise<void> };
  }
>();

/** Returns the crest lookups, and renders the component again when crests have been learned. */
export function useCrests() {
  const { crests } = useAgenda();
  useNotifier(crests, (cache) => cache.revision);
  return crests;
}

/** Returns the matcher, and renders the component again whenever a lookup may give another result. */
export function useChannelMatcher() {
  const { channelMatcher } = useAgenda();
  useNotifier(channelMatcher, (matcher) => matcher.indexRevision);
  useAskAgain(channelMatcher);
  return channelMatcher;
}

export const useMatchedEvent = (event: SportsEvent) => useChannelMatcher().withChannelMatches(event);

export function useMatchedEntries(agenda: Agenda | null) {
  const { channelMatcher: matcher } = useAgenda();
  useAskAgain(matcher);
  const [revision, setRevision] = useState(matcher.indexRevision);
  useEffect(() => {
    // A new index changes every row at once (70 ms for 40 rows). In a transition that work is split up.
    const update = () => startTransition(() => setRevision(matcher.indexRevision));
    update();
    return matcher.subscribe(update);
  }, [matcher]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision stands for the matcher's index
  return useMemo(() => matcher.matchAgendaChannels(agenda), [agenda, matcher, revision]);
}
