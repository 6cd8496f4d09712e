import type { Viewer } from '#core/auth/viewer.ts';
import type { Services } from './services.ts';

/** Whose data the backend is asked for. Null while nobody is signed in. */
export function viewerOf({ session, http }: Pick<Services, 'session' | 'http'>): Viewer | null {
  const userId = session.currentUserId();
  return userId ? { userId, profileId: http.currentProfileId } : null;
}

/**
 * The id under which choices are kept on this device: each profile has its own, and before one is active the
 * account has.
 */
export const choicesOwner = ({ session, http }: Pick<Services, 'session' | 'http'>) =>
  http.currentProfileId ?? session.currentUserId();
