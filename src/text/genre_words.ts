import { comparableWords, foldAccents, plainCapitals } from './plain_letters.ts';

/** TMDB's ids for the genres of films. */
export const GENRES = {
  action: 28,
  adventure: 12,
  animation: 16,
  comedy: 35,
  crime: 80,
  documentary: 99,
  drama: 18,
  family: 10751,
  fantasy: 14,
  horror: 27,
  mystery: 9648,
  romance: 10749,
  scienceFiction: 878,
  thriller: 53,
};

/**
 * Beginnings of words, as `comparableWords` writes them, in the application's languages and in those of many
 * lists. They stand in the names of categories and in what viewers wish for.
 */
const WORDS: readonly (readonly [RegExp, number])[] = [
  [/\b(?:action|accion|acao|azione|aksiyon|akcja|fight|epic|epiq)|اكشن|حركه/, GENRES.action],
  [/\b(?:ad?ventur|avventur|abenteuer|macera|przygod)|مغامر/, GENRES.adventure],
  [
    /\b(?:anim(?!al)|cartoon|dessin|desenho|dibujo|zeichentrick|manga\b|cizgi)|كرتون|رسوم|انمي/,
    GENRES.animation,
  ],
  [
    /\b(?:comed|commedia|komod|komed|funny|laugh|humour|drole|rire|reir|rir\b|divertid|engracad)|كوميد|ضحك/,
    GENRES.comedy,
  ],
  [/\b(?:crim|krimi|krymi|polic|polar\b|heist|gangster|mafia|suc\b)|جريمه|جرائم/, GENRES.crime],
  [/\b(?:document|dokument|doku\b|docu\b|belgesel|true story)|وثائق/, GENRES.documentary],
  [/\b(?:dram|sad\b|cry\b|trist|pleur|llor|chorar)|دراما|حزين/, GENRES.drama],
  [
    /\b(?:famil|kids?\b|child|enfant|jeunesse|nino|infanti|crianca|kinder|bambini|aile\b|cocuk)|عائل|اطفال/,
    GENRES.family,
  ],
  [/\b(?:fantas|magi)|سحر|فانتازيا/, GENRES.fantasy],
  [/\b(?:horr|orror|terror|scar[ey]|peur|frisson|epouvante|miedo|medo|korku)|رعب|مخيف/, GENRES.horror],
  [/\b(?:myster|mister|enquet|detect)|غموض/, GENRES.mystery],
  [/\b(?:roman[ctz]|love|amour|amor|liebe)|رومانس/, GENRES.romance],
  [
    /\b(?:sci ?fi|sc fiction|scien|scence|cienc|ficc|ficcao|fantascienz|bilim kurgu|spac|espac|robot|alien)|فضاء|خيال/,
    GENRES.scienceFiction,
  ],
  [/\b(?:thrill|suspen|gerilim)|اثاره|تشويق/, GENRES.thriller],
];

/** The genres that a text names, such as a category ("FR| ACTION/AVENTURE") or a wish ("something funny"). */
export function genresNamedIn(text: string): number[] {
  const words = comparableWords(plainCapitals(text));
  return WORDS.flatMap(([pattern, genre]) => (pattern.test(words) ? [genre] : []));
}

/** "Adult Swim" is a channel, and young adults have films of their own. */
const FOR_ADULTS =
  /\bxxx|(?<!young )\badult(?:s|es?|os?|i)?\b(?! swim)|\bporn|\berot[iy]|\bhentai\b|(?<![\d])(?:18 ?\+|\+ ?18)(?!\d)|للكبار|اباحي/;

/** Whether a category says that its titles are for adults. Many lists have no other mark for them. */
export const isAdultCategory = (name: string) =>
  FOR_ADULTS.test(foldAccents(plainCapitals(name).toLowerCase()));
