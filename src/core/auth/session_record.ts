import type { Session, User } from '@supabase/supabase-js';

/** The signed-in user, as screens show them. */
export interface UserRecord {
  id: string;
  /** Empty for guests. */
  email: string;
  username: string | null;
  createdAt: string | null;
}

export const userRecordOf = ({ id, email, user_metadata, created_at }: User): UserRecord => ({
  id,
  email: email ?? '',
  username: typeof user_metadata?.username === 'string' ? user_metadata.username : null,
  createdAt: created_at ?? null,
});

export function readUser(value: unknown): UserRecord | null {
  const user = value as Partial<UserRecord> | null;
  if (typeof user?.id !== 'string') return null;
  return { email: '', username: null, createdAt: null, ...user, id: user.id };
}

/** Parses a stored or received session. Returns null for anything else. */
export function readSession(value: unknown): Session | null {
  const session = value as Partial<Session> | null | undefined;
  const isSession =
    typeof session?.access_token === 'string' &&
    typeof session.refresh_token === 'string' &&
    typeof session.user?.id === 'string';
  return isSession ? (session as Session) : null;
}
