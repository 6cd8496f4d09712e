/*
 * Declares which services the calendar's screens can reach, and the typed hook that hands them
 * out. The services are imported as types only, so this module creates none of them and loads none
 * of their code.
 */
import type { AuthHttpClient } from '#core/net/auth_http_client.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { TitleLinks } from '#features/catalogue';
import type { LiveTuner } from '#features/player';
import type { ScreenContext } from '#kit/screen_context.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { SourceWork } from '#sources/source_work.ts';
import type { CalendarProvider } from '../data/calendar/calendar_provider.ts';
import type { CalendarService } from '../data/calendar/calendar_service.ts';
import type { FoundReminderChecker } from '../data/calendar/found_reminder_checker.ts';

export interface CalendarServices {
  readonly calendarService: CalendarService;
  readonly calendar: CalendarProvider;
  readonly foundReminders: FoundReminderChecker;
  /** Screens of later features, to which an empty calendar leads. */
  readonly calendarLinks: {
    /**
     * The result is `unknown`, so callers have nothing to wait for, unlike the setup of teams
     * below.
     */
    openAddFavourites(screen: ScreenContext): unknown;
    /** Resolves with true when the viewer has finished choosing teams. */
    openTvTeamsSetup(screen: ScreenContext): Promise<boolean>;
  };
}

/**
 * Whatever provides the context must supply these shared services as well as the calendar's own.
 */
export const useCalendar = servicesHook<
  CalendarServices & {
    readonly http: AuthHttpClient;
    readonly titleLinks: TitleLinks;
    readonly liveTuner: LiveTuner;
    readonly sourceWork: SourceWork;
    readonly featureUsage: FeatureUsageTracker;
  }
>();
