/*
 * Types the hook through which match screens take their services from context. The hook's type
 * adds the playlists and the playback activity to the two members that `MatchServices` declares.
 */
import type { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { PlaylistProvider } from '#features/playlists';
import { servicesHook } from '#kit/services_context.ts';
import type { FollowEditor } from './follows/follow_editor.ts';
import type { MatchDetailCache } from './match/match_detail_cache.ts';

export interface MatchServices {
  readonly followEditor: FollowEditor;
  readonly matchDetailCache: MatchDetailCache;
}

export const useMatches = servicesHook<
  MatchServices & { readonly playlists: PlaylistProvider; readonly playback: PlaybackActivity }
>();
