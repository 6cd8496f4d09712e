import { genresNamedIn } from '#text/genre_words.ts';
import type { Kind } from '../film_data/film_records.ts';

/** What wishes are made of, in the application's languages. All patterns are for `comparableWords`. */

const word = (pattern: string) => new RegExp(`(?<!\\S)(?:${pattern})(?!\\S)`, 'g');

export const KINDS: readonly (readonly [Kind, RegExp])[] = [
  ['movie', word('films?|movies?|pelis?|peliculas?|filmes?|(?:ال)?(?:فيلم|فلم|افلام)ا?')],
  ['tv', word('(?:mini ?)?series?|tv shows?|(?:ال)?مسلسل(?:ات|ا)?')],
];

/** "I'd like a comedy" names no title. */
export const ASKING = word('(?:i|we|would|d|feel|feels|might) (?:like|love)(?: to (?:watch|see))?');

/** What stands before a name. */
export const ROLES = {
  like: word(
    [
      'like|similar to|in the style of',
      'comme|(?:dans|du) (?:le )?(?:style|genre) (?:de|d)|similaires? a',
      'como|tipo|al estilo de|no estilo de|parecid[oa]s? (?:a|com)|similar(?:es)? a|semelhantes? a',
      'مثل|يشبه|تشبه|شبيه ب|على غرار',
    ].join('|'),
  ),
  with: word('with|starring|featuring|avec|con|com|مع|(?:من )?بطوله'),
  by: word(
    '(?:directed |made )?by|(?:realise(?:e|s|es)? )?par|(?:dirigid[oa]s? )?por|(?:من )?اخراج|(?:لل|ال)مخرج',
  ),
};
/** These also stand before directors, but within names and before much else, too. */
export const OF = /^(?:from|of|de|d|du|del|di|do|da|من)$/;
export const AND = / (?:and|et|y|e) | و ?(?=\S{3})/;

const DECADES: readonly (readonly [number, RegExp])[] = [
  [1930, /^(?:thirties|trente|treinta|trinta|ثلاثين)/],
  [1940, /^(?:forties|quarante|cuarenta|quarenta|اربعين)/],
  [1950, /^(?:fifties|cinquante|cincuenta|cinquenta|خمسين)/],
  [1970, /^(?:seventies|soixante dix|setenta|سبعين)/],
  [1960, /^(?:sixties|soixante|sesenta|sessenta|ستين)/],
  [1990, /^(?:nineties|quatre vingts? dix|noventa|تسعين)/],
  [1980, /^(?:eighties|quatre vingts?|ochenta|oitenta|ثمانين)/],
];
const ENGLISH_DECADE = '(?:thir|for|fif|six|seven|eigh|nine)ties';
const ROMANCE_DECADE =
  'trente|quarante|cinquante|soixante dix|soixante|quatre vingts? dix|quatre vingts?|' +
  'treinta|cuarenta|cincuenta|sesenta|setenta|ochenta|noventa|trinta|quarenta|cinquenta|sessenta|oitenta';
const ARABIC_DECADE = '(?:ثلاث|اربع|خمس|ست|سبع|ثمان|تسع)ين';
/** "From the", "des", "de los" */
const BEFORE_YEARS = '(?:(?:from|in|of|the|des|de|du|dans|en|del|dos|das|do|da|em|في|من|فتره) )*';
const YEARS = '(?:(?:les )?annees|(?:l?os )?anos|l[eo]s|(?:la )?decada (?:de los|de|dos)|سنوات|ال)';
export const DECADE = word(
  `${BEFORE_YEARS}(?:(?:${YEARS} ?)?(?<a>(?:19|20)?\\d0) ?s|${YEARS} ?(?<b>(?:19|20)?\\d0|${ROMANCE_DECADE})|` +
    `(?<c>${ENGLISH_DECADE})|(?:ال)?(?<d>${ARABIC_DECADE})ي?ات)`,
);
/** The year in which a decade begins that a text names as "80", "1980" or "eighties". */
export function decadeOf(name: string) {
  const number = Number(name);
  if (!number) return DECADES.find(([, pattern]) => pattern.test(name))?.[0];
  return number >= 1000 ? number : number + (number < 30 ? 2000 : 1900);
}

const YEAR = '(?<year>(?:19[2-9]|20[0-4])\\d)';
export const SINCE = word(`(?:after|since|apres|depuis|despues de|desde|depois de|بعد|منذ) ${YEAR}`);
export const UNTIL = word(`(?:before|until|avant|antes de|قبل) ${YEAR}`);
/** Titles such as "1917" consist of a year, but nobody calls them "from 1917". */
export const FROM_YEAR = word(`(?:from|in|of|de|en|em|من|في|عام|سنه) (?:(?:ano|عام|سنه) )?${YEAR}`);
export const YEAR_ALONE = word(YEAR);
export const CLASSIC = word('class?i[cq]\\S*|كلاسيك\\S*');
export const RECENT = word('reci?ent\\S*|حديث\\S*');

