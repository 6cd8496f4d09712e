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
  /** The picture's path at the sports data source. */
  readonly picture: string;
}
type PickOfSport = Omit<BuiltInPick, 'sport'>;

const pickOf =
  (entityType: BuiltInPick['entityType'], folder: string) =>
  (
    name: string,
    externalId: string,
    file: string,
    meta: BuiltInPick['meta'] = {},
    ...aliases: string[]
  ): PickOfSport => ({
    name,
    externalId,
    entityType,
    meta,
    aliases,
    picture: `/images/media/${folder}/${file}`,
  });
const competition = pickOf('competition', 'league/badge');
const team = pickOf('team', 'team/badge');
const player = pickOf('player', 'player/thumb');

const LIGUE_1 = { leagueId: '4334', leagueName: 'French Ligue 1' };
const LA_LIGA = { leagueId: '4335', leagueName: 'Spanish La Liga' };
const PRIMEIRA_LIGA = { leagueId: '4344', leagueName: 'Portuguese Primeira Liga' };
const NBA = { leagueId: '4387', leagueName: 'NBA' };
const FORMULA_1 = { leagueId: '4370', leagueName: 'Formula 1' };
const TOP_14 = { leagueId: '4430', leagueName: 'French Top 14' };
const INTERNATIONAL_CRICKET = { leagueId: '4801' };

const PICKS_BY_SPORT = {
  football: [
    competition('Champions League', '4480', 'facv1u1742998896.png'),
    team('Paris SG', '133714', 'rwqrrq1473504808.png', LIGUE_1, 'Paris Saint-Germain', 'PSG'),
    team('Real Madrid', '133738', 'vwvwrw1473502969.png', LA_LIGA),
    team('Barcelona', '133739', 'wq9sir1639406443.png', LA_LIGA, 'FC Barcelona'),
    team('Benfica', '134108', 's5kxf01794325225.png', PRIMEIRA_LIGA),
    team('Flamengo', '134287', 'syptwx1473538074.png', { leagueName: 'Brazilian Serie A' }),
    competition('Ligue 1', '4334', '9f7z9d1742983155.png'),
    competition('Premier League', '4328', 'gasy9d1737743125.png'),
    team('Liverpool', '133602', 'kfaher1737969724.png', {
      leagueId: '4328',
      leagueName: 'English Premier League',
    }),
    team('Marseille', '133707', 'c6bazh1779212287.png', LIGUE_1),
    team('Porto', '134114', 'xu47rb1628855600.png', PRIMEIRA_LIGA),
    team('Bayern Munich', '133664', '01ogkh1716960412.png', {
      leagueId: '4331',
      leagueName: 'German Bundesliga',
    }),
  ],
  basketball: [
    competition('NBA', '4387', 'frdjqy1536585083.png'),
    team('Lakers', '134867', 'd8uoxw1714254511.png', NBA, 'Los Angeles Lakers'),
    team('Celtics', '134860', '4j85bn1667936589.png', NBA, 'Boston Celtics'),
    team('Warriors', '134865', 'xokycb1778197905.png', NBA, 'Golden State Warriors'),
    player(
      'Wembanyama',
      '34219796',
      '92myze1697880988.jpg',
      { teamId: '134879', teamName: 'San Antonio Spurs' },
      'Victor Wembanyama',
    ),
    competition('EuroLeague', '4546', '7xjtuy1554397263.png'),
  ],
  motorsport: [
    competition('Formula 1', '4370', 'g8cofl1513623681.png'),
    competition('MotoGP', '4407', 'gg3c201768486075.png'),
    team('Ferrari', '134806', 'rxwsqv1420417429.png', FORMULA_1, 'Scuderia Ferrari HP'),
    team('Red Bull', '134813', 'nhlev81679826274.png', FORMULA_1, 'Oracle Red Bull Racing'),
    team('Mercedes', '134812', '6caw0r1744037679.png', FORMULA_1),
    player(
      'Verstappen',
      '34157146',
      'xig6b51713259135.jpg',
      { teamId: '134813', teamName: 'Oracle Red Bull Racing' },
      'Max Verstappen',
    ),
  ],
  rugby: [
    competition('Six Nations', '4714', '7h1wr91738670253.png'),
    competition('Top 14', '4430', 'xrsqtw1452903237.png'),
    team('Stade Toulousain', '135339', 'z7pjfg1622926113.png', TOP_14),
    team('La Rochelle', '135340', 'a4yd1y1536393155.png', TOP_14, 'Stade Rochelais'),
  ],
  cricket: [
    team('India', '137143', 'donl7g1646775159.png', INTERNATIONAL_CRICKET, 'India Cricket'),
    competition('IPL', '4460', 'gaiti11741709844.png'),
    team('England', '137142', 'y5wcl81646775152.png', INTERNATIONAL_CRICKET, 'England Cricket'),
    team('Pakistan', '137144', '03o8241646775177.png', INTERNATIONAL_CRICKET, 'Pakistan Cricket'),
    team('Australia', '137146', 'zvm8581646775132.png', INTERNATIONAL_CRICKET, 'Australia Cricket'),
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
