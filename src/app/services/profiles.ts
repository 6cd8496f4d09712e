import { ProfileProvider, ProfileService, type ProfileServices } from '#features/profiles';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends ProfileServices {}
}

export default {
  profiles: ({ http, platform: { preferences }, session, userState }) => {
    const profiles = new ProfileProvider({ service: new ProfileService(http), http, preferences, session });
    userState.onReset('profiles', () => profiles.resetProfiles());
    return profiles;
  },
} satisfies Builders<ProfileServices>;
