import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import type { Fixture } from '../../fixtures.ts';
import { flagOf, integerOf, oneOf, recordOf, trimmedTextOf } from '../../unknown.ts';
import { missing, originOf, profileListOf, profileOf, type SignedIn } from '../calls.ts';
import type { Household } from '../household.ts';
import { playlistFor } from '../playlists.ts';
import { Refused } from '../refused.ts';
import { answer, bodyOf, created, done, queryOf, routes } from '../routes.ts';
import {
  type Followable,
  inventedFollowables,
  matchesQuery,
  playerIdOf,
  realFollowables,
} from './followables.ts';

const DEFAULT_SETTINGS = { alertBefore: 15, alertStart: false, finalScore: false };
const MOST_FOLLOWS = 200;
const MOST_RESULTS = 20;
const MOST_SUGGESTIONS = 12;
const MOST_ALERT_MINUTES = 1440;

/** The profile's follows, newest first, and then its favourite teams as legacy follows. */
export function followsOfProfile(household: Household, profileId: string): Api.Follow[] {
  const follows = household.list<Api.Follow>(`profile/${profileId}/follows`);
  const legacy = household
    .list<Api.Team>(`profile/${profileId}/favorite_teams`)
    .filter(
      (team) =>
        !follows.some((follow) => follow.entityType === 'team' && follow.externalId === team.externalId),
    )
    .map(
      (team): Api.Follow => ({
        id: `legacy:team:${team.id}`,
        legacy: true,
        entityType: 'team',
        sport: team.sport?.toLowerCase() ?? 'other',
        source: 'thesportsdb',
        externalId: team.externalId,
        name: team.teamName,
        badgeUrl: team.teamLogo,
        settings: DEFAULT_SETTINGS,
        meta: { leagueName: team.league },
      }),
    );
  return [...follows, ...legacy];
}

/**
 * Real clubs can be followed, but this backend has no schedule for them. Without a word of it,
 * viewers would wait for ever.
 */
function withSchedule(follow: Api.Follow) {
  const hasSchedule = inventedFollowables('').some(({ externalId }) => externalId === follow.externalId);
  return { ...follow, hasSchedule };
}

export const followsOf = (context: Context<SignedIn>) =>
  followsOfProfile(context.var.household, profileOf(context).id);

/**
 * The follows that a fixture concerns: teams first, then players, then its competition. Names never count.
 */
export function followsOfFixture({ teams, competition }: Fixture, follows: readonly Api.Follow[]) {
  const sides = teams ? [teams.home, teams.away] : [];
  const ids = [...sides.map(({ id }) => id), ...sides.map(playerIdOf), competition.id];
  return ids.flatMap((id) => follows.filter(({ externalId }) => externalId === id));
}

/** How long before a match its follows ask for an alert. Zero when none of them does. */
export const alertMinutesOf = (follows: readonly Api.Follow[]) =>
  Math.max(0, ...follows.map(({ settings }) => settings.alertBefore ?? 0));

/** Invented teams are not offered to someone who watches a playlist of their own. */
const inventedFor = (context: Context<SignedIn>, demoAddress: string) =>
  (playlistFor(context)?.url.startsWith(demoAddress) ?? true) ? inventedFollowables(originOf(context)) : [];

export const popularTeams = (context: Context<SignedIn>, demoAddress: string) =>
  teamHits([...inventedFor(context, demoAddress).slice(0, 17), ...realFollowables(originOf(context))]);

