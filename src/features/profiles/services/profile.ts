import type * as Api from '#api/index.ts';
import type { MembersAt } from '#core/net/backend_client.ts';
import { isObject, objectsOf, textOf } from '#core/read_values.ts';

/** One viewer of an account. A changed profile is a new record. */
export interface Profile {
  readonly id: string;
  /** The account that the profile belongs to. */
  readonly userId: string;
  readonly name: string;
  readonly avatarUrl: string | null;
  readonly avatarId: string | null;
  /** The backend uses this profile when a request names none. */
  readonly isMain: boolean;
  readonly activePlaylistId: string | null;
  readonly position: number;
  /** What the viewer chose for a stream, by the player's key of that stream: see `TrackChoice`. */
  readonly trackPreferences: Readonly<Record<string, unknown>>;
}

/** Returns null for a value that is not a profile. */
export function readProfile(value: unknown): Profile | null {
  if (!isObject(value)) return null;
  const row: Api.Unread<Api.Profile> = value;
  return {
    id: textOf(row.id) ?? '',
    userId: textOf(row.userId) ?? '',
    name: textOf(row.name) ?? '',
    avatarUrl: textOf(row.avatarUrl),
    avatarId: textOf(row.avatarId),
    isMain: row.isMain === true,
    activePlaylistId: textOf(row.activePlaylistId),
    position: Number.isInteger(row.position) ? (row.position as number) : 0,
    trackPreferences: isObject(row.trackPreferences) ? { ...row.trackPreferences } : {},
  };
}

export interface AvatarOption {
  readonly id: string;
  /** Its first letter is shown if the picture fails to load. */
  readonly name: string;
  readonly url: string;
}
/** The avatars by category, in display order. */
export type AvatarCatalogue = ReadonlyMap<string, readonly AvatarOption[]>;

export function readAvatars(data: unknown): AvatarCatalogue {
  const answer: MembersAt<'/profiles/avatars'> = isObject(data) ? data : {};
  const groups = isObject(answer.avatars) ? answer.avatars : answer;
  return new Map(
    Object.entries(groups).map(([category, rows]) => [
      category,
      objectsOf(rows).map((row: Api.Unread<Api.Avatar>) => ({
        id: textOf(row.id) ?? '',
        name: textOf(row.name) ?? '',
        url: textOf(row.imageUrl) ?? textOf(row.url) ?? '',
      })),
    ]),
  );
}
