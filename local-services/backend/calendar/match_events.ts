/*
 * Turns the fixtures of followed teams and players into calendar events. One sports view serves a
 * whole call, so its `now` both selects the fixtures and decides their live state. That state is
 * computed from a fixture and a time and is not stored, which lets the caller compare two moments
 * of the same match.
 */
import type { Context } from 'hono';
import { DAY_MS } from '../../durations.ts';
import { type Fixture, fixtureState, starOf } from '../../fixtures.ts';
import { originOf, type SignedIn } from '../calls.ts';
import { badgeUrlOf } from '../sports/followables.ts';
import { alertMinutesOf } from '../sports/follows.ts';
import { openSportsView, type SportsParts, type SportsView } from '../sports/sports_view.ts';
import type { CalendarEvent } from './calendar_event.ts';

/**
 * Matches end here even when a client asks for a year of calendar.
 */
const DAYS_AHEAD = 14;

/**
 * The matches of followed teams and players. Whole competitions are left to the agenda,
 * or they would fill the list.
 */
export const followedFixtures = (view: SportsView) =>
  view
    .followedBetween(view.now - 2 * DAY_MS, view.now + DAYS_AHEAD * DAY_MS)
    .filter((fixture) => view.followedBy(fixture).some(({ entityType }) => entityType !== 'competition'));

export function matchEventsOf(context: Context<SignedIn>, parts: SportsParts) {
  const view = openSportsView(context, parts);
  return followedFixtures(view).map((fixture) => describeMatch(fixture, view, originOf(context)));
}

/** What `refresh-live` compares to tell whether a match has changed. */
export function liveStateOf(fixture: Fixture, time: number) {
  const { phase, score } = fixtureState(fixture, time);
  // The halves meet midway between start and end: a fixture of 110 minutes changes to `2H` at
  // minute 55. The value is used only for live football.
  const half = time < (fixture.startsAt + fixture.endsAt) / 2 ? '1H' : '2H';
  const liveStatus = fixture.competition.sport === 'football' ? half : 'LIVE';
  const matchStatus = { coming: undefined, live: liveStatus, finished: 'FT' }[phase];
  return { matchStatus, homeScore: score?.home, awayScore: score?.away };
}

function describeMatch(fixture: Fixture, view: SportsView, origin: string): CalendarEvent {
  const { id, title, teams, competition, venue, startsAt } = fixture;
  const follows = view.followedBy(fixture);
  // Follows are matched by kind and name, so a player and a team of the same name stay apart.
  const isFollowed = (entityType: string, name: string) =>
    follows.some((follow) => follow.entityType === entityType && follow.name === name);
  // An event without teams has no sides, and therefore neither a favourite team nor favourite
  // players.
  const sides = teams ? [teams.home, teams.away] : [];
  // If both teams are followed, the home team is taken, and `isHomeMatch` is true. If only a
  // player is followed, there is no favourite and it is false.
  const favourite = sides.find(({ name }) => isFollowed('team', name));
  const { channels, candidates, missing } = view.broadcastOf(fixture);
  return {
    id,
    eventType: 'MATCH',
    title,
    eventDate: new Date(startsAt).toISOString(),
    notifyBefore: alertMinutesOf(follows),
    iptvChannels: [...[...channels, ...candidates].map(({ name }) => name), ...missing],
    ...(favourite && { favoriteTeam: { teamName: favourite.name, sport: competition.sport } }),
    metadata: {
      ...liveStateOf(fixture, view.now),
      league: competition.name,
      thumbnail: badgeUrlOf(origin, 'league', competition.name),
      venue,
      ...(teams && {
        homeTeam: teams.home.name,
        awayTeam: teams.away.name,
        homeTeamLogo: badgeUrlOf(origin, 'team', teams.home.name),
        awayTeamLogo: badgeUrlOf(origin, 'team', teams.away.name),
        isHomeMatch: favourite === teams.home,
        city: teams.home.town,
      }),
      favoritePlayers: sides
        .map((team) => ({ playerName: starOf(team).name, playerTeamName: team.name }))
        .filter(({ playerName }) => isFollowed('player', playerName)),
    },
  };
}
