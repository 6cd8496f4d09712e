import type { BuiltInPick } from '../data/built_in_picks.ts';
import { followForEntry, knownSport } from '../data/event_presentation.ts';
import type { AgendaEntry, FollowEntity, FollowSuggestion, SportsEvent } from '../data/records.ts';
import { normalizeSportsName, sportsNamesOverlap } from '../data/sports_names.ts';

interface Named {
  readonly name: string;
  readonly sport?: string | null;
}

export interface FollowTarget {
  readonly entityType: 'team' | 'competition';
  readonly name: string;
}

/**
 * An equal name wins over one that only contains, or is part of, a wanted one. Two known sports never match.
 */
function findByName<Item extends Named>(
  items: readonly Item[],
  names: readonly string[],
  sport?: string | null,
) {
  const candidates = items.filter((item) => {
    const sports = [knownSport(item.sport), knownSport(sport)];
    return sports[0] === sports[1] || sports.includes('other');
  });
  const keys = names.map(normalizeSportsName).filter(Boolean);
  return (
    candidates.find((item) => keys.includes(normalizeSportsName(item.name))) ??
    candidates.find((item) => names.some((name) => sportsNamesOverlap(item.name, name))) ??
    null
  );
}

type Identified = Pick<FollowEntity, 'source' | 'externalId' | 'entityType'>;
const isSameEntity = (a: Identified, b: Identified) =>
  a.source === b.source && a.externalId === b.externalId && a.entityType === b.entityType;

export const findFollowForSuggestion = (suggestion: FollowSuggestion, follows: readonly FollowEntity[]) =>
  follows.find(({ id }) => id === suggestion.followId) ??
  follows.find((follow) => isSameEntity(follow, suggestion)) ??
  null;

/** Legacy follows may have no id of the sports data source, so they are recognised by name. */
export const findFollowForPick = (pick: BuiltInPick, follows: readonly FollowEntity[]) =>
  follows.find((follow) => isSameEntity(follow, { ...pick, source: 'thesportsdb' })) ??
  findByName(
    follows.filter(({ legacy }) => legacy),
    [pick.name, ...pick.aliases],
    pick.sport,
  );

/**
 * The follow that put the match on the agenda, or that of one of its teams for a
 * match that was found otherwise.
 */
export const followOfMatch = (entry: AgendaEntry, follows: readonly FollowEntity[]) => {
  const { home, away, competitionLabel, sport } = entry.event;
  const names = [home, away, competitionLabel].filter((name) => name !== null);
  return followForEntry(entry, follows) ?? findByName(follows, names, sport);
};

/** What a match's follow button offers, or null when everything is followed already. */
export function followTarget(entry: AgendaEntry, follows: readonly FollowEntity[]): FollowTarget | null {
  const { home, away, competitionLabel, sport } = entry.event;
  const isFollowed = (name: string) => findByName(follows, [name], sport) !== null;
  if (home && away) {
    const name = [home, away].find((team) => !isFollowed(team));
    return name ? { entityType: 'team', name } : null;
  }
  return competitionLabel && !isFollowed(competitionLabel) && !followForEntry(entry, follows)
    ? { entityType: 'competition', name: competitionLabel }
    : null;
}

export function pickFollowCandidate(
  results: readonly FollowSuggestion[],
  target: FollowTarget,
  sport: string,
) {
  const fitting = results.filter(
    (result) => result.entityType === target.entityType && result.sport === sport,
  );
  return findByName(fitting, [target.name]) ?? fitting[0] ?? null;
}

/** The other side of the event, if the follow is one of its two teams. */
export function opponentOf({ home, away }: SportsEvent, follow: FollowEntity) {
  if (!home || !away) return null;
  const sides = [
    { name: home, opponent: away },
    { name: away, opponent: home },
  ];
  return findByName(sides, [follow.name])?.opponent ?? null;
}
