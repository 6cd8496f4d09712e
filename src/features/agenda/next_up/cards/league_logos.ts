/**
 * Turns a competition's name into its logo's address. The match is exact, so a name in another
 * spelling or letter case gives null.
 */
const LEAGUE_IDS = new Map([
  ['Premier League', 39],
  ['Ligue 1', 61],
  ['La Liga', 140],
  ['Serie A', 135],
  ['Bundesliga', 78],
  ['Champions League', 2],
  ['UEFA Champions League', 2],
  ['Europa League', 3],
  ['UEFA Europa League', 3],
  ['Conference League', 848],
  ['FA Cup', 45],
  ['Coupe de France', 66],
  ['Copa del Rey', 143],
  ['Coppa Italia', 137],
  ['DFB Pokal', 81],
  ['EFL Cup', 48],
  ['Community Shield', 528],
  ['Supercoupe de France', 526],
]);

/** The host only answers the backend's proxy, through which `SportsImage` loads this address. */
export function leagueLogoUrl(league: string) {
  const id = LEAGUE_IDS.get(league);
  // 'Ligue 1' gives 61, hence an address that ends in leagues/61.png.
  return id ? `https://media.api-sports.io/football/leagues/${id}.png` : null;
}
