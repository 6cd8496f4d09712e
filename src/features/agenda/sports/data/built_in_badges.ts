import { normalizeSportsName } from './sports_names.ts';

/** Well-known teams by sport, each with its name first and then its other spellings. */
const TEAMS = {
  football: [
    ['Paris Saint-Germain', 'Paris SG', 'PSG', 'Paris'],
    ['Real Madrid'],
    ['Barcelona', 'FC Barcelona', 'Barcelone', 'Barça'],
    ['Benfica', 'SL Benfica'],
    ['Porto', 'FC Porto'],
    ['Sporting CP', 'Sporting', 'Sporting Lisbon'],
    ['Flamengo'],
    ['Palmeiras'],
    ['Corinthians'],
    ['São Paulo'],
    ['Manchester City', 'Man City'],
    ['Manchester United', 'Man United'],
    ['Liverpool'],
    ['Arsenal'],
    ['Chelsea'],
    ['Marseille', 'Olympique de Marseille', 'OM'],
    ['Lyon', 'Olympique Lyonnais', 'OL'],
    ['Nice', 'OGC Nice'],
    ['Lens', 'RC Lens'],
    ['Monaco', 'AS Monaco'],
    ['Lille', 'LOSC', 'Lille OSC'],
    ['Rennes', 'Stade Rennais'],
    ['Toulouse', 'Toulouse FC'],
    ['Bayern Munich', 'Bayern', 'FC Bayern München', 'Bayern Munchen'],
    ['Borussia Dortmund', 'Dortmund'],
    ['Juventus'],
    ['Inter Milan', 'Inter', 'Internazionale'],
    ['AC Milan', 'Milan'],
    ['Atlético Madrid', 'Atlético de Madrid'],
  ],
  basketball: [
    ['Los Angeles Lakers', 'Lakers'],
    ['Boston Celtics', 'Celtics'],
    ['Golden State Warriors', 'Warriors'],
    ['San Antonio Spurs', 'Spurs'],
    ['Denver Nuggets', 'Nuggets'],
  ],
  motorsport: [
    ['Scuderia Ferrari HP', 'Scuderia Ferrari', 'Ferrari'],
    ['Oracle Red Bull Racing', 'Red Bull Racing', 'Red Bull'],
    ['Mercedes-AMG PETRONAS Formula One Team', 'Mercedes'],
  ],
  rugby: [
    ['Stade Toulousain', 'Toulouse'],
    ['Stade Rochelais', 'La Rochelle'],
  ],
  cricket: [
    ['India Cricket', 'India'],
    ['England Cricket', 'England'],
    ['Pakistan Cricket', 'Pakistan'],
    ['Australia Cricket', 'Australia'],
    ['Mumbai Indians'],
    ['Chennai Super Kings'],
  ],
  american_football: [
    ['Kansas City Chiefs', 'Chiefs'],
    ['Philadelphia Eagles', 'Eagles'],
  ],
  ice_hockey: [
    ['Montreal Canadiens', 'Canadiens'],
    ['Toronto Maple Leafs', 'Maple Leafs'],
  ],
  baseball: [['New York Yankees', 'Yankees']],
};

/** Well-known competitions by their id at the sports data source. */
const LEAGUES: Record<string, readonly string[]> = {
  4328: ['Premier League', 'English Premier League'],
  4331: ['Bundesliga', 'German Bundesliga'],
  4332: ['Serie A', 'Italian Serie A'],
  4334: ['Ligue 1', 'French Ligue 1'],
  4335: ['La Liga', 'LaLiga', 'Spanish La Liga'],
  4344: ['Liga Portugal', 'Primeira Liga', 'Portuguese Primeira Liga'],
  4370: ['Formula 1', 'Formule 1', 'F1'],
  4380: ['NHL'],
  4387: ['NBA'],
  4391: ['NFL'],
  4407: ['MotoGP'],
  4424: ['MLB'],
  4430: ['Top 14', 'French Top 14'],
  4460: ['Indian Premier League', 'IPL'],
  4461: ['Big Bash League'],
  4480: ['Champions League', 'UEFA Champions League', 'Ligue des Champions'],
  4481: ['Europa League', 'UEFA Europa League'],
  4546: ['EuroLeague'],
  4714: ['Six Nations', 'Six Nations Championship'],
  5071: ['Conference League', 'UEFA Conference League'],
};

const badgePath = (kind: 'team' | 'league', name: string) =>
  `/images/media/${kind}/badge/${normalizeSportsName(name).replaceAll(' ', '-')}.png`;

const teamsByKey = new Map<string, { sport: string; path: string }[]>();
for (const [sport, teams] of Object.entries(TEAMS))
  for (const names of teams)
    for (const key of names.map(normalizeSportsName))
      teamsByKey.set(key, [...(teamsByKey.get(key) ?? []), { sport, path: badgePath('team', names[0]!) }]);

const leagueIdsByKey = new Map(
  Object.entries(LEAGUES).flatMap(([id, names]) =>
    names.map((name) => [normalizeSportsName(name), id] as const),
  ),
);

/** The results are paths on the sports image host. Without a sport, the first team of that name counts. */
export const teamBadgePath = (name: string, sport?: string | null) =>
  teamsByKey.get(normalizeSportsName(name))?.find((team) => !sport || team.sport === sport)?.path ?? null;

export const leagueBadgePath = (id: string | null | undefined) =>
  id && Object.hasOwn(LEAGUES, id) ? badgePath('league', LEAGUES[id]![0]!) : null;

export const leagueIdByName = (name: string | null) => leagueIdsByKey.get(normalizeSportsName(name ?? ''));
