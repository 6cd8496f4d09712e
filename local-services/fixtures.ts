import { DAY_MS, HOUR_MS } from './durations.ts';
import { channel, person, pick, placeName, type WorldChannel } from './world.ts';

/**
 * The demo's invented sport. Like the rest of the world it is computed, here from the clock, so that the
 * backend's agenda and the provider's guide always agree. Times are milliseconds since 1970.
 */
export interface Competition {
  id: string;
  name: string;
  sport: 'football' | 'basketball' | 'rugby' | 'motorsport' | 'ice_hockey';
  /** Empty for a racing series. */
  teams: readonly Team[];
  /** Null when its broadcaster is not among the demo provider's channels. */
  channel: WorldChannel | null;
  broadcaster: string;
}

export interface Team {
  id: string;
  index: number;
  name: string;
  town: string;
}

export interface Fixture {
  id: string;
  number: number;
  competition: Competition;
  round: number;
  title: string;
  /** Null for a race. */
  teams: { home: Team; away: Team } | null;
  venue: string;
  referee: string;
  startsAt: number;
  endsAt: number;
}

export const FIXTURE_MS = 2 * HOUR_MS;
const SLOTS_PER_DAY = DAY_MS / FIXTURE_MS;
const FIXTURES_PER_DAY = SLOTS_PER_DAY + 1;
const TEAMS = 8;
const HOCKEY_HOUR = 19;

const CLUB_NAMES = {
  football: ['FC *', '* United', '* City', 'AS *', '* Rovers', 'Real *', '* Athletic', 'SC *'],
  basketball: ['* Comets', '* Herons', '* Giants', '* Foxes', '* Storm', '* Pilots', '* Owls', '* Lynx'],
  rugby: ['Stade *', '* Bulls', '* RFC', 'Union *', '* Boars', '* Rams', '* Stags', 'Racing *'],
  ice_hockey: ['* Wolves', '* Bears', 'HC *', '* Blades', '* Orcas', '* Moose', '* Frost', '* Ravens'],
  motorsport: [],
};

const TABLE: [name: string, sport: Competition['sport'], channelIndex: number | null][] = [
  ['Meridian League', 'football', 86],
  ['Coastal Hoops', 'basketball', 2],
  ['Aurora Cup', 'football', 170],
  ['Highland Rugby', 'rugby', 86],
  ['Liga Solara', 'football', 2],
  ['Apex Racing Series', 'motorsport', 170],
  ['Polar Hockey', 'ice_hockey', null],
];

export const COMPETITIONS: readonly Competition[] = TABLE.map(([name, sport, channelIndex], at) => {
  const shownOn = channelIndex === null ? null : channel(channelIndex);
  return {
    id: `demo-c${at}`,
    name,
    sport,
    channel: shownOn,
    broadcaster: shownOn?.name ?? 'Glacia Sport',
    teams: CLUB_NAMES[sport].map((form, place) => {
      const index = at * TEAMS + place;
      const town = placeName(5000 + index);
      return { id: `demo-t${index}`, index, name: form.replace('*', town), town };
    }),
  };
});
/** These take turns around the clock, so that one match is live at any time. */
const ROTATING = COMPETITIONS.filter((competition) => competition.channel);

export const hasFixtures = ({ index }: WorldChannel) =>
  ROTATING.some(({ channel }) => channel?.index === index);

/** The fixtures that overlap the period, earliest first. */
export function fixturesBetween(from: number, to: number): Fixture[] {
  const first = Math.floor(from / DAY_MS) * FIXTURES_PER_DAY;
  const length = Math.max(0, Math.ceil(to / DAY_MS) * FIXTURES_PER_DAY - first);
  return Array.from({ length }, (_, at) => fixture(first + at))
    .filter(({ startsAt, endsAt }) => endsAt > from && startsAt < to)
    .sort((a, b) => a.startsAt - b.startsAt);
}

export function fixtureById(id: string) {
  const number = /^match-(\d{1,7})$/.exec(id)?.[1];
  return number ? fixture(Number(number)) : null;
}

