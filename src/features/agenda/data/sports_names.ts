const SHORT_NAMES = new Map([
  ['paris saint germain', 'PSG'],
  ['paris sg', 'PSG'],
  ['los angeles lakers', 'Lakers'],
  ['boston celtics', 'Celtics'],
  ['golden state warriors', 'Warriors'],
  ['san antonio spurs', 'Spurs'],
  ['denver nuggets', 'Nuggets'],
  ['manchester city', 'Man City'],
  ['manchester united', 'Man United'],
  ['olympique de marseille', 'Marseille'],
  ['olympique lyonnais', 'Lyon'],
  ['atletico madrid', 'Atlético'],
  ['atletico de madrid', 'Atlético'],
  ['borussia dortmund', 'Dortmund'],
  ['bayern munich', 'Bayern'],
  ['fc bayern munchen', 'Bayern'],
  ['oracle red bull racing', 'Red Bull'],
  ['scuderia ferrari hp', 'Ferrari'],
  ['mercedes amg petronas formula one team', 'Mercedes'],
  ['india cricket', 'India'],
  ['england cricket', 'England'],
  ['pakistan cricket', 'Pakistan'],
  ['australia cricket', 'Australia'],
  ['kansas city chiefs', 'Chiefs'],
  ['philadelphia eagles', 'Eagles'],
  ['montreal canadiens', 'Canadiens'],
  ['toronto maple leafs', 'Maple Leafs'],
  ['new york yankees', 'Yankees'],
  ['uefa champions league', 'Champions League'],
  ['uefa europa league', 'Europa League'],
  ['uefa conference league', 'Conference League'],
  ['english premier league', 'Premier League'],
  ['french ligue 1', 'Ligue 1'],
  ['french top 14', 'Top 14'],
  ['six nations championship', 'Six Nations'],
  ['spanish la liga', 'La Liga'],
  ['italian serie a', 'Serie A'],
  ['german bundesliga', 'Bundesliga'],
  ['portuguese primeira liga', 'Liga Portugal'],
  ['victor wembanyama', 'Wembanyama'],
  ['max verstappen', 'Verstappen'],
]);
const CLUB_WORDS = new Set('fc cf afc sc as ac ogc rc sl cd ss ssc us'.split(' '));

/**
 * The key by which names are compared. It is empty for a name without letters, and an
 * empty key matches nothing.
 */
export const normalizeSportsName = (name: string) =>
  name
    .toLowerCase()
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

/** Compares whole words: "Indiana Pacers" does not contain "India". */
export function containsSportsName(text: string, name: string) {
  const key = normalizeSportsName(name);
  return key !== '' && ` ${normalizeSportsName(text)} `.includes(` ${key} `);
}

/** True when one name is the other or is part of it. */
export const sportsNamesOverlap = (a: string, b: string) =>
  containsSportsName(a, b) || containsSportsName(b, a);

/** Only teams lose their club words: "US Open" is no club. */
export function shortTeamName(name: string, entityType = 'team') {
  const known = SHORT_NAMES.get(normalizeSportsName(name));
  if (known || entityType !== 'team') return known ?? name;
  const words = name
    .split(/\s+/)
    .filter((word) => word && !CLUB_WORDS.has(word.toLowerCase().replaceAll('.', '')));
  return words.join(' ') || name;
}

export const capitalizeFirst = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
