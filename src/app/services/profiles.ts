import { ProfileProvider, ProfileService, type ProfileServices } from '#features/profiles';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends ProfileServices {}
}

export default {
  profiles: ({ http, platform: { preferences }, session }) =>
    new ProfileProvider({ service: new ProfileService(http), http, preferences, session }),
} satisfies Builders<ProfileServices>;

export const lifeCycle: LifeCycle = {
  turn: 'first',
  resetForAccount: [
    ({ profiles }) => profiles.resetProfiles(),
    ({ profiles }) => profiles.clearActiveProfileKeys(),
  ],
};
