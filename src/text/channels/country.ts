import { normaliseChannelText } from './match_text.ts';

/** Countries in the languages of the application and their own. */
const COUNTRY_NAMES = new Map(
  Object.entries({
    FR: ['france', 'frankreich', 'franca', 'francia'],
    PT: ['portugal'],
    ES: ['spain', 'espagne', 'espanha', 'espana', 'spanien'],
    GB: ['united kingdom', 'uk', 'england', 'great britain', 'royaume-uni', 'reino unido', 'grossbritannien'],
    IE: ['ireland', 'irlande', 'irlanda', 'irland'],
    US: ['united states', 'usa', 'etats-unis', 'estados unidos', 'vereinigte staaten'],
    CA: ['canada', 'kanada'],
    BR: ['brazil', 'bresil', 'brasil', 'brasilien'],
    DE: ['germany', 'allemagne', 'alemanha', 'alemania', 'deutschland'],
    IT: ['italy', 'italie', 'italia', 'italien'],
    BE: ['belgium', 'belgique', 'belgica', 'belgien'],
    CH: ['switzerland', 'suisse', 'suica', 'suiza', 'schweiz'],
    NL: [
      'netherlands',
      'the netherlands',
      'pays-bas',
      'paises baixos',
      'paises bajos',
      'niederlande',
      'holland',
    ],
    AT: ['austria', 'autriche', 'osterreich'],
    MA: ['morocco', 'maroc', 'marrocos', 'marruecos', 'marokko'],
    DZ: ['algeria', 'algerie', 'argelia', 'algerien'],
    TN: ['tunisia', 'tunisie', 'tunesien'],
    MX: ['mexico', 'mexique', 'mexiko'],
    AR: ['argentina', 'argentine', 'argentinien'],
    TR: ['turkey', 'turquie', 'turquia', 'turkei', 'turkiye'],
    AU: ['australia', 'australie', 'australien'],
    IN: ['india', 'inde', 'indien'],
    QA: ['qatar', 'katar'],
  }).flatMap(([code, names]) => names.map((name) => [name, code] as const)),
);

/** What channel ids of a programme guide end with: "eurosport1.de". */
const GUIDE_ENDINGS = new Set(
  'pt fr ca us gb es br de it be nl ch se mx ar ma tr ie au in pk bd lk nz za'.split(' '),
);

/** Hints at a country in a channel or group name. Here and below, the first match wins. */
const HINTS: readonly (readonly [country: string, pattern: RegExp])[] = [
  ['FR', /^\|?fr\b|\bfrance\b|\bfranca\b|\bfrancais\b|\(france\)/],
  ['PT', /^\|?pt\b|\bportugal\b|vodafone|\bmeo\b|\bnos\b/],
  ['ES', /^\|?(es|esp)\b|\bespana\b|\bespanha\b|\bspain\b|deportes espana/],
  ['BR', /^\|?br\b|\bbrasil\b|\bbrazil\b/],
  ['GB', /^\|?(uk|gb)\b|\bunited kingdom\b|\buk \|/],
  ['US', /^\|?(us|usa)\b|\busa\b/],
  ['CA', /^\|?ca\b|\bcanada\b/],
  ['BE', /^\|?be\b|\bbelg/],
  ['DE', /^\|?(de|ger)\b|\bdeutschland\b|\bgermany\b|\balemanha\b/],
  ['IT', /^\|?it\b|\bitalia\b|\bitaly\b/],
  ['TR', /^\|?tr\b|\bturkiye\b|\bturkey\b/],
  ['SE', /^\|?se\b|\bsweden\b|\bsuecia\b/],
  ['NL', /^\|?nl\b|\bnederland\b/],
  [
    'IN',
    /^\|?(in|ind)\s*[:|]|\bindia\b|\bhindi\b|\btamil\b|\btelugu\b|\bmalayalam\b|\bkannada\b|\bmarathi\b/,
  ],
  ['PK', /^\|?(pk|pak)\s*[:|]|\bpakistan\b|\burdu\b/],
  ['BD', /^\|?(bd|ban)\s*[:|]|\bbangladesh\b|\bbangla\b/],
  ['LK', /^\|?(lk|sl)\s*[:|]|\bsri lanka\b/],
  ['AU', /^\|?(au|aus)\s*[:|]|\baustralia\b/],
  ['NZ', /^\|?nz\s*[:|]|\bnew zealand\b/],
  ['ZA', /^\|?(za|rsa)\s*[:|]|\bsouth africa\b|\bdstv\b/],
];

