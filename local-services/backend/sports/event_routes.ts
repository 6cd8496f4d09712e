import { setTimeout } from 'node:timers/promises';
import type { Context } from 'hono';
import { DAY_MS, HOUR_MS } from '../../durations.ts';
import { coachOf, fixtureById, fixtureState, formOf, squadOf, type Team } from '../../fixtures.ts';
import { dateOf } from '../../unknown.ts';
import { pick } from '../../world.ts';
import { localDay } from '../calendar/calendar_event.ts';
import { originOf, type SignedIn } from '../calls.ts';
import { type ExplorerParts, filmsFor } from '../explorer/title_view.ts';
import { optional } from '../film_data/film_database.ts';
import { Refused } from '../refused.ts';
import { answer, queryOf, routes } from '../routes.ts';
import { badgeUrlOf } from './followables.ts';
import { bucketOf, fixtureOfEvent, localMidnight, openSportsView, type SportsParts } from './sports_view.ts';

const FINISHED_SHOWN_MS = 4 * HOUR_MS;
const LONGEST_AGENDA_MS = 62 * DAY_MS;
const SUGGESTED_DAYS = 180;
const MOST_SUGGESTIONS = 12;
const SUGGESTIONS_MS = 1000;
const FORMATIONS = ['4-3-3', '4-4-2', '3-5-2'];

export function sportsEventRoutes(parts: SportsParts & ExplorerParts) {
  return routes()
    .get('/agenda', async (context) => {
      const view = openSportsView(context, parts);
      const from = timeOf(queryOf(context).from) ?? view.now - FINISHED_SHOWN_MS;
      const to = Math.min(
        timeOf(queryOf(context).to) ?? localMidnight(Math.max(from, view.now), 8),
        from + LONGEST_AGENDA_MS,
      );
      const events = view.followedBetween(from, to).map((fixture) => ({
        ...view.event(fixture),
        bucket: bucketOf(fixture.startsAt, view.now),
        followedBy: view
          .followedBy(fixture)
          .map(({ id, name, entityType }) => ({ name, followId: id, entityType })),
      }));
      const keys = [...new Set(events.map(({ bucket }) => bucket))];
      const buckets = keys.map((key) => ({ key, events: events.filter(({ bucket }) => bucket === key) }));
      return answer(context, { buckets, suggestions: await suggestFilms(context, parts) });
    })
    .get('/live/events', (context) => {
      const view = openSportsView(context, parts);
      return answer(context, { events: view.onAir().map(view.event) });
    })
    .get('/live/broadcast', (context) => {
      const fixture = needFixture(queryOf(context).eventId ?? '');
      return answer(context, { broadcast: openSportsView(context, parts).broadcastOf(fixture) });
    })
    .get('/live/match/:id', (context) => {
      const fixture = needFixture(context.req.param('id'));
      const view = openSportsView(context, parts);
      const { id, competition, startsAt, broadcast } = view.event(fixture);
      const { minute, score } = fixtureState(fixture, view.now);
      const { teams } = fixture;
      const before = Math.min(view.now, fixture.startsAt);
      return answer(context, {
        id,
        venue: fixture.venue,
        referee: teams && fixture.referee,
        kickoff: startsAt,
        competition: { ...competition, round: `Round ${fixture.round}` },
        form: teams && { home: formOf(teams.home, before), away: formOf(teams.away, before) },
        why: view
          .followedBy(fixture)
          .map(({ entityType, name }) => ({ code: `followed_${entityType}`, name })),
        broadcast,
        score,
        minute,
      });
    })
    .get('/calendar/:id/lineups', (context) => {
      const fixture = fixtureById(context.req.param('id'));
      if (!fixture) throw new Refused(404, 'No such match', { code: 'EVENT_NOT_FOUND' });
      const { teams, competition, startsAt, endsAt } = fixture;
      const now = Date.now();
      if (!teams || competition.sport !== 'football' || startsAt - now > 2 * DAY_MS)
        return answer(context, { available: false });
      const origin = originOf(context);
      return answer(context, {
        available: true,
        status: now >= endsAt ? 'final' : startsAt - now <= HOUR_MS ? 'official' : 'probable',
        lineups: { home: lineupOf(origin, teams.home), away: lineupOf(origin, teams.away) },
      });
    });
}

/**
 * The most popular films of the coming months. An agenda does not wait long for them, and then comes without.
 */
async function suggestFilms(context: Context<SignedIn>, parts: ExplorerParts) {
  const coming = filmsFor(context, parts).discover('movie', {
    'primary_release_date.gte': localDay(1),
    'primary_release_date.lte': localDay(SUGGESTED_DAYS),
  });
  const films = (await Promise.race([optional(coming), setTimeout(SUGGESTIONS_MS)])) ?? [];
  return films.slice(0, MOST_SUGGESTIONS).map(({ tmdbId, title, date, posterPath }) => ({
    id: `film-${tmdbId}`,
    type: 'MOVIE',
    title,
    date,
    tmdbId,
    posterPath,
  }));
}

function timeOf(text: string | undefined) {
  const date = dateOf(text);
  return date ? Date.parse(date) : null;
}

function needFixture(eventId: string) {
  const fixture = fixtureOfEvent(eventId);
  if (!fixture) throw new Refused(404, 'No such match', { code: 'EVENT_NOT_FOUND' });
  return fixture;
}

function lineupOf(origin: string, team: Team) {
  const formation = FORMATIONS[pick(FORMATIONS.length, team.index, 92)]!;
  const lines = formation
    .split('-')
    .flatMap((count, line) => Array<string>(Number(count)).fill('DMF'[line]!));
  const positions = ['G', ...lines, 'G', 'D', 'M', 'M', 'F'];
  const players = squadOf(team).map(({ name }, at) => ({ name, number: at + 1, position: positions[at] }));
  return {
    teamName: team.name,
    teamLogo: badgeUrlOf(origin, 'team', team.name),
    formation,
    coach: coachOf(team).name,
    startingXI: players.slice(0, 11),
    substitutes: players.slice(11),
  };
}
