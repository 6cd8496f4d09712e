/** The region code comes first, then the names by which a backend may call the country. */
const COUNTRIES = [
  ['FR', 'france'],
  ['ES', 'espagne', 'spain'],
  ['DE', 'allemagne', 'germany'],
  ['GB', 'royaume-uni', 'united kingdom', 'uk'],
  ['IT', 'italie', 'italy'],
  ['PT', 'portugal'],
  ['NL', 'pays-bas', 'netherlands'],
  ['BE', 'belgique', 'belgium'],
  ['CH', 'suisse', 'switzerland'],
  ['PL', 'pologne', 'poland'],
  ['US', 'états-unis', 'united states', 'usa'],
  ['CA', 'canada'],
  ['MX', 'mexique', 'mexico'],
  ['MA', 'maroc', 'morocco'],
  ['DZ', 'algérie', 'algeria'],
  ['TN', 'tunisie', 'tunisia'],
  ['EG', 'égypte', 'egypt'],
  ['AE', 'émirats', 'uae', 'dubai'],
  ['SA', 'arabie', 'saudi'],
  ['CN', 'chine', 'china'],
  ['JP', 'japon', 'japan'],
  ['IN', 'inde', 'india'],
  ['SG', 'singapour', 'singapore'],
  ['BR', 'brésil', 'brazil'],
  ['AR', 'argentine', 'argentina'],
  ['AU', 'australie', 'australia'],
  ['RU', 'russie', 'russia'],
  ['TR', 'turquie', 'turkey'],
] as const;

const spaced = (text: string) => ` ${text.replace(/\P{L}+/gu, ' ')} `;

/**
 * Names are tried before codes, and both match only as whole words. An unknown place is returned as it is.
 */
export function countryFlagAndName(location: string, language: string) {
  const words = spaced(location.toLowerCase());
  // A code must be in capitals or stand alone: "Rio de Janeiro" is not in Germany.
  const codes = spaced(location.trim().length === 2 ? location.toUpperCase() : location);
  const [code] =
    COUNTRIES.find(([, ...names]) => names.some((name) => words.includes(spaced(name)))) ??
    COUNTRIES.find(([region]) => codes.includes(spaced(region))) ??
    [];
  if (!code) return { flag: '🌍', name: location };
  return { flag: flagOf(code), name: new Intl.DisplayNames(language, { type: 'region' }).of(code) ?? code };
}

export const flagOf = (region: string) =>
  String.fromCodePoint(...[...region].map((letter) => letter.charCodeAt(0) + 0x1f1a5));
