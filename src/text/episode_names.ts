import { marksOf } from './name_marks.ts';
import { SEASON } from './name_words.ts';
import { tidyName } from './tidy_name.ts';
import { TitleNameReader } from './title_name_reader.ts';
import { plainTitle, readTitleName } from './title_names.ts';

/** Where a name says which episode it is. */
export interface EpisodeMark {
  /** Null when only the episode is named. */
  readonly season: number | null;
  readonly episode: number;
  readonly start: number;
  readonly end: number;
}

const SEASON_OR_PART = `(?:${SEASON}|الجزء)`;
const EPISODE =
  '(?:[ée]pisodes?|ep|epis[oó]dio|cap[ií]tulo|cap|folge|puntata|odcinek|odc|b[öo]l[üu]m|серия|серии|эпизод|الحلقة|الحلقه|حلقة|حلقه)';
const BEGIN = '(?<![\\p{L}\\p{N}])';
const GAP = '[\\s.,:_#–-]*';
const PATTERNS = [
  // "S01E02", "S1 E2", "S01.Ep.02", "T01E02", and several at once: "S01E01E02"
  `${BEGIN}[st](?<season>\\d{1,4})\\s?[.:x_-]?\\s?e(?:p\\.?\\s?)?(?<episode>\\d{1,5})(?!\\d)(?:-?e\\d{1,5}(?!\\d))*`,
  // "T1 CAP 8", "T01 C08"
  `${BEGIN}t(?<season>\\d{1,2})\\s?[.:x-]?\\s?c(?:ap\\.?\\s?)?(?<episode>\\d{1,4})(?!\\d)`,
  `${BEGIN}(?<season>\\d{1,2})x(?<episode>\\d{1,3})(?![\\p{L}\\p{N}])`,
  // "Saison 1 Episode 3", and in Russian "1 сезон 5 серия"
  `${BEGIN}${SEASON_OR_PART}${GAP}(?<season>\\d{1,4})${GAP}${EPISODE}${GAP}(?<episode>\\d{1,5})(?!\\d)`,
  `${BEGIN}(?<season>\\d{1,4})${GAP}${SEASON_OR_PART}${GAP}(?<episode>\\d{1,5})${GAP}${EPISODE}(?!\\p{L})`,
  // "1ª Temporada Ep 3"
  `${BEGIN}(?<season>\\d{1,2})\\s?[ªº°.]?\\s?${SEASON}${GAP}${EPISODE}${GAP}(?<episode>\\d{1,5})(?!\\d)`,
  `${BEGIN}${EPISODE}${GAP}(?<episode>\\d{1,5})(?!\\d)`,
  `${BEGIN}(?<episode>\\d{1,5})${GAP}(?:серия|эпизод|b[öo]l[üu]m)(?!\\p{L})`,
  `${BEGIN}e(?<episode>\\d{2,5})(?![\\p{L}\\p{N}])`,
].map((pattern) => new RegExp(pattern, 'iu'));

/**
 * These name an episode wherever they stand. "1x02" can mean anything, and "Star Wars Episode 4" is a film.
 */
const CLEAR_PATTERNS = [0, 1, 3, 4, 5].map((at) => PATTERNS[at]!);

export const findClearEpisodeMark = (name: string) => findMark(name, CLEAR_PATTERNS);
/** For names of which is known that they are those of episodes. */
export const findEpisodeMark = (name: string) => findMark(name, PATTERNS);

function findMark(name: string, patterns: readonly RegExp[]): EpisodeMark | null {
  if (!/\d/.test(name)) return null;
  for (const pattern of patterns) {
    const found = pattern.exec(name);
    if (!found) continue;
    const { season, episode } = found.groups!;
    return {
      season: season === undefined ? null : Number(season),
      episode: Number(episode),
      start: found.index,
      end: found.index + found[0].length,
    };
  }
  return null;
}

/**
 * "Naruto 001": what stands before the number at the end. Such a name means an episode only when others share
 * the rest, because "Room 104" is a title.
 */
export function splitEpisodeNumber(name: string) {
  const number = /(?<=[\s._–-]#?)\d{1,4}$/.exec(readTitleName(name).title)?.[0];
  if (!number) return null;
  const series = name.slice(0, name.lastIndexOf(number)).replace(/(?<![\s._#–-])[\s._#–-]+$/, '');
  return series ? { series, episode: Number(number) } : null;
}

/** "1x2-LEG Animals" */
const MARK_BESIDE_NUMBER = /^-(\p{Lu}+) (?=\S)/u;

/**
 * What an episode is called: the text behind its number, without marks. Empty when a provider's name
 * only tells series and number.
 */
export function episodeTitle(name: string, seriesName = '') {
  const reader = new TitleNameReader(name, false);
  const text = reader.readTitle() ?? '';
  const mark = findEpisodeMark(text);
  const rest = mark
    ? text
        .slice(mark.end)
        .replace(MARK_BESIDE_NUMBER, (all, word: string) => (marksOf(word) ? '' : all))
        .replace(/^\.(?!\.)/, '')
    : withoutSeries(text, plainTitle(seriesName));
  const title = tidyName(rest);
  return title?.split(/[\s.]+/).some((word) => !marksOf(word))
    ? title
    : titleInBrackets(name, reader.addition);
}

/** "Lizzie - odcinek 2 (Wybór Zawodu)". In front of the number, brackets belong to the series. */
function titleInBrackets(name: string, addition: string | null) {
  const mark = addition && findEpisodeMark(name);
  return mark && name.includes(addition, mark.end) ? addition : '';
}

/** Without a separator after it, the name is part of the title: "Lost in the Woods" of "Lost". */
function withoutSeries(title: string, series: string) {
  if (!series || !title.toLowerCase().startsWith(series.toLowerCase())) return title;
  const rest = title.slice(series.length);
  return rest === '' || /^\s*[-–—:]/.test(rest) ? rest : title;
}
