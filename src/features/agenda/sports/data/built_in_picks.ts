import type { FollowSuggestion } from './records.ts';

/** A popular team, competition or player that can be followed without a search. */
export interface BuiltInPick {
  readonly name: string;
  readonly externalId: string;
  readonly sport: string;
  readonly entityType: 'competition' | 'team' | 'player';
  /** The league of a team, or the team of a player. */
  readonly meta: { leagueId?: string; leagueName?: string; teamId?: string; teamName?: string };
  readonly aliases: readonly string[];
}
type PickOfSport = Omit<BuiltInPick, 'sport'>;

const pickOf =
  (entityType: BuiltInPick['entityType']) =>
  (name: string, externalId: string, meta: BuiltInPick['meta'] = {}, ...aliases: string[]): PickOfSport => ({
    name,
    externalId,
    entityType,
    meta,
    aliases,
  });
const competition = pickOf('competition');
const team = pickOf('team');
const player = pickOf('player');

const LIGUE_1 = { leagueId: '4334', leagueName: 'French Ligue 1' };
const LA_LIGA = { leagueId: '4335', leagueName: 'Spanish La Liga' };
const PRIMEIRA_LIGA = { leagueId: '4344', leagueName: 'Portuguese Primeira Liga' };
const NBA = { leagueId: '4387', leagueName: 'NBA' };
const FORMULA_1 = { leagueId: '4370', leagueName: 'Formula 1' };
const TOP_14 = { leagueId: '4430', leagueName: 'French Top 14' };
const INTERNATIONAL_CRICKET = { leagueId: '4801' };

const PICKS_BY_SPORT = {
  football: [
    competition('Champions League', '4480'),
    team('Paris SG', '133714', LIGUE_1, 'Paris Saint-Germain', 'PSG'),
    team('Real Madrid', '133738', LA_LIGA),
    team('Barcelona', '133739', LA_LIGA, 'FC Barcelona'),
    team('Benfica', '134108', PRIMEIRA_LIGA),
    team('Flamengo', '134287', { leagueName: 'Brazilian Serie A' }),
    competition('Ligue 1', '4334'),
    competition('Premier League', '4328'),
    team('Liverpool', '133602', { leagueId: '4328', leagueName: 'English Premier League' }),
    team('Marseille', '133707', LIGUE_1),
    team('Porto', '134114', PRIMEIRA_LIGA),
    team('Bayern Munich', '133664', { leagueId: '4331', leagueName: 'German Bundesliga' }),
  ],
  basketball: [
    competition('NBA', '4387'),
    team('Lakers', '134867', NBA, 'Los Angeles Lakers'),
    team('Celtics', '134860', NBA, 'Boston Celtics'),
    team('Warriors', '134865', NBA, 'Golden State Warriors'),
    player(
      'Wembanyama',
      '34219796',
      { teamId: '134879', teamName: 'San Antonio Spurs' },
      'Victor Wembanyama',
    ),
    competition('EuroLeague', '4546'),
  ],
  motorsport: [
    competition('Formula 1', '4370'),
    competition('MotoGP', '4407'),
    team('Ferrari', '134806', FORMULA_1, 'Scuderia Ferrari HP'),
    team('Red Bull', '134813', FORMULA_1, 'Oracle Red Bull Racing'),
    team('Mercedes', '134812', FORMULA_1),
    player(
      'Verstappen',
      '34157146',
      { teamId: '134813', teamName: 'Oracle Red Bull Racing' },
      'Max Verstappen',
    ),
  ],
  rugby: [
    competition('Six Nations', '4714'),
    competition('Top 14', '4430'),
    team('Stade Toulousain', '135339', TOP_14),
    team('La Rochelle', '135340', TOP_14, 'Stade Rochelais'),
  ],
  cricket: [
    team('India', '137143', INTERNATIONAL_CRICKET, 'India Cricket'),
    competition('IPL', '4460'),
    team('England', '137142', INTERNATIONAL_CRICKET, 'England Cricket'),
    team('Pakistan', '137144', INTERNATIONAL_CRICKET, 'Pakistan Cricket'),
    team('Australia', '137146', INTERNATIONAL_CRICKET, 'Australia Cricket'),
  ],
};

/** In the order shown, sport by sport. */
export const BUILT_IN_PICKS: readonly BuiltInPick[] = Object.entries(PICKS_BY_SPORT).flatMap(
  ([sport, picks]) => picks.map((pick) => ({ ...pick, sport })),
);

/** The request that follows a pick. `badgeUrl` is `crests.followBadgeUrl(pick)`. */
export const suggestionOfPick = (
  { aliases: _, ...pick }: BuiltInPick,
  badgeUrl: string | null,
): FollowSuggestion => ({
  ...pick,
  source: 'thesportsdb',
  badgeUrl,
  country: null,
  label: null,
  followed: false,
  followId: null,
  reason: null,
});
