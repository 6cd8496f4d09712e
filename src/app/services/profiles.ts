import { offeredTasteSteps, openProfileTasteWizard } from '#features/onboarding';
import { ProfileService, type ProfileServices, ProfileStore, ProfileSwitcher } from '#features/profiles';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends ProfileServices {}
}

export default {
  profiles(services) {
    const { http, platform, session } = services;
    const { preferences } = platform;
    const profiles = new ProfileStore({ service: new ProfileService(http), http, preferences, session });
    // A deletion is reported once, also where nobody has asked for the downloads yet.
    profiles.deletions.listen((id) => void services.downloads.removeDownloadsOf(id));
    return profiles;
  },
  profileSwitcher: ({ profiles, http, lifeCycles }) =>
    new ProfileSwitcher({ profiles, service: new ProfileService(http), http, lifeCycles }),
  profileLinks: ({ offers }) => ({
    openTasteWizard: async (screen, profileId) =>
      offeredTasteSteps(offers.offered).length > 0 && openProfileTasteWizard(screen, profileId),
  }),
} satisfies Builders<ProfileServices>;

export const lifeCycle: LifeCycle = {
  turn: 'first',
  loadAtStart: [{ step: 'profile', load: ({ profileSwitcher }) => profileSwitcher.start() }],
  // A main profile without a name is called by a word of the viewer's language.
  // Other devices send no message when they change one.
  refreshOnReturn: ({ profiles }) => profiles.bootstrap(),
  reloadAfter: [{ subjects: ['language'], reload: ({ profiles }) => profiles.bootstrap() }],
  resetForAccount: [
    ({ profileSwitcher }) => profileSwitcher.reset(),
    ({ profiles }) => profiles.reset(),
    ({ profiles }) => profiles.clearActiveProfileKeys(),
  ],
};
