import type * as Api from '#api/index.ts';
import type { SessionStore } from '#core/auth/session_store.ts';
import { Latest } from '#core/latest.ts';
import { textOf } from '#core/read_values.ts';
import type { Destinations } from '#core/services/destinations.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { InteractionService } from '#core/services/interaction_service.ts';
import type { ProfileStore, ProfileSwitcher } from '#features/profiles';
import type { AppNavigator } from '#kit/navigation/navigator.ts';
import type { NotificationInbox } from '../stores/notification_inbox.ts';
import { extractDeepLink, linkedTitle, type NotificationLink } from './app_notification.ts';

type TapSource = 'push' | 'inapp';

interface NotificationNavigatorOptions {
  session: Pick<SessionStore, 'hasSession'>;
  destinations: Pick<Destinations, 'hasShell' | 'subscribe'>;
  navigator: Pick<AppNavigator, 'canPop' | 'pop'>;
  profiles: Pick<ProfileStore, 'active' | 'profileList' | 'bootstrap'>;
  profileSwitcher: Pick<ProfileSwitcher, 'switchProfile'>;
  inbox: Pick<NotificationInbox, 'markAsRead'>;
  interactions: Pick<InteractionService, 'trackInteraction'>;
  /** Resolves with whether the link led somewhere. */
  openRoute(link: NotificationLink): Promise<boolean>;
}

/**
 * Opens what a tapped notification points at. The last tap made while there is no main shell waits for one.
 */
export class NotificationNavigator {
  #pending: { data: Api.Unread<Api.PushedData>; source: TapSource } | null = null;
  readonly #taps = new Latest();
  readonly #stopListening: () => void;

  constructor(private readonly options: NotificationNavigatorOptions) {
    this.#stopListening = options.destinations.subscribe(() => {
      if (this.#pending) void this.handleNotificationTap(this.#pending.data, this.#pending.source);
    });
  }

  /** Resolves with whether a screen was opened. Never rejects. */
  async handleNotificationTap(data: Api.Unread<Api.PushedData>, source: TapSource) {
    const { session, destinations, inbox, interactions, openRoute } = this.options;
    const tap = this.#taps.next();
    this.#pending = null;
    if (!session.hasSession()) return false;
    if (!destinations.hasShell) {
      this.#pending = { data, source };
      return false;
    }
    if (source === 'push') await this.#switchTo(textOf(data.profileId)).catch(ignoreExpectedFailure);
    const link = extractDeepLink(data);
    if (!link || !tap.isCurrent || !(await openRoute(link).catch(ignoreExpectedFailure))) return false;

    const id = textOf(data.notificationId);
    if (id) void inbox.markAsRead(id);
    const { tmdbId, kind } = linkedTitle(link.params);
    interactions.trackInteraction({
      tmdbId,
      interactionType: 'NOTIFICATION_OPEN',
      mediaType: kind === 'series' ? 'SERIES' : 'MOVIE',
      metadata: {
        notificationType: textOf(data.notificationType) ?? 'unknown',
        screen: link.screen,
        source,
      },
    });
    return true;
  }

  reset() {
    this.#taps.cancel();
    this.#pending = null;
  }

  dispose() {
    this.reset();
    this.#stopListening();
  }

  async #switchTo(profileId: string | null) {
    const { profiles, profileSwitcher, navigator } = this.options;
    if (!profileId) return;
    const isKnown = () => profiles.profileList.some(({ id }) => id === profileId);
    if (!isKnown()) await profiles.bootstrap();
    if (!isKnown()) return;
    // Open pages, the player among them, would go on under the wrong profile.
    if (profiles.active?.id !== profileId) while (navigator.canPop) navigator.pop();
    // For the active profile this only waits for a switch that is still running.
    await profileSwitcher.switchProfile(profileId);
  }
}
