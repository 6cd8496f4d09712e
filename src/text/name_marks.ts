/**
 * How sure a word is a mark:
 * - `always`: it means nothing else.
 * - `word`: also an ordinary word, as in "Ultra Violet". Next to a separator or another mark it is a mark.
 * - `name`: may end a title, as in "Johnny English 4K" or "Saw 3D". It is a mark only behind a
 *   separator or another mark.
 *
 * The last two are also marks in capitals beside other writing, and in brackets.
 */
type Sureness = 'always' | 'word' | 'name';

export interface Mark {
  readonly sureness: Sureness;
  readonly quality?: string;
  /** An ISO code, "multi", or "vostfr" for French subtitles. */
  readonly language?: string;
  /** The original sound, with subtitles in `language`. */
  readonly isSubtitled?: true;
  readonly isBackup?: true;
  /** "Extended cut": another version of the film itself. */
  readonly edition?: string;
  /** Found in the names of files, where nothing that follows it belongs to the title. */
  readonly isRelease?: true;
}

/**
 * The one list of words with which providers mark a film, a series or one of its
 * versions. "_" stands for a blank.
 */
const MARKS = new Map<string, Mark>();
const add = (sureness: Sureness, words: string, meaning: Omit<Mark, 'sureness'> = {}) => {
  for (const word of words.split(' ')) MARKS.set(word.replaceAll('_', ' '), { sureness, ...meaning });
};

add('always', '4k uhd 2160p 3840p 4kuhd uhd4k ultra_hd', { quality: '4K' });
add('always', 'fhd 1080p 1080i hd1080 fullhd full_hd', { quality: 'FHD' });
add('always', 'fhd+ fhd++', { quality: 'FHD+' });
add('always', 'hd 720p hd720', { quality: 'HD' });
add('always', 'sd 480p 576p 360p lq', { quality: 'SD' });
add('always', 'hdr hdr10 hdr10+ hlg', { quality: 'HDR' });
add('always', 'imax', { quality: 'IMAX' });
add('always', 'dolby_vision dolbyvision dovi', { quality: 'DOLBY VISION' });
add('word', 'dv', { quality: 'DOLBY VISION' });
add('name', '3d', { quality: '3D' });
add('always', '3d_sbs 3d_hsbs', { quality: '3D' });
add('name', '2160', { quality: '4K' });
add('name', '1080', { quality: 'FHD' });
add('name', '720', { quality: 'HD' });
add('name', '480 576', { quality: 'SD' });

const RELEASE = { isRelease: true } as const;
add('always', 'hevc avc av1 h264 h265 x264 x265 h_264 h_265 xvid divx bluray blu_ray bdrip brrip', RELEASE);
add(
  'always',
  'webdl web_dl webrip hdrip dvdrip hdtv hdlight 4klight remux bdremux 10bit truehd webdlrip satrip tvrip',
  RELEASE,
);
add('always', 'ac3 eac3 dvdscr', RELEASE);
add('always', 'hdcam hdts hdtc camrip telesync predvd predvdrip', { quality: 'CAM', ...RELEASE });
add('name', 'cam ts', { quality: 'CAM' });
add('always', 'dolby_atmos dolby_digital 50fps 60fps eng_sub eng_subs sbs hsbs');
const addEditions = (sureness: Sureness, names: string) => {
  for (const name of names.split(' ')) {
    const edition = name.slice(0, 1).toUpperCase() + name.slice(1).replaceAll('_', ' ');
    add(sureness, name.replace("'", ''), { edition });
  }
};
add('always', 'complete_series');
addEditions('always', "extended_cut extended_edition director's_cut special_edition version_longue");
// Not "always", because "The Final Cut" is a film.
addEditions('name', 'final_cut theatrical_cut theatrical_version original_version version_restaurée');
addEditions('name', "director's_edition anniversary_edition redux restored colorized extended uncut unrated");
addEditions(
  'name',
  'black_and_white black_&_white noir_et_blanc noir_&_blanc black_and_chrome black_&_chrome',
);
add(
  'word',
  'low hq ultra exclus exclusive résolution resolution atmos dts aac repack remastered sdr screener',
);
add('word', 'pg13 18+ +18');
add('name', 'web dvd vod vip raw proper dolby vision complete intégrale');
add('name', 'leg dub dubbed audio sub subs subbed');
add('always', 'bkp', { isBackup: true });
add('word', 'backup', { isBackup: true });

add('always', 'vostfr vost stfr subfrench soustitré', { language: 'vostfr', isSubtitled: true });
add('always', 'vf vff vfq vfi vf2 truefrench fr', { language: 'fr' });
add('always', 'vo', { language: 'vo' });
add('name', 'ov', { language: 'vo' });
add('word', 'french', { language: 'fr' });
const SEVERAL =
  'multisub multisubs multi_sub multi_subs multiaudio multi_audio multi_áudio dualaudio dual_audio dual_áudio multivf multilang multi_lang multilangue multilangues';
add('always', SEVERAL, { language: 'multi' });
add('word', 'multi', { language: 'multi' });
add('name', 'dual', { language: 'multi' });

