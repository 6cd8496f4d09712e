import { AuthService } from '#core/auth/auth_service.ts';
import { PartnerCodes } from '#core/auth/partner_codes.ts';
import { SessionStore } from '#core/auth/session_store.ts';
import { BackendClient } from '#core/net/backend_client.ts';
import { BackendReachability } from '#core/net/backend_reachability.ts';
import { deviceNameHeader } from '#core/net/device_name_header.ts';
import { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import { InteractionService } from '#core/services/interaction_service.ts';
import { TvPairingApi } from '#features/accounts';
import { foldToAscii } from '#text/title_keys.ts';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';
import { subjectOfCall } from '../subjects.ts';

interface SessionServices {
  readonly session: SessionStore;
  readonly http: BackendClient;
  readonly auth: AuthService;
  readonly partnerCodes: PartnerCodes;
  /** Pairs a television with a phone. */
  readonly pairing: TvPairingApi;
  readonly reachability: BackendReachability;
  readonly interactions: InteractionService;
  readonly featureUsage: FeatureUsageTracker;
}
declare module '../services.ts' {
  interface Services extends SessionServices {}
}

export default {
  session: ({ platform, environment, lifeCycles }) =>
    new SessionStore({ platform, environment, resetFeatures: () => lifeCycles.resetForAccount() }),
  http(services) {
    const { platform, environment, session, device, appLanguage } = services;
    const client = new BackendClient({
      http: platform.http,
      backendApiBase: environment.backendApiBase,
      session,
      device,
      deviceNameHeader:
        device.deviceName && deviceNameHeader(device.deviceName, foldToAscii(device.deviceName)),
      language: () => appLanguage.code,
      onWritten(method, path, profileId) {
        const subject = subjectOfCall(method, path);
        if (subject && profileId === client.currentProfileId) services.changes.note(subject);
      },
    });
    return client;
  },
  reachability: ({ platform, session, device, environment }) =>
    new BackendReachability({ platform, session, device, environment }),
  partnerCodes: ({ platform, http }) => new PartnerCodes(platform.preferences, http),
  pairing: ({ http }) => new TvPairingApi(http),
  auth: ({ session, http, platform: { device }, reachability, partnerCodes, texts }) =>
    new AuthService({ session, http, device, reachability, partnerCodes, texts }),
  interactions: ({ http, session }) => new InteractionService(http, () => session.hasSession()),
  featureUsage: ({ platform }) => new FeatureUsageTracker(platform.preferences),
} satisfies Builders<SessionServices>;

export const lifeCycle: LifeCycle = {
  turn: 'first',
  resetForAccount: ({ interactions }) => interactions.forget(),
};
