import type { SupabaseService } from '#core/auth/supabase_service.ts';
import type { DeviceRecord } from '#core/device_facts.ts';
import type { Destinations } from '#core/services/destinations.ts';
import type { EngagementEvents } from '#core/services/engagement_events.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { Platform } from '#platform/platform.ts';
import type { EngagementPromptService } from './providers/engagement_prompt_service.ts';
import type { FeatureHintsProvider } from './providers/feature_hints_provider.ts';
import type { FeedbackService } from './services/feedback_service.ts';

export interface EngagementServices {
  readonly feedback: FeedbackService;
  readonly featureHints: FeatureHintsProvider;
  readonly engagementPrompts: EngagementPromptService;
}

/** The services that the feedback and discovery screens read. */
export interface EngagementContext extends EngagementServices {
  readonly device: DeviceRecord;
  readonly platform: Platform;
  readonly session: SupabaseService;
  readonly environment: Readonly<Record<'communityUrl' | 'supportEmail', string | null>>;
  readonly featureUsage: FeatureUsageTracker;
  readonly destinations: Destinations;
  readonly engagement: EngagementEvents;
  readonly playlists: { readonly playlists: readonly unknown[] };
}
export const useEngagement = servicesHook<EngagementContext>();
