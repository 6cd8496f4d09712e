/*
 * Turns follows, search results, suggestions and built-in picks into one tile shape, so the views
 * need not know where a tile came from. Each builder looks up badge and texts, and those for
 * things that can be followed also look for a matching follow in the context. The tiles are then
 * grouped by sport, either the built-in picks alone or a merged list in which nothing offered
 * appears twice. These are pure functions of their input, so tiles have to be built again when the
 * follows change.
 */
import type { TFunction } from 'i18next';
import { formatLine } from '#kit/theme/formats.ts';
import { BUILT_IN_PICKS, type BuiltInPick, suggestionOfPick } from '../data/built_in_picks.ts';
import type { TeamCrestCache } from '../data/crests/team_crest_cache.ts';
import { firstOfEach, sportLabelKey } from '../data/event_presentation.ts';
import type { FollowEntity, FollowSuggestion } from '../data/records.ts';
import { shortTeamName } from '../data/sports_names.ts';
import { findFollowForPick, findFollowForSuggestion } from './follow_matching.ts';

/** A follow, a suggestion, a search result or a built-in pick, as the picker and the television show it. */
export interface FollowTileData {
  /**
   * Starts with a prefix for the origin, such as `f:` or `pick:`, so tiles for the same
   * competition can stand side by side without sharing a key.
   */
  readonly key: string;
  readonly name: string;
  readonly sport: string;
  readonly externalId: string | null;
  readonly badgeUrl: string | null;
  readonly isPlayer: boolean;
  readonly subtitle: string;
  readonly reason?: string;
  /**
   * The follow that matches this tile, or null if none is known. Null is not proof that it is
   * unfollowed, because the follows may have failed to load.
   */
  readonly follow: FollowEntity | null;
  /** What following it sends. */
  readonly request: FollowSuggestion | null;
}

export interface FollowSection {
  readonly sport: string;
  readonly tiles: readonly FollowTileData[];
}

export interface TileContext {
  readonly t: TFunction;
  readonly crests: Pick<TeamCrestCache, 'followBadgeUrl'>;
  readonly follows: readonly FollowEntity[];
}

/**
 * The league wins over the team: a player with both is described by sport and league, and the team
 * is used only when there is no league.
 */
const subtitleOf = (t: TFunction, sport: string, league?: string | null, team?: string | null) =>
  formatLine([
    t(sportLabelKey(sport)),
    league ? shortTeamName(league, 'competition') : team && shortTeamName(team),
  ]);

/**
 * Has no request, since it is followed already. A tap leads to the sheet through `follow` instead.
 */
export const tileOfFollow = (
  { t, crests }: Omit<TileContext, 'follows'>,
  follow: FollowEntity,
): FollowTileData => ({
  key: `f:${follow.id}`,
  name: shortTeamName(follow.name, follow.entityType),
  sport: follow.sport,
  externalId: follow.externalId,
  badgeUrl: crests.followBadgeUrl(follow),
  isPlayer: follow.entityType === 'player',
  subtitle: subtitleOf(t, follow.sport, follow.leagueName, follow.teamName),
  follow,
  request: null,
});

/**
 * The key includes source and type, because an external id alone need not be unique across them.
 * The name stays as the backend gave it, so that similar results can be told apart by their full
 * names.
 */
export const tileOfResult = (
  { t, crests, follows }: TileContext,
  result: FollowSuggestion,
): FollowTileData => ({
  key: `res:${result.source}:${result.entityType}:${result.externalId}`,
  name: result.name,
  sport: result.sport,
  externalId: result.externalId,
  badgeUrl: crests.followBadgeUrl(result),
  isPlayer: result.entityType === 'player',
  subtitle: result.label ?? t(sportLabelKey(result.sport)),
  follow: findFollowForSuggestion(result, follows),
  request: result,
});