export function followRoutes({ demoAddress }: { demoAddress: string }) {
  const invented = (context: Context<SignedIn>) => inventedFor(context, demoAddress);

  const search = (context: Context<SignedIn>) => {
    const query = queryOf(context).q?.trim() ?? '';
    if (query.length < 2) missing('q');
    const all = [...realFollowables(originOf(context)), ...invented(context)];
    const byName = all.filter(({ name }) => matchesQuery(name, query));
    return [...new Set([...byName, ...all.filter(({ label }) => matchesQuery(label ?? '', query))])];
  };

  return routes()
    .get('/follows', (context) => answer(context, { follows: followsOf(context).map(withSchedule) }))
    .get('/follows/search', (context) => {
      const follows = followsOf(context);
      const results = search(context).map((found) => {
        const followId = follows.find((follow) => isSame(follow, found))?.id;
        return { ...found, followed: followId !== undefined, followId };
      });
      return answer(context, { results: results.slice(0, MOST_RESULTS) });
    })
    .get('/follows/suggestions', (context) =>
      answer(context, { suggestions: suggest(invented(context), followsOf(context)) }),
    )
    .post('/follows', async (context) => {
      const follow = readFollow(await bodyOf(context));
      const { rows, put } = profileListOf<Api.Follow>(context, 'follows');
      const held = rows.find((row) => isSame(row, follow));
      if (held) return answer(context, { follow: withSchedule(held) });
      if (rows.length >= MOST_FOLLOWS) throw new Refused(403, 'Too many follows', { code: 'FORBIDDEN' });
      await put([follow, ...rows]);
      return created(context, { follow: withSchedule(follow) });
    })
    .patch('/follows/:id', async (context) => {
      const changes = recordOf((await bodyOf(context)).settings);
      const { rows, put, held } = findFollow(context);
      const follow = { ...held, settings: changedSettings(held.settings, changes) };
      await put(rows.map((row) => (row === held ? follow : row)));
      return answer(context, { follow: withSchedule(follow) });
    })
    .delete('/follows/:id', async (context) => {
      const { rows, put, held } = findFollow(context);
      await put(rows.filter((row) => row !== held));
      return done(context);
    })
    .get('/favorites/search/teams', (context) => answer(context, { teams: teamHits(search(context)) }));
}

type FollowKey = Pick<Api.Follow, 'entityType' | 'source' | 'externalId'>;
const isSame = (a: FollowKey, b: FollowKey) =>
  a.entityType === b.entityType && a.source === b.source && a.externalId === b.externalId;

function findFollow(context: Context<SignedIn>) {
  const list = profileListOf<Api.Follow>(context, 'follows');
  const held = list.rows.find(({ id }) => id === context.req.param('id'));
  // The code NOT_FOUND would tell clients that follows are not offered at all.
  if (!held) throw new Refused(404, 'No such follow', { code: 'FOLLOW_NOT_FOUND' });
  return { ...list, held };
}

function readFollow(body: Record<string, unknown>): Api.Follow {
  const meta = recordOf(body.meta);
  return {
    id: randomUUID(),
    legacy: false,
    entityType: oneOf(['team', 'competition', 'player'] as const, body.entityType) ?? missing('entityType'),
    sport: trimmedTextOf(body.sport) ?? missing('sport'),
    source: trimmedTextOf(body.source) ?? missing('source'),
    externalId: trimmedTextOf(body.externalId) ?? missing('externalId'),
    name: trimmedTextOf(body.name) ?? missing('name'),
    badgeUrl: trimmedTextOf(body.badgeUrl),
    settings: DEFAULT_SETTINGS,
    meta: Object.fromEntries(
      ['leagueId', 'leagueName', 'teamId', 'teamName'].map((key) => [key, trimmedTextOf(meta[key])]),
    ),
  };
}

function changedSettings(settings: Api.Follow['settings'], changes: Record<string, unknown>) {
  const { alertBefore = settings.alertBefore } = changes;
  const minutes = alertBefore === null ? null : (integerOf(alertBefore) ?? -1);
  if (minutes !== null && (minutes < 0 || minutes > MOST_ALERT_MINUTES)) missing('alertBefore');
  return {
    alertBefore: minutes,
    alertStart: flagOf(changes.alertStart) ?? settings.alertStart,
    finalScore: flagOf(changes.finalScore) ?? settings.finalScore,
  };
}

/** What belongs to a follow (a team's competition and star), then the competitions, then teams. */
function suggest(all: Followable[], follows: Api.Follow[]): Api.FollowSuggestion[] {
  const open = all.filter((one) => !follows.some((follow) => isSame(follow, one)));
  const suggestions = open.map((one) => {
    const related = follows.find(
      ({ externalId, meta }) =>
        meta.leagueId === one.externalId || (externalId && externalId === one.meta.teamId),
    );
    const rank = related ? 0 : { competition: 1, team: 2, player: 3 }[one.entityType];
    return {
      rank,
      suggestion: {
        ...one,
        followed: false,
        reason: related && { code: 'related_follow' as const, follow: related.name },
      },
    };
  });
  return suggestions
    .sort((a, b) => a.rank - b.rank)
    .slice(0, MOST_SUGGESTIONS)
    .map(({ suggestion }) => suggestion);
}

const teamHits = (found: Followable[]) =>
  found
    .filter(({ entityType }) => entityType === 'team')
    .slice(0, MOST_RESULTS)
    .map(({ externalId, name, sport, label, badgeUrl }) => ({
      externalId,
      teamName: name,
      sport,
      league: label,
      teamLogo: badgeUrl,
    }));
