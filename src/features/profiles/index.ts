export { ProfileSelection } from './pages.ts';
export { type ProfileServices, useProfiles } from './profile_services.ts';
export { ProfileProvider } from './providers/profile_provider.ts';
export { ProfileSwitcher } from './providers/profile_switcher.ts';
export { ProfileAvatar } from './screens/profile_avatar.tsx';

export { ProfileService } from './services/profile_service.ts';
export { SUBTITLES_OFF, type TrackChoice, withAudio, withSubtitle } from './services/track_choice.ts';
