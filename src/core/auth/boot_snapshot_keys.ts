/**
 * Keys of what the last run showed to a user, so that the next one starts without waiting for the backend.
 * They are preferences, except for the active playlist's password, which is a secret.
 */
export const bootActiveKey = (userId: string) => `boot_active_${userId}`;
export const bootXtreamPasswordKey = (userId: string) => `boot_xtream_pw_${userId}`;
export const bootProfilesKey = (userId: string) => `boot_profiles_${userId}`;
/** A profile that was chosen, but not yet confirmed. */
export const bootPendingProfileKey = (userId: string) => `boot_pending_profile_${userId}`;
/** Audio and subtitles that were chosen, but not yet confirmed. */
export const bootUnsentTracksKey = (userId: string) => `boot_unsent_tracks_${userId}`;
export const bootLiveFavouritesKey = (userId: string, profileId: string) =>
  `boot_live_favs_${userId}_${profileId}`;
export const bootBookmarksKey = (userId: string, profileId: string) =>
  `boot_bookmarks_${userId}_${profileId}`;
export const KEPT_PROGRESS = 'boot_kept_progress_';
/** Watch progress that only this device knows. What the backend has not got yet stays after a sign-out. */
export const bootKeptProgressKey = (userId: string, profileId: string) =>
  `${KEPT_PROGRESS}${userId}_${profileId}`;

const PROFILE_KEYS = [bootLiveFavouritesKey, bootBookmarksKey];

/** Whether the key holds something of any profile of this user. */
export const isBootProfileScopedKey = (userId: string, key: string) =>
  PROFILE_KEYS.some((keyOf) => key.startsWith(keyOf(userId, '')));
