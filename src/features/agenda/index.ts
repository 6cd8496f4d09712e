export {
  type AgendaServices,
  useAgenda,
  useChannelMatcher,
  useCrests,
  useMatchedEvent,
} from './agenda_services.ts';
export { showChannelChooser } from './cards/channel_chooser.tsx';
export { ChannelLogoBox, CrestPair, EventCrest, SportsImage } from './cards/crests.tsx';
export { LiveBadge, LiveProgressBar } from './cards/small_views.tsx';
export { sportIcon } from './cards/sport_icon.ts';
export { teamColor } from './cards/team_color.ts';
export { useEventPlayback } from './cards/use_event_playback.ts';
export { channelStatusText } from './cards/watch_text.ts';
export { AgendaSnapshotFile } from './data/agenda_snapshot.ts';
export { AgendaStore } from './data/agenda_store.ts';
export type { CalendarEvent } from './data/calendar/calendar_event.ts';
export { CalendarService } from './data/calendar/calendar_service.ts';
export { CalendarStore } from './data/calendar/calendar_store.ts';
export { isLiveNow, isRelease } from './data/calendar/event_state.ts';
export { FoundReminderChecker } from './data/calendar/found_reminder_checker.ts';
export { ChannelMatcher } from './data/channels/channel_matcher.ts';
export { canWatchNow, type MatchedEvent, primaryChannel } from './data/channels/where_to_watch.ts';
export { TeamCrestCache } from './data/crests/team_crest_cache.ts';
export { isDaytime, isSameEvening } from './data/days.ts';
export { DiscoveryClient } from './data/discovery_client.ts';
export {
  competitionText,
  isLiveOrNear,
  kickoffText,
  liveMinute,
  liveProgress,
  localizedText,
  matchTitle,
  scoreText,
  sportLabelKey,
  teamsDirection,
} from './data/event_presentation.ts';
export {
  parseAgendaHighlight,
  parseFollowSuggestion,
  parseSportsEvent,
  parseTonight,
} from './data/read_records.ts';
export {
  type AgendaHighlight,
  type EventChannel,
  entryOfEvent,
  type FollowSuggestion,
  type SportsEvent,
  type TonightEpisode,
} from './data/records.ts';
export { shortTeamName } from './data/sports_names.ts';
export { FollowEditor } from './follows/follow_editor.ts';
export type { FollowTileData } from './follows/follow_tiles.ts';
export { FollowAvatar } from './follows/follow_views.tsx';
export { useFollowChoices } from './follows/use_follow_choices.ts';
export { useCanRemind } from './follows/use_match_follow.ts';
export { MatchDetailCache } from './match/match_detail_cache.ts';
export { NextUpTabBadge } from './next_up/next_up_tab_badge.tsx';
export {
  AgendaScreen,
  openFollowPicker,
  openMatchDetailPage,
  openNextUpPage,
  TvAgendaScreen,
} from './pages.ts';
export { useEachMinute } from './use_each_minute.ts';
export { useQuickReminders, useReminder } from './use_reminder.ts';
