import { unifyDividers } from '../plain_letters.ts';
import { rememberWords } from '../remembered_words.ts';
import { normaliseChannelText } from './match_text.ts';

/** The application's languages, and that of many guides. */
const LANGUAGES = ['en', 'fr', 'es', 'pt-BR', 'pt-PT', 'ar', 'de'];
/** What `Intl` knows beside countries: islands of one, unions, and regions for tests. */
const NO_COUNTRIES = new Set('AC CP CQ DG EA EU EZ IC QO TA UN XA XB ZZ'.split(' '));
/** Other names of countries, and languages and operators of one. With "_" for a blank. */
const FURTHER_NAMES = {
  AE: 'emirates uae',
  BA: 'bosna bosnia_and_herzegovina',
  BD: 'bangla',
  BE: 'belge belga belgian',
  CZ: 'czech czech_republic cesko',
  FR: 'francais',
  GB: 'england great_britain northern_ireland',
  GR: 'hellas',
  IN: 'hindi tamil telugu malayalam kannada marathi',
  KR: 'korea',
  ME: 'crna_gora',
  MK: 'macedonia',
  NL: 'holland',
  PK: 'urdu',
  PT: 'vodafone meo nos',
  RS: 'srbija',
  SA: 'saudi ksa',
  TR: 'turkey',
  ZA: 'dstv',
};
/** What lists write in place of a country's two letters. */
const FURTHER_CODES = {
  AL: 'alb',
  AU: 'aus',
  BA: 'bih',
  BD: 'ban',
  BG: 'bul',
  BR: 'bra',
  CA: 'can',
  CH: 'sui',
  CZ: 'cze',
  DE: 'ger deu',
  DK: 'den dnk',
  ES: 'esp sp',
  FI: 'fin',
  FR: 'fra',
  GB: 'uk gbr',
  GR: 'gre grc',
  HR: 'cro hrv',
  HU: 'hun',
  IN: 'ind',
  IT: 'ita',
  LK: 'sl',
  MK: 'mkd',
  NL: 'ned nld',
  NO: 'nor',
  PK: 'pak',
  PL: 'pol',
  PT: 'por',
  RO: 'rom rou',
  RS: 'srb',
  RU: 'rus',
  SE: 'swe',
  SI: 'slo svn',
  SK: 'svk',
  TR: 'tur',
  UA: 'ukr',
  US: 'usa',
  ZA: 'rsa',
};
/** Codes of countries that mean something else in lists: the kind, and the quality. */
const OTHER_CODES = new Set(['tv', 'sd']);
/** Codes that count without a divider behind them. Others may begin a name, as in "Al Jazeera". */
const CLEAR_CODE = /^\W*(fr|pt|esp?|br|uk|gb|usa?|ca|be|de|ger|it|tr|se|nl)(?![\w'])/;
/** Places without one country. Their codes need a divider: "AR" is Arabic. */
const REGION_CODES = new Set('ar ara arab eu eur yu scan la lat af afr'.split(' '));
const REGION_WORDS =
  'ex-?yu|balkans?|nordics?|scandinavian?|arabic|latino?|latam|europe|africa|asia|caribbean';
const NAMES_REGION = new RegExp(`\\b(?:${REGION_WORDS})\\b`);
const BEGINS_WITH_REGION = new RegExp(`^\\W*(?:${REGION_WORDS})\\b`);
/** Names and words as well, so that they only name a country when they stand alone: "Michael Jordan", "Love Island". */
const DOUBTFUL = new Set(
  (
    'jersey jordan georgia chad chade island grenade granada dominica dominique maurice mauricio reunion salvador ' +
    'guadalupe ira oma gana'
  ).split(' '),
);

interface Places {
  /** Codes of countries in lower case. */
  codes: ReadonlyMap<string, string>;
  /** Names of countries, of one or more words. */
  names: ReadonlyMap<string, string>;
  /** How many words the longest name has that begins with this one. */
  lengths: ReadonlyMap<string, number>;
}
let known: Places | undefined;
/** Collecting the names takes up to 0.1 s. */
const places = () => {
  known ??= collectPlaces();
  return known;
};

function collectPlaces(): Places {
  const codes = new Map<string, string>();
  const names = new Map<string, string>();
  const namesIn = (language: string, style: 'long' | 'short' = 'long') =>
    new Intl.DisplayNames(language, { type: 'region', fallback: 'none', style });
  const add = (country: string, name: string | undefined) => {
    const words = wordsOf(normaliseChannelText(name)).join(' ');
    // "US" is a word, too.
    if (words.length > 2 && !names.has(words)) names.set(words, country);
  };
  const own = new Map<string, Intl.DisplayNames>();
  const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];
  const english = namesIn('en');
  for (const country of letters.flatMap((first) => letters.map((second) => first + second))) {
    if (!english.of(country) || NO_COUNTRIES.has(country)) continue;
    const locale = new Intl.Locale(`und-${country}`);
    // Former countries have the names of today's.
    if (locale.region !== country) continue;
    codes.set(country.toLowerCase(), country);
    const { language } = locale.maximize();
    const inOwn = own.get(language) ?? namesIn(language);
    own.set(language, inOwn);
    add(country, inOwn.of(country));
  }
  for (const language of LANGUAGES)
    for (const style of ['long', 'short'] as const) {
      const inLanguage = namesIn(language, style);
      for (const country of codes.values()) add(country, inLanguage.of(country));
    }
  for (const [country, more] of Object.entries(FURTHER_NAMES))
    for (const name of more.split(' ')) add(country, name.replaceAll('_', ' '));
  for (const [country, more] of Object.entries(FURTHER_CODES))
    for (const code of more.split(' ')) codes.set(code, country);
  for (const code of OTHER_CODES) codes.delete(code);
  const lengths = new Map<string, number>();
  for (const name of names.keys()) {
    const words = name.split(' ');
    lengths.set(words[0]!, Math.max(words.length, lengths.get(words[0]!) ?? 0));
  }
  return { codes, names, lengths };
}

const wordsOf = (text: string) => text.split(/[^\p{L}\p{M}\p{N}]+/u).filter(Boolean);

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

/** Two capital letters for a country given as a code or by name; the United Kingdom is GB. */
export function countryCodeOf(country: string) {
  const name = normaliseChannelText(country);
  if (/^[a-z]{2}$/.test(name)) return name === 'uk' ? 'GB' : name.toUpperCase();
  const { codes, names } = places();
  return codes.get(name) ?? names.get(wordsOf(name.replace(/^the /, '')).join(' ')) ?? null;
}

/**
 * In order of priority: what the name says, the group, the guide id. The list of national channels decides only where
 * name and group speak of no place at all: "EX-YU: RTS 1" is not Swiss.
 */
export function countryOfChannel(name: string, group?: string | null, epgId?: string | null) {
  const text = plainText(name);
  const named = placeIn(text);
  const grouped = named || !group ? null : placeOfGroup(group);
  const country = named || grouped || countryOfGuideId(epgId);
  if (country) return country;
  if (named === REGION || grouped === REGION) return null;
  const channel = text
    .replace(/^(\|[^|]{1,12}\|\s*|[a-z]{2,3}\s*[:|]\s*|vip\s*:\s*)+/, '')
    .replace(/[^a-z0-9+' ]+/g, ' ')
    .trim();
  return NATIONAL_CHANNELS.find(([, pattern]) => pattern.test(channel))?.[0] ?? null;
}

/** Codes that are words as well: "my_epg.xml", "all-in-one.xml". They count in capitals only. */
const WORDS = new Set(['in', 'my']);

/** The one country that a file's name tells, with or without a number: "epg_ripper_FR1.xml.gz". */
export function countryOfFile(path: string) {
  const { codes, names } = places();
  const found = wordsOf(path.slice(path.lastIndexOf('/') + 1)).flatMap((word) => {
    const plain = normaliseChannelText(word).replace(/\d+$/, '');
    return WORDS.has(word) ? [] : (codes.get(plain) ?? names.get(plain) ?? []);
  });
  return new Set(found).size === 1 ? found[0]! : null;
}

const plainText = (text: string) => normaliseChannelText(unifyDividers(text));

/** A place without one country. */
const REGION = '';

/** The country of which a name speaks, `REGION`, or null. A code in a section of its own comes before a word. */
function placeIn(text: string, isGroup = false) {
  const { codes, names, lengths } = places();
  const sections = text
    .replace(/^(\W*[a-z]{2,4}) - /, '$1|')
    .split(/[|:[\]()]+/)
    .map((section) => section.trim());
  const last = isGroup ? sections.length : sections.length - 1;
  let isRegion = (isGroup ? NAMES_REGION : BEGINS_WITH_REGION).test(text);
  for (const section of sections.slice(0, last)) {
    if (REGION_CODES.has(section)) isRegion = true;
    else if (codes.has(section)) return codes.get(section)!;
  }
  const clear = CLEAR_CODE.exec(text)?.[1];
  if (clear) return codes.get(clear)!;
  for (const section of sections) {
    const words = wordsOf(section);
    for (const [at, word] of words.entries())
      for (let length = lengths.get(word) ?? 0; length > 0; length--) {
        const name = words.slice(at, at + length).join(' ');
        const country = names.get(name);
        // "New Mexico" is none.
        if (country && words[at - 1] !== 'new' && (!DOUBTFUL.has(name) || words.length === length))
          return country;
      }
  }
  return isRegion ? REGION : null;
}
const placeOfGroup = rememberWords((group) => placeIn(plainText(group), true));

function countryOfGuideId(epgId: string | null | undefined) {
  // "rtl.hu@HD"
  const ending = /\.([a-z]{2})(?=@|$)/.exec((epgId ?? '').trim().toLowerCase())?.[1];
  // Here "ar" is Argentina.
  return (ending && places().codes.get(ending)) ?? null;
}
