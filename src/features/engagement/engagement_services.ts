/*
 * Describes what the screens of this feature may read and makes the hook that hands it to them.
 * The feature's own three services form the base type, and the context adds what it borrows from
 * the rest of the app. Apart from `servicesHook`, the imports are types, so they load nothing at
 * run time.
 */
import type { SessionStore } from '#core/auth/session_store.ts';
import type { DeviceRecord } from '#core/device_facts.ts';
import type { Destinations } from '#core/services/destinations.ts';
import type { EngagementEvents } from '#core/services/engagement_events.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { Offers } from '#core/services/offers.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { Platform } from '#platform/platform.ts';
import type { FeedbackService } from './services/feedback_service.ts';
import type { EngagementPromptStore } from './stores/engagement_prompt_store.ts';
import type { FeatureHintsStore } from './stores/feature_hints_store.ts';

export interface EngagementServices {
  readonly feedback: FeedbackService;
  readonly featureHints: FeatureHintsStore;
  readonly engagementPrompts: EngagementPromptStore;
}

/** The services that the feedback and discovery screens read. */
export interface EngagementContext extends EngagementServices {
  readonly device: DeviceRecord;
  readonly offers: Offers;
  readonly platform: Platform;
  readonly session: SessionStore;
  /**
   * Either value can be null, so a screen has to cope without it.
   */
  readonly environment: Readonly<Record<'communityUrl' | 'supportEmail', string | null>>;
  readonly featureUsage: FeatureUsageTracker;
  readonly destinations: Destinations;
  readonly engagement: EngagementEvents;
  readonly playlists: {
    /**
     * With `unknown` elements, a screen can count the playlists but not read their fields without
     * narrowing.
     */
    readonly playlists: readonly unknown[];
    readonly filmKeyHint: 'filmKeyHint' | 'filmKeyRefused' | null;
  };
}
export const useEngagement = servicesHook<EngagementContext>();
