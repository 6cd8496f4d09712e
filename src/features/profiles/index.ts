export { ProfileSelection } from './pages.ts';
export { type ProfileServices, useProfiles } from './profile_services.ts';
export { ProfileAvatar } from './screens/profile_avatar.tsx';
export { ProfileService } from './services/profile_service.ts';
export {
  SUBTITLES_OFF,
  type TrackChoice,
  type TrackNames,
  withAudio,
  withSubtitle,
} from './services/track_choice.ts';
export { ProfileStore } from './stores/profile_store.ts';
export { ProfileSwitcher } from './stores/profile_switcher.ts';