/** By ISO codes, as film data name the language of the original. */
export const LANGUAGES: readonly (readonly [string, RegExp])[] = Object.entries({
  fr: 'french|francais\\S*|frances\\S*|فرنسي\\S*',
  en: 'english|anglais\\S*|ingles\\S*|americ[ai]\\S*|british|britan\\S*|انجليزي\\S*|امريكي\\S*|بريطاني\\S*',
  es: 'spanish|espa[gn][no]\\S*|mexic\\S*|argentin\\S*|اسباني\\S*|مكسيكي\\S*',
  pt: 'portugu?[ae]\\S*|brazilian|bresilien\\S*|brasil\\S*|برتغالي\\S*|برازيلي\\S*',
  ar: 'arab|arabic|arabes?|egyptian|egyptien\\S*|egipci\\S*|عربي\\S*|مصري\\S*',
  de: 'german|allemand\\S*|alema\\S*|الماني\\S*',
  it: 'italian\\S*|italien\\S*|ايطالي\\S*',
  ja: 'japanese|japon\\S*|ياباني\\S*',
  ko: 'korean|core[ae]n\\S*|كوري\\S*',
  zh: 'chinese|chino\\S*|chin[ae]s?|chines\\S*|صيني\\S*',
  hi: 'hindi|bollywood|indian\\S*|indien\\S*|هندي\\S*',
  tr: 'turkish|turcs?|turques?|turc[oa]s?|تركي\\S*',
  ru: 'russian|russes?|rus[oa]s?|russ[oa]s?|روسي\\S*',
  sv: 'swedish|suedois\\S*|suec[oa]s?|سويدي\\S*',
  da: 'danish|danois\\S*|danes|danesas?|dinamarques\\S*|دنماركي\\S*',
  no: 'norwegian|norvegien\\S*|norueg\\S*|نرويجي\\S*',
  nl: 'dutch|neerlandais\\S*|hollandais\\S*|holandes\\S*|هولندي\\S*',
  pl: 'polish|polonais\\S*|polac[oa]s?|polones\\S*|بولندي\\S*',
  fa: 'iranian|iranien\\S*|irani\\S*|ايراني\\S*',
  th: 'thai|thailandais\\S*|tailand\\S*|تايلاندي\\S*',
}).map(([code, pattern]) => [code, word(pattern)]);

/** Lists seldom have categories for these. */
const RARE_GENRES: readonly (readonly [number, RegExp])[] = [
  [10752, word('wars?|guerres?|guerras?|(?:ال)?حرب\\S*')],
  [37, word('westerns?|ويسترن')],
];
export const genresIn = (text: string) => [
  ...genresNamedIn(text),
  ...RARE_GENRES.filter(([, pattern]) => text.search(pattern) >= 0).map(([genre]) => genre),
];

/** Words around a name that are no part of it. */
const AROUND_NAMES = new Set(
  [
    'a an the some something anything any to watch see show me i want for in on and or good great best nice please',
    'tonight this evening now today my about that with alone couple friends release sci fi real actors short long',
    'whole christmas noel navidad natal cine cinema',
    'un une des les le la l quelque chose je veux voir regarder pour ce soir bon bons bonne bonnes meilleur meilleurs',
    'una unos unas algo quiero ver para esta noche buen buena buenas mejor mejores los las el hoy',
    'um uma uns umas quero assistir hoje noite bom boa bons boas melhor melhores o os as',
    'شيء شي اريد ان اشاهد مشاهده الليله لهذه هذه افضل جيد',
  ].flatMap((words) => words.split(' ')),
);
export const isAroundNames = (text: string) => AROUND_NAMES.has(text) || OF.test(text);

/** Whether a word says something else than a name. */
export const isKnown = (text: string) =>
  isAroundNames(text) ||
  genresIn(text).length > 0 ||
  [...KINDS, ...LANGUAGES].some(([, pattern]) => text.search(pattern) >= 0);

/** "With my kids", "avec des amis": what follows these is nobody's name. */
export const BEFORE_NO_NAME =
  /^(?:an|some|my|our|lots|friends|des|les|mes|mon|ma|une?|beaucoup|unos|una?s?|los|las|mis?|much[oa]s|umas?|uns?|os|as|meus?|minhas?|muit[oa]s?) /;
