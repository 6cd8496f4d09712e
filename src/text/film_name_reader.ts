import { FILM_WORDS, movieGroupingKey, VARIANT_WORDS } from './grouping_keys.ts';
import { type NamedVariant, titleVariantOf } from './quality_labels.ts';
import { cleanStreamTitle } from './stream_titles.ts';
import { yearTextOf } from './title_years.ts';

export interface FilmName {
  title: string;
  key: string;
  variant: NamedVariant;
  year: string | null;
}

export const readFilmName = (name: string): FilmName => ({
  title: cleanStreamTitle(name),
  key: movieGroupingKey(name),
  variant: titleVariantOf(name),
  year: yearTextOf(name),
});

/**
 * `readFilmName` for the names of one list. A provider puts few frames, such as "|FR| … (2010) [4K]", around plain words
 * that no pattern touches. Each frame is read once, with a stand-in for the words: 75 ms for 100,000 names, not 230.
 */
export class FilmNameReader {
  /** By what stands before the words, then by what follows: to join the two for one key takes 25 ms more. */
  readonly #frames = new Map<string, Map<string, Frame | null>>();

  read(name: string): FilmName {
    // "Dolby Vision" is a label even in the middle of words.
    const found = /dolby/i.test(name) ? null : PLAIN_WORDS.exec(name);
    if (!found) return readFilmName(name);
    const words = found[0];
    const frame = this.#frameOf(name.slice(0, found.index), name.slice(found.index + words.length));
    if (!frame) return readFilmName(name);
    return {
      title: frame.beforeTitle + words + frame.afterTitle,
      key: frame.beforeKey + words.toLowerCase().replace(MARKS, ' ') + frame.afterKey,
      variant: frame.variant,
      year: frame.year,
    };
  }

  #frameOf(before: string, after: string) {
    if (before.length + after.length > LONGEST_FRAME) return null;
    let frames = this.#frames.get(before);
    if (!frames) {
      frames = new Map();
      this.#frames.set(before, frames);
    }
    let frame = frames.get(after);
    if (frame === undefined) {
      frame = readFrame(before + STAND_IN + after);
      frames.set(after, frame);
    }
    return frame;
  }
}

const STAND_IN = '\0';
/** A longer one holds a part of the title, and will not come again. */
const LONGEST_FRAME = 40;

// These two patterns hold the tags of title and label as well, but for some with digits. "Full" may find its "HD" later.
const TAG = `${VARIANT_WORDS.source}|${FILM_WORDS.source}|full\\b`;
// Without "İ", which becomes an "i" in the key. For the patterns each of these ends a word: "frère" begins with a tag.
const OTHER_LETTER = '[À-įı-\u167f\u1e00-\u1fff\u3001-\ud7ff]';
const WORD = `(?:(?!${TAG})(?:[a-z]+|\\d\\d?)\\b|${OTHER_LETTER})+`;
/** Marks between words, which the title keeps and for which the key has a blank. */
const MARKS = /[:,!?] |['’-]| [-–&] /g;
/** Between blanks, and not the "DE" of "DE | Title". */
const PLAIN_WORDS = new RegExp(
  `(?<![^ ])(?!\\w\\w\\w? \\|)${WORD}(?:(?: |${MARKS.source})${WORD})*(?![^ ])`,
  'i',
);

interface Frame {
  beforeTitle: string;
  afterTitle: string;
  beforeKey: string;
  afterKey: string;
  variant: NamedVariant;
  year: string | null;
}

/** Null where it matters which words stand in it: inside brackets, and where "++" could glue them to the next. */
function readFrame(text: string): Frame | null {
  const withoutGroups = text.replace(/\([^()[\]|\0]*\)|\[[^()[\]|\0]*\]/g, '');
  if (/[([\0].*\0|\+.*\+/s.test(withoutGroups)) return null;
  const { title, key, variant, year } = readFilmName(text);
  const [beforeTitle = '', afterTitle] = title.split(STAND_IN);
  const [beforeKey = '', afterKey] = key.split(STAND_IN);
  if (afterTitle === undefined || afterKey === undefined) return null;
  return { beforeTitle, afterTitle, beforeKey, afterKey, variant, year };
}