const DUBBED = {
  pt: 'dublado dublada',
  es: 'español_latino audio_latino doblada doblado doblaje doblaje_latino',
  de: 'german_dl',
  tr: 'turkce_dublaj dublaj türkçe_dublaj tr_dublaj',
  pl: 'lektor_pl dubbing_pl polski_lektor polski_dubbing',
  nl: 'nl_gesproken nederlands_gesproken',
  da: 'dansk_tale',
  no: 'norsk_tale',
  sv: 'svenskt_tal svensk_tal',
  ro: 'dublat dublată dublat_ro',
  cs: 'cz_dabing dabing dabováno dabované český_dabing',
  hu: 'szinkronos szinkronizált magyar_szinkron magyar_szinkronos',
  sr: 'sinhronizovano sinhronizovana sinhro',
  hr: 'sinkronizirano sinkronizirana',
  bg: 'дублиран дублирано бг_аудио',
  el: 'μεταγλωττισμένο μεταγλωττισμένη μεταγλωττισμενο μεταγλωττισμενη',
  ar: 'مدبلج مدبلج_عربي مدبلج_للعربية',
};
for (const [language, words] of Object.entries(DUBBED)) add('always', words, { language });
add('word', 'lektor dubbing', { language: 'pl' });
add('word', 'yerli', { language: 'tr' });

const SUBTITLED = {
  pt: 'legendado legendada',
  es: 'vose subtitulado subtitulada sub_español',
  it: 'sub_ita subita',
  de: 'omu omdu untertitel',
  tr: 'turkce_altyazi turkce_altyazili altyazılı altyazili türkçe_altyazı türkçe_altyazılı türkçe_altyazili tr_altyazı tr_altyazılı tr_altyazili',
  pl: 'napisy_pl polskie_napisy',
  nl: 'ondertiteld',
  ro: 'subtitrat subtitrată subtitrat_ro',
  cs: 'cz_titulky titulky české_titulky',
  hu: 'feliratos magyar_felirat magyar_feliratos',
  sr: 'titlovano titlovana srpski_titl srpski_prevod',
  hr: 'hrvatski_titl hrvatski_prijevod',
  bg: 'субтитри бг_субтитри български_субтитри',
  el: 'υπότιτλοι υποτιτλοι υποτιτλισμένο',
  vi: 'vietsub',
  ar: 'مترجم مترجم_عربي',
};
for (const [language, words] of Object.entries(SUBTITLED))
  add('always', words, { language, isSubtitled: true });
add('word', 'napisy', { language: 'pl', isSubtitled: true });
add('word', 'altyazı altyazi', { language: 'tr', isSubtitled: true });

const LANGUAGES = {
  fr: 'fra fre qc vfstfr',
  en: 'en eng ing english',
  es: 'es esp spa cast lat latam mx spanish español castellano latino',
  pt: 'pt por portuguese português',
  br: 'br ptbr',
  de: 'de ger deu german deutsch',
  it: 'it ita italian italiano',
  ar: 'ar ara arab arabic عربي',
  tr: 'tr tur turkish türkçe',
  nl: 'nl ned dutch',
  pl: 'pl pol polish polski',
  ru: 'ru rus russian',
  hi: 'hin hindi',
  ta: 'tam tamil',
  te: 'tel telugu',
  kn: 'kannada',
  ml: 'malayalam',
  pa: 'punjabi',
  bn: 'bengali',
  mr: 'marathi',
  gu: 'gujarati',
  ur: 'urdu',
  da: 'danish dansk',
  sv: 'swedish svenska',
  no: 'norwegian norsk',
  fi: 'finnish',
  ko: 'korean',
  ja: 'japanese',
  zh: 'chinese mandarin cantonese',
  th: 'thai',
  vi: 'vietnamese',
  id: 'indonesian',
  tl: 'tagalog filipino',
  fa: 'persian farsi',
  he: 'hebrew',
  el: 'greek',
  cs: 'czech',
  hu: 'hungarian',
  ro: 'romanian',
  bg: 'bulgarian',
  hr: 'croatian',
  sr: 'serbian',
  sq: 'albanian',
  uk: 'ukrainian',
};
for (const [language, words] of Object.entries(LANGUAGES)) {
  add('name', words, { language });
  for (const word of words.split(' ').filter((name) => name.length > 4))
    add('always', `${word}_dubbed ${word}_dub ${word}_subbed ${word}_subs`, { language });
}

/** Countries that tell titles apart when they stand behind them: "The Office (US)". */
const COUNTRIES: Readonly<Record<string, string>> = {
  us: 'US',
  usa: 'US',
  uk: 'UK',
  gb: 'UK',
  au: 'AU',
  ca: 'CA',
  nz: 'NZ',
};
export const COUNTRY_WORDS = Object.keys(COUNTRIES);

/**
 * Where titles come from, as it stands in front of them and a separator: platforms,
 * collections and further countries.
 */
