import { AuthService } from '#core/auth/auth_service.ts';
import { PartnerCodeStore } from '#core/auth/partner_code_store.ts';
import { SupabaseService } from '#core/auth/supabase_service.ts';
import { UserState } from '#core/auth/user_state.ts';
import { AuthHttpClient } from '#core/net/auth_http_client.ts';
import { BackendReachability } from '#core/net/backend_reachability.ts';
import { deviceNameHeader } from '#core/net/device_name_header.ts';
import { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import { InteractionService } from '#core/services/interaction_service.ts';
import { PairingService } from '#features/accounts';
import { foldToAscii } from '#text/title_keys.ts';
import type { Builders } from '../services.ts';

interface SessionServices {
  readonly session: SupabaseService;
  readonly http: AuthHttpClient;
  readonly auth: AuthService;
  readonly partnerCodes: PartnerCodeStore;
  /** Of televisions with phones. */
  readonly pairing: PairingService;
  readonly reachability: BackendReachability;
  readonly interactions: InteractionService;
  readonly featureUsage: FeatureUsageTracker;
  /** Features that hold something of the user add how it is forgotten. */
  readonly userState: UserState;
}
declare module '../services.ts' {
  interface Services extends SessionServices {}
}

export default {
  userState: ({ cacheManager }) => {
    const userState = new UserState();
    userState.onReset('cache', () => cacheManager.deleteCachedByPrefix(''));
    return userState;
  },
  session: ({ platform, environment, userState }) =>
    new SupabaseService({ platform, environment, userState }),
  http: ({ platform, environment, session, device, texts, userState }) => {
    const http = new AuthHttpClient({
      http: platform.http,
      backendApiBase: environment.backendApiBase,
      session,
      device,
      deviceNameHeader:
        device.deviceName && deviceNameHeader(device.deviceName, foldToAscii(device.deviceName)),
      language: () => texts.language,
    });
    userState.onReset('activeProfile', async () => {
      http.currentProfileId = null;
      const chosen = platform.preferences.keys().filter((key) => key.startsWith('active_profile_'));
      await Promise.all(chosen.map((key) => platform.preferences.remove(key)));
    });
    return http;
  },
  reachability: ({ platform, session, device, environment }) =>
    new BackendReachability({ platform, session, device, environment }),
  partnerCodes: ({ platform, http }) => new PartnerCodeStore(platform.preferences, http),
  pairing: ({ http }) => new PairingService(http),
  auth: ({ session, http, platform: { device }, reachability, partnerCodes, texts }) =>
    new AuthService({ session, http, device, reachability, partnerCodes, texts }),
  interactions: ({ http, session, userState }) => {
    const interactions = new InteractionService(http, () => session.hasSession());
    userState.onReset('interactions', () => interactions.forget());
    return interactions;
  },
  featureUsage: ({ platform }) => new FeatureUsageTracker(platform.preferences),
} satisfies Builders<SessionServices>;
