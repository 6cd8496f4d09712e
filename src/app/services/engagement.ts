import {
  EngagementPromptStore,
  type EngagementServices,
  FeatureHintsStore,
  FeedbackService,
} from '#features/engagement';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends EngagementServices {}
}

export default {
  feedback: ({ http, session, device, appLanguage, playlists }) =>
    new FeedbackService({ http, session, device, language: () => appLanguage.code, playlists }),
  featureHints: ({ featureUsage, device, offers, destinations }) =>
    new FeatureHintsStore(featureUsage, { device, offers, destinations }),
  engagementPrompts: ({ platform: { preferences, device }, session, environment }) =>
    new EngagementPromptStore({ preferences, openOutside: device.openOutside, session, environment }),
} satisfies Builders<EngagementServices>;

export const lifeCycle: LifeCycle = {
  resetForAccount: ({ featureHints }) => featureHints.dismissFeatureHint(),
};