const ORIGINS = new Set(
  (
    'nf netflix amz amzn amazon prime d+ dsnp disney disney+ a+ atv atv+ atvp apple apple+ appletv+ p+ prmt paramount ' +
    'paramount+ pmt+ max hbo hbomax hmax hulu pcok peacock sky crunchyroll cr starz stz mubi canal canal+ c+ sc marvel dc ' +
    'pixar anime kids vod vip film films movie movies serie series cinema tv+ video plus new top xmas shahid osn tod ' +
    'neu nuevo estreno novo lançamento nouveau nouveauté nuovo yeni kino ' +
    'viaplay hotstar zee5 blutv gain exxen globoplay asia rakuten skyshowtime star+ discovery+ amc+ fx cw ' +
    'docu documentary documentaire miniseries stan crave joyn rtl+ videoland movistar+ vix+ sonyliv britbox regioflix'
  ).split(' '),
);
/** The languages of further codes in front of a title. */
const CODES = new Map(
  Object.entries({
    en: 'us usa uk gb ca au nz',
    el: 'gr gre',
    sq: 'al alb',
    cs: 'cz cze',
    sv: 'se swe scan nordic',
    da: 'dk den',
    ja: 'jp jpn',
    ko: 'kr kor',
    zh: 'cn chi',
    fa: 'ir per',
    uk: 'ua ukr',
    hr: 'exyu ex-yu yu cro',
    ro: 'ro rom',
    hu: 'hu hun',
    fi: 'fi fin',
    no: 'no nor',
    he: 'il isr heb',
    hi: 'in ind hi',
    bg: 'bg bul',
    ar: 'eg ksa uae ma dz tn iq lb kw qa bh om sa ye sy jo ly ae',
    de: 'at',
    ur: 'pk',
    vi: 'vn',
    sr: 'rs srb',
    bs: 'ba bih',
    mk: 'mk mkd',
    sl: 'si slo',
    sk: 'sk svk',
    lt: 'lt ltu',
    lv: 'lv lva',
    et: 'ee est',
    ka: 'ge geo',
    hy: 'am arm',
    az: 'az aze',
    kk: 'kz kaz',
    uz: 'uz',
    ku: 'ku kur kurd',
    so: 'so som',
    bn: 'bd',
    is: 'is',
    th: 'th',
    tl: 'ph',
    ml: 'ml',
    ca: 'cat',
  }).flatMap(([language, codes]) => codes.split(' ').map((code) => [code, language] as const)),
);

/** "İ" keeps its dot in lower case. Some lists write "*4K*" or "«FR»". */
const keyOf = (word: string) => word.toLowerCase().replace(/[\u0307.’'*~=#^"<>‹›«»【】•★☆✪-]/g, '');

const LONGEST_MARK = 24;
const DIVIDERS = /[/+&,-]/;

/** The marks that a word consists of, such as "FR" or "4K-FR". Null when it is none. */
export function marksOf(word: string): readonly Mark[] | null {
  if (word.length > LONGEST_MARK) return null;
  const mark = MARKS.get(keyOf(word));
  if (mark) return [mark];
  if (!/[^/+&,-][/+&,-]./.test(word)) return null;
  const parts = word.split(DIVIDERS).map((part) => MARKS.get(keyOf(part)));
  // "x264-GROUP": who made a file is no part of the title.
  if (parts[0]?.isRelease) return [parts[0]];
  return parts.every((part) => part !== undefined) ? parts : null;
}

const SECOND_WORDS = new Set([...MARKS.keys()].flatMap((words) => words.split(' ').slice(1)));

/** Whether the word may be a mark together with the one before it, as in "Dolby Vision". */
export const mayEndMark = (word: string) =>
  SECOND_WORDS.has(keyOf(word)) || SECOND_WORDS.has(keyOf(word.split(DIVIDERS, 1)[0]!));

export const countryOf = (word: string) => COUNTRIES[keyOf(word)];
export const isOrigin = (word: string) => ORIGINS.has(word.toLowerCase());
/**
 * The language of a code such as "GR" in front of a title. Undefined for others, such as "V"
 * for films in "V|DE: Dark".
 */
export const languageOfCode = (code: string) =>
  MARKS.get(keyOf(code))?.language ?? CODES.get(code.toLowerCase());
export const isKnownCode = (code: string) => CODES.has(code.toLowerCase());

/**
 * The codes of countries and languages that are clear even without a divider: "FR Action". The keys by which
 * categories are merged depend on them, so they stay as they are.
 */
export const CLEAR_CODES: ReadonlySet<string> = new Set(
  (
    'FR EN UK US USA AR TR DE ES IT PT BE CA CH NL PL IN AF MA DZ TN EX-YU EXYU AL RO GR RU KR JP CN BR MX LAT QC ' +
    'SE NO DK FI IR PK BD SO KU ARAB'
  ).split(' '),
);
/** Whether the text, beside a divider or alone, is the code of a country or language. */
export const isCountryOrLanguage = (text: string) =>
  CLEAR_CODES.has(text.toUpperCase()) || (/^[A-Z]{2,3}$/.test(text) && languageOfCode(text) !== undefined);

/** Takes out all words that can be marks, whatever stands around them. */
export const withoutMarkWords = (text: string) =>
  text
    .split(' ')
    .filter((word) => !MARKS.has(word) && !/^(?:19|20)\d\d$/.test(word))
    .join(' ');
