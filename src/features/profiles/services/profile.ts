/** One viewer of an account. A changed profile is a new record. */
export interface Profile {
  readonly id: string;
  /** Of the account that it belongs to. */
  readonly userId: string;
  readonly name: string;
  readonly avatarUrl: string | null;
  readonly avatarId: string | null;
  /** The backend serves it when a call names no other. */
  readonly isMain: boolean;
  readonly activePlaylistId: string | null;
  readonly position: number;
  /** What the viewer chose for a stream, by the player's key of that stream: see `TrackChoice`. */
  readonly trackPreferences: Readonly<Record<string, unknown>>;
  readonly createdAt: string;
}

/** Null for what is no profile at all. */
export function readProfile(value: unknown): Profile | null {
  if (!isRecord(value)) return null;
  return {
    id: idOf(value.id),
    userId: idOf(value.userId),
    name: textOf(value.name) ?? '',
    avatarUrl: textOf(value.avatarUrl),
    avatarId: textOf(value.avatarId),
    isMain: value.isMain === true,
    activePlaylistId: textOf(value.activePlaylistId),
    position: Number.isInteger(value.position) ? (value.position as number) : 0,
    trackPreferences: isRecord(value.trackPreferences) ? { ...value.trackPreferences } : {},
    createdAt: textOf(value.createdAt) ?? new Date().toISOString(),
  };
}

export interface AvatarOption {
  readonly id: string;
  /** Its first letter stands in for a picture that does not come. */
  readonly name: string;
  readonly url: string;
  readonly category: string;
}
/** By category, in the order in which they are offered. */
export type AvatarCatalogue = ReadonlyMap<string, readonly AvatarOption[]>;

export function readAvatars(data: unknown): AvatarCatalogue {
  const answer = isRecord(data) ? data : {};
  const groups = isRecord(answer.avatars) ? answer.avatars : answer;
  return new Map(
    Object.entries(groups).map(([category, rows]) => [
      category,
      (Array.isArray(rows) ? rows : []).filter(isRecord).map((row) => ({
        id: idOf(row.id),
        name: textOf(row.name) ?? '',
        url: textOf(row.imageUrl) ?? textOf(row.url) ?? '',
        category: textOf(row.category) ?? '',
      })),
    ]),
  );
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const textOf = (value: unknown) => (typeof value === 'string' ? value : null);
/** Some answers number their ids. */
const idOf = (value: unknown) => (value === undefined || value === null ? '' : String(value));
