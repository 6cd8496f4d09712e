import { servicesHook } from '#kit/services_context.ts';
import type { ProfileProvider } from './providers/profile_provider.ts';

export interface ProfileServices {
  readonly profiles: ProfileProvider;
}
export const useProfiles = servicesHook<ProfileServices>();