export function tileOfSuggestion(context: TileContext, suggestion: FollowSuggestion): FollowTileData {
  const { externalId, name, entityType } = suggestion;
  // A suggested competition that is also a built-in pick takes the name of the pick, so both tiles
  // read the same. Other suggestions get a shortened name.
  const pick = BUILT_IN_PICKS.find(
    (pick) => pick.entityType === 'competition' && pick.externalId === externalId,
  );
  // The spread has to come first: key and name replace what `tileOfResult` set, while follow,
  // request and badge are kept.
  return {
    ...tileOfResult(context, suggestion),
    key: `sugg:${externalId}`,
    name: pick?.name ?? shortTeamName(name, entityType),
    reason: reasonText(context.t, suggestion),
  };
}

/**
 * A reason counts only with the detail that its text needs. `watched_channel` without a channel
 * falls through to the default text, as does a missing reason.
 */
function reasonText(t: TFunction, { reason }: FollowSuggestion) {
  if (reason?.code === 'watched_channel' && reason.channel)
    return t('discovery.follow.reasonChannel', { channel: reason.channel });
  if (reason?.code === 'related_follow' && reason.follow)
    return t('discovery.follow.reasonFollow', { name: shortTeamName(reason.follow) });
  return t(
    reason?.code === 'viewer_country' ? 'discovery.follow.reasonCountry' : 'discovery.follow.reasonDefault',
  );
}

export function tileOfPick({ t, crests, follows }: TileContext, pick: BuiltInPick): FollowTileData {
  // Looked up once and used twice: the tile shows it, and the request to follow carries the same
  // address.
  const badgeUrl = crests.followBadgeUrl(pick);
  return {
    key: `pick:${pick.externalId}`,
    name: pick.name,
    sport: pick.sport,
    externalId: pick.externalId,
    badgeUrl,
    isPlayer: pick.entityType === 'player',
    subtitle: subtitleOf(t, pick.sport, pick.meta.leagueName),
    follow: findFollowForPick(pick, follows),
    request: suggestionOfPick(pick, badgeUrl),
  };
}

/**
 * `sports` sets the order of the sections and `tiles` the order within them. For football,
 * basketball, football the set keeps two sections, football first. A tile whose sport is not in
 * `sports` would be left out, so callers must list the sport of each tile.
 */
const bySport = (sports: readonly string[], tiles: readonly FollowTileData[]): FollowSection[] =>
  [...new Set(sports)]
    .map((sport) => ({ sport, tiles: tiles.filter((tile) => tile.sport === sport) }))
    .filter((section) => section.tiles.length > 0);

export const buildPickSections = (context: TileContext) =>
  bySport(
    BUILT_IN_PICKS.map(({ sport }) => sport),
    BUILT_IN_PICKS.map((pick) => tileOfPick(context, pick)),
  );

/** Equal for a suggestion and a built-in pick that mean the same. */
export const contentOf = ({ request, externalId }: FollowTileData) => `${request?.entityType} ${externalId}`;

/** By sport: the follows that no other tile stands for, what the backend suggests, and the built-in picks. */
export function buildFollowSections(context: TileContext, suggestions: readonly FollowSuggestion[]) {
  // Suggestions stand before the picks, so where both mean the same the suggestion is kept,
  // together with its reason.
  const offered = firstOfEach(
    [
      ...suggestions.map((suggestion) => tileOfSuggestion(context, suggestion)),
      ...BUILT_IN_PICKS.map((pick) => tileOfPick(context, pick)),
    ],
    contentOf,
  );
  // Compares object identity, so the tiles must be built from this same `follows` array. What
  // remains are follows that neither a suggestion nor a pick covers.
  const others = context.follows
    .filter((follow) => !offered.some((tile) => tile.follow === follow))
    .map((follow) => tileOfFollow(context, follow));
  // The built-in picks lead the list of sports, so the order of their sections does not shift with
  // the suggestions. Within a section the remaining follows come before what is offered.
  return bySport(
    [...BUILT_IN_PICKS, ...offered, ...others].map(({ sport }) => sport),
    [...others, ...offered],
  );
}
