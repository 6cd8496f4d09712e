import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { DAY_MS, HOUR_MS } from '../../durations.ts';
import { type Fixture, fixtureById, fixtureState, fixturesBetween } from '../../fixtures.ts';
import { originOf, type SignedIn } from '../calls.ts';
import { findPlaylist, playlistFor } from '../playlists.ts';
import { queryOf } from '../routes.ts';
import { badgeUrlOf, matchesQuery } from './followables.ts';
import { followsOf, followsOfFixture } from './follows.ts';

export interface SportsParts {
  demoAddress: string;
  /** The stream id that the demo provider gives a channel of the invented world, if it lists it. */
  demoStreamId(channelIndex: number): number | null;
}

const ANNOUNCED_MS = 5 * DAY_MS;
/** Clients look for line-ups only under ids with this prefix. What follows it is the calendar's id. */
const EVENT_PREFIX = 'cal:';

export const fixtureOfEvent = (eventId: string) => fixtureById(eventId.replace(EVENT_PREFIX, ''));

/** The embedded backend runs on the viewer's machine, so its local time is theirs. */
export function localMidnight(time: number, days = 0) {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime();
}

export function bucketOf(time: number, now: number): Api.Bucket {
  const evening = localMidnight(now) + 18 * HOUR_MS;
  const daysToMonday = 7 - ((new Date(now).getDay() + 6) % 7);
  if (time < evening) return 'today';
  if (time < localMidnight(now, 1) + 5 * HOUR_MS) return 'tonight';
  if (time < localMidnight(now, 2)) return 'tomorrow';
  if (time < localMidnight(now, daysToMonday - 2)) return 'this_week';
  return time < localMidnight(now, daysToMonday) ? 'this_weekend' : 'later';
}

export type SportsView = ReturnType<typeof openSportsView>;

/** The fixtures as one request sees them: with its profile's follows and its playlist's channels. */
export function openSportsView(context: Context<SignedIn>, parts: SportsParts) {
  const now = Date.now();
  const playlistId = queryOf(context).playlistId;
  const playlist = playlistId ? findPlaylist(context.var.household, playlistId) : playlistFor(context);
  const isDemo = playlist?.url.startsWith(parts.demoAddress) ?? false;
  const follows = followsOf(context);
  const origin = originOf(context);

  function broadcastOf({ competition: { channel, broadcaster }, startsAt }: Fixture): Api.Broadcast {
    const none = { channels: [], missing: [], candidates: [] };
    // Without candidates no device ties an invented match to a channel of the viewer's own playlist.
    if (!isDemo) return { ...none, status: 'unavailable_in_playlist' };
    if (startsAt - now > ANNOUNCED_MS) return { ...none, status: 'unknown' };
    if (!channel) return { ...none, status: 'unavailable_in_playlist', missing: [broadcaster] };
    // Devices number the channels of other kinds of playlists themselves, so they get the name to look for.
    const streamId = playlist?.type === 'XTREAM' ? parts.demoStreamId(channel.index) : null;
    return streamId === null
      ? { ...none, status: 'unknown', candidates: [{ name: broadcaster, country: channel.country }] }
      : { ...none, status: 'confirmed', channels: [{ streamId, name: broadcaster }] };
  }

  function statusOf({ startsAt }: Fixture): Api.SportsEvent['status'] {
    if (startsAt - now <= 3 * HOUR_MS) return 'soon';
    return bucketOf(startsAt, now) === 'tonight' ? 'tonight' : 'scheduled';
  }

  /** The wire form of a fixture. */
  function event(fixture: Fixture): Api.SportsEvent & { startsAt: string } {
    const { competition, teams, startsAt, endsAt } = fixture;
    const { phase, minute, score } = fixtureState(fixture, now);
    return {
      id: EVENT_PREFIX + fixture.id,
      sport: competition.sport,
      title: fixture.title,
      teams: teams
        ? {
            home: teams.home.name,
            away: teams.away.name,
            homeBadgeUrl: badgeUrlOf(origin, 'team', teams.home.name),
            awayBadgeUrl: badgeUrlOf(origin, 'team', teams.away.name),
          }
        : {},
      status: phase === 'coming' ? statusOf(fixture) : phase,
      startsAt: new Date(startsAt).toISOString(),
      endsAt: new Date(endsAt).toISOString(),
      progress: phase === 'live' ? (now - startsAt) / (endsAt - startsAt) : null,
      minute,
      competitionLabel: competition.name,
      competition: {
        name: competition.name,
        leagueId: competition.id,
        logoUrl: badgeUrlOf(origin, 'league', competition.name),
      },
      channels: [],
      broadcast: broadcastOf(fixture),
      liveScore: phase === 'live' && score ? { ...score, minute } : null,
      scores: phase === 'finished' ? score : null,
    };
  }

  const followedBy = (fixture: Fixture) => followsOfFixture(fixture, follows);
  return {
    now,
    playlist,
    isDemo,
    event,
    broadcastOf,
    followedBy,
    followedBetween: (from: number, to: number) =>
      isDemo ? fixturesBetween(from, to).filter((fixture) => followedBy(fixture).length > 0) : [],
    /** What the playlist shows now and in the next hours. */
    onAir: (hours = 6) =>
      isDemo
        ? fixturesBetween(now, now + hours * HOUR_MS).filter(({ competition }) => competition.channel)
        : [],
    /** The fixtures of the coming week whose teams, title or competition the query names. */
    search: (query: string) =>
      isDemo
        ? fixturesBetween(now, now + 7 * DAY_MS).filter(({ title, competition }) =>
            matchesQuery(`${title} ${competition.name} ${competition.sport}`, query),
          )
        : [],
  };
}