function fixture(number: number): Fixture {
  const day = Math.floor(number / FIXTURES_PER_DAY);
  const slot = number % FIXTURES_PER_DAY;
  const isHockey = slot === SLOTS_PER_DAY;
  const competition = isHockey ? COMPETITIONS.at(-1)! : ROTATING[(slot + day) % ROTATING.length]!;
  const matchOfCompetition = isHockey ? day : day * 2 + Math.floor(slot / ROTATING.length);
  const startsAt = day * DAY_MS + (isHockey ? HOCKEY_HOUR * HOUR_MS : slot * FIXTURE_MS);
  const round = Math.floor(matchOfCompetition / (TEAMS / 2)) % (2 * (TEAMS - 1));
  const teams = pairing(competition.teams, round, matchOfCompetition % (TEAMS / 2));
  const town = teams?.home.town ?? placeName(5100 + (matchOfCompetition % 24));
  return {
    id: `match-${number}`,
    number,
    competition,
    round: round + 1,
    title: teams ? `${teams.home.name} - ${teams.away.name}` : `${town} Grand Prix`,
    teams,
    venue: `${town} ${teams ? (competition.sport === 'football' ? 'Park' : 'Arena') : 'Circuit'}`,
    referee: person(3000 + pick(20, number, 90)).name,
    startsAt,
    endsAt: startsAt + FIXTURE_MS,
  };
}

/**
 * The circle method: one team stays while the others rotate, and the second half of a season swaps grounds.
 */
function pairing(teams: readonly Team[], round: number, match: number) {
  if (teams.length === 0) return null;
  const circle = teams.length - 1;
  const one = teams[(round + match) % circle]!;
  const other = teams[match === 0 ? circle : (round + circle - match) % circle]!;
  return round % 2 === 0 ? { home: one, away: other } : { home: other, away: one };
}

const PLAYED_MINUTES = { football: 90, basketball: 40, rugby: 80, ice_hockey: 60, motorsport: 0 };
/** The chance in a thousand that a side scores in a given minute, and what that may be worth. */
const SCORING = {
  football: { chance: 17, points: [1] },
  basketball: { chance: 880, points: [2, 2, 3] },
  rugby: { chance: 55, points: [3, 5, 7] },
  ice_hockey: { chance: 48, points: [1] },
  motorsport: { chance: 0, points: [] },
};

export interface FixtureState {
  phase: 'coming' | 'live' | 'finished';
  /** Only while a match between teams is live. */
  minute: number | null;
  score: { home: number; away: number } | null;
}

export function fixtureState(
  { number, competition, teams, startsAt, endsAt }: Fixture,
  now: number,
): FixtureState {
  const phase = now < startsAt ? 'coming' : now < endsAt ? 'live' : 'finished';
  if (phase === 'coming' || !teams) return { phase, minute: null, score: null };
  const length = PLAYED_MINUTES[competition.sport];
  const minute = Math.min(length, 1 + Math.floor(((now - startsAt) / FIXTURE_MS) * length));
  const { chance, points } = SCORING[competition.sport];
  const scoreOf = (side: number) => {
    let total = 0;
    for (let at = 1; at <= minute; at++)
      if (pick(1000, number, side, at) < chance) total += points[pick(points.length, number, side, at, 91)]!;
    return total;
  };
  return { phase, minute: phase === 'live' ? minute : null, score: { home: scoreOf(0), away: scoreOf(1) } };
}

/** The results of the team's last five matches before that time, oldest first. */
export const formOf = (team: Team, before: number) =>
  fixturesBetween(before - 24 * DAY_MS, before)
    .filter(({ teams, endsAt }) => endsAt <= before && (teams?.home === team || teams?.away === team))
    .slice(-5)
    .map((played) => {
      const { home, away } = fixtureState(played, before).score!;
      const lead = played.teams?.home === team ? home - away : away - home;
      return lead > 0 ? 'W' : lead < 0 ? 'L' : 'D';
    });

const SQUAD = 16;
export const squadOf = (team: Team) =>
  Array.from({ length: SQUAD }, (_, at) => person(1000 + team.index * SQUAD + at));
export const coachOf = (team: Team) => person(2900 + team.index);
/** The one player of each team who can be followed. */
export const starOf = (team: Team) => squadOf(team)[9]!;
