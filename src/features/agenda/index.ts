export { useMinuteClock } from '#kit/use_minute_clock.ts';
export { type CalendarServices, useCalendar } from './calendar/calendar_services.ts';
export { openNextUpPage } from './calendar/pages.ts';
export { showChannelChooser } from './cards/channel_chooser.tsx';
export { ChannelLogoBox, CrestPair, EventCrest, SportsImage } from './cards/crests.tsx';
export { LiveBadge, LiveProgressBar } from './cards/small_views.tsx';
export { sportIcon } from './cards/sport_icon.ts';
export { teamColor } from './cards/team_color.ts';
export { useEventPlayback } from './cards/use_event_playback.ts';
export { CalendarProvider } from './data/calendar/calendar_provider.ts';
export { CalendarService } from './data/calendar/calendar_service.ts';
export { isLiveNow } from './data/calendar/event_state.ts';
export { FoundReminderChecker } from './data/calendar/found_reminder_checker.ts';
export { NextUpTabBadge } from './next_up/next_up_tab_badge.tsx';
export { AgendaSnapshotFile } from './sports/data/agenda_snapshot.ts';
export { AgendaStore } from './sports/data/agenda_store.ts';
export { ChannelMatcher } from './sports/data/channel_matcher.ts';
export { DiscoveryClient } from './sports/data/discovery_client.ts';
export {
  canWatchNow,
  channelAvailability,
  competitionText,
  distinctCandidateNames,
  distinctChannelOptions,
  formatClockTime,
  isGuessedBroadcast,
  isLiveOrNear,
  kickoffText,
  liveMinute,
  liveProgress,
  localizedText,
  matchTitle,
  primaryChannel,
  scoreText,
  sportLabelKey,
  teamsDirection,
} from './sports/data/event_presentation.ts';
export { parseAgendaHighlight, parseSportsEvent, parseTonight } from './sports/data/read_records.ts';
export {
  type AgendaHighlight,
  type EventChannel,
  entryOfEvent,
  type SportsEvent,
  type TonightEpisode,
} from './sports/data/records.ts';
export { TeamCrestCache } from './sports/data/team_crest_cache.ts';
export { FollowEditor } from './sports/follows/follow_editor.ts';
export { MatchDetailCache } from './sports/match/match_detail_cache.ts';
export { channelStatusText } from './sports/match/match_presentation.ts';
export {
  FollowPickerStep,
  openFollowPicker,
  openMatchDetailPage,
  TvAgendaScreen,
} from './sports/match_pages.ts';
export type { MatchServices } from './sports/match_services.ts';
export { AgendaScreen } from './sports/pages.ts';
export {
  type SportsServices,
  useChannelMatcher,
  useCrests,
  useMatchedEvent,
  useSports,
} from './sports/sports_services.ts';
export { useLiveTick } from './sports/use_live_tick.ts';
export { useQuickReminders, useReminder } from './use_reminder.ts';