/** Channels that everyone in their country knows. */
const NATIONAL_CHANNELS: readonly (readonly [country: string, pattern: RegExp])[] = [
  [
    'PT',
    /^(sport ?tv|rtp ?\d|rtp (internacional|africa)|sic( |$)|sic (noticias|radical|mulher|caras|k)|tvi( |$)|tvi (reality|ficcao|internacional)|cmtv|porto canal|canal 11|benfica tv|btv|sporting tv|a bola tv|v\+ ?tvi|meo |nos studios)/,
  ],
  [
    'FR',
    /^(tf1|tmc|tfx|france ?[2345]\b|france info|m6|w9|6ter|c8|cstar|cnews|bfm|rmc (sport|story|life|decouverte)|l ?equipe|canal\+|ligue 1\+|arte|gulli|lci|paris premiere|teva|infosport|automoto|equidia)/,
  ],
  [
    'CA',
    /^(tsn ?\d?|rds( |$|\d)|rds info|tva( |$)|tva sports|sportsnet|sn ?(one|360|east|west|ontario|pacific)|cbc|ctv|citytv|global( |$)|tele-?quebec|noovo|one soccer|super ecran|crave)/,
  ],
  [
    'AU',
    /^(fox cricket|fox footy|fox league|fox sports (50\d|more)|kayo|channel ?9|nine( |$)|9 ?gem|9 ?now|seven( |$)|7 ?mate|optus sport)/,
  ],
  [
    'US',
    /^(willow|espn( |$|\d|news|u)|espn deportes|fox sports ?\d|fs[12]\b|nbc( |$)|nbcsn|cbs( |$)|cbs sports|abc( |$)|tnt( |$)|tbs|nfl network|nba tv|mlb network|nhl network|usa network|peacock|big ten|acc network|sec network|msg|yes network|bally sports|fanduel sports)/,
  ],
  [
    'GB',
    /^(sky sports|tnt sports|bt sport|bbc|itv ?\d?|channel ?[45]|premier sports|viaplay sports|racing tv|s4c)/,
  ],
  [
    'ES',
    /^(la 1|la 2|antena 3|cuatro|telecinco|la sexta|teledeporte|movistar|m\+|gol( |$)|gol play|dazn laliga|laliga tv|real madrid tv|barca tv)/,
  ],
  ['BR', /^(sportv|premiere|globo( |$)|band( |$)|record( |$)|sbt|espn brasil|tnt sports brasil|combate)/],
  [
    'DE',
    /^(das erste|ard( |$)|zdf|rtl( |$)|sat ?1|pro ?7|sky sport (bundesliga|news|austria)|sport1|magenta)/,
  ],
  ['IT', /^(rai ?\d|canale 5|italia 1|rete 4|sky sport (uno|calcio|arena|24|\d{3})|tv8|dazn italia)/],
  ['BE', /^(rtbf|la une|tipik|rtl tvi|vtm|een( |$)|canvas|play sports|eleven (pro league|sports be))/],
  ['NL', /^(npo|ziggo sport|rtl [4578]|espn nl)/],
  ['CH', /^(rts|srf|blue sport)/],
  [
    'IN',
    /^(star sports|sony (sports )?(ten|six)|sony espn|ten cricket|dd sports|jio ?(cinema|hotstar)|hotstar|sports ?18|colors( |$)|zee( |$))/,
  ],
  ['PK', /^(ptv sports|a sports|ten sports|geo (super|news)|ary( |$))/],
  ['BD', /^(t sports|gazi tv|maasranga|channel i( |$))/],
  ['ZA', /^(supersport|ss cricket|sabc)/],
  ['NZ', /^(sky sport (\d+ )?(nz|new zealand)|sky sport nz|tvnz)/],
];

const firstFit = (patterns: typeof HINTS, text: string) =>
  patterns.find(([, pattern]) => pattern.test(text))?.[0] ?? null;

/** Two capital letters for a country given as a code or by name; the United Kingdom is GB. */
export function countryCodeOf(country: string) {
  const name = normaliseChannelText(country);
  if (/^[a-z]{2}$/.test(name)) return name === 'uk' ? 'GB' : name.toUpperCase();
  return COUNTRY_NAMES.get(name) ?? COUNTRY_NAMES.get(name.replace(/^the /, '')) ?? null;
}

/** In order of priority: hints in the name, the group, the guide id, then the list of national channels. */
export function countryOfChannel(name: string, group?: string | null, epgId?: string | null) {
  const text = normaliseChannelText(name);
  const hinted = firstFit(HINTS, text) ?? firstFit(HINTS, normaliseChannelText(group));
  if (hinted) return hinted;
  const ending = /\.([a-z]{2})$/.exec((epgId ?? '').trim().toLowerCase())?.[1];
  if (ending === 'uk') return 'GB';
  if (ending && GUIDE_ENDINGS.has(ending)) return ending.toUpperCase();
  const channel = text
    .replace(/^(\|[^|]{1,12}\|\s*|[a-z]{2,3}\s*[:|]\s*|vip\s*:\s*)+/, '')
    .replace(/[^a-z0-9+' ]+/g, ' ')
    .trim();
  return firstFit(NATIONAL_CHANNELS, channel);
}
