/*
 * Picks the earliest unfinished agenda entry that belongs to a follow. Entries pass through
 * concernsFollow, where a shared follow id settles the matter before sports and normalized names
 * are compared, and the rest are sorted by start.
 */
import { knownSport } from './event_presentation.ts';
import type { Agenda, AgendaEntry, FollowEntity } from './records.ts';
import { normalizeSportsName } from './sports_names.ts';

/** True when the entry came through this follow, or names it without being of another sport. */
export function concernsFollow({ event, followedBy }: AgendaEntry, follow: FollowEntity) {
  if (followedBy.some(({ followId }) => followId === follow.id)) return true;
  const sports = [knownSport(event.sport), knownSport(follow.sport)];
  // A sport of "other" on either side leaves the decision to the names.
  if (sports[0] !== sports[1] && !sports.includes('other')) return false;
  const key = normalizeSportsName(follow.name);
  const names = [...followedBy.map(({ name }) => name), event.home, event.away];
  return key !== '' && names.some((name) => name && normalizeSportsName(name) === key);
}

export function nextMatchForFollow(agenda: Agenda | null, follow: FollowEntity) {
  // Entries without a start time sort last.
  const startOf = ({ event }: AgendaEntry) => event.startsAt ?? Number.MAX_SAFE_INTEGER;
  const coming = (agenda?.entries ?? []).filter(
    (entry) => entry.event.status !== 'finished' && concernsFollow(entry, follow),
  );
  return coming.sort((a, b) => startOf(a) - startOf(b))[0] ?? null;
}
