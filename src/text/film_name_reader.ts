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
 * A faster `readFilmName` for a whole list. A provider wraps plain titles in a few recurring frames, such as "|FR| …
 * (2010) [4K]". Each frame is parsed once with a placeholder title: 75 ms for 100,000 names instead of 230.
 */
export class FilmNameReader {
  /** Keyed by prefix, then by suffix. Joining the two into one key costs 25 ms more. */
  readonly #frames = new Map<string, Map<string, Frame | null>>();

  read(name: string): FilmName {
    // "Dolby Vision" is a label even in the middle of words.
    // Whether "EN" is one depends on the words around it.
    const found = /dolby/i.test(name) || name.includes(' EN ') ? null : PLAIN_WORDS.exec(name);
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
/** A longer frame contains part of the title and will not recur. */
const LONGEST_FRAME = 40;

// These two patterns also cover the tags of title and label, except some with digits. "Full" may be followed by "HD".
const TAG = `${VARIANT_WORDS.source}|${FILM_WORDS.source}|full\\b`;
// Excludes "İ", which becomes "i" in the key. The patterns treat these letters as word ends, so "frère" starts with a
// tag.
const OTHER_LETTER = '[À-įı-\u167f\u1e00-\u1fff\u3001-\ud7ff]';
const WORD = `(?:(?!${TAG})(?:[a-z]+|\\d\\d?)\\b|${OTHER_LETTER})+`;
/** Punctuation between words. The title keeps it and the key replaces it with a blank. */
const MARKS = /[:,!?] |['’-]| [-–&] /g;
/** Matches plain words between blanks, but not the "DE" of "DE | Title". */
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

/** Returns null when the result would depend on the title: inside brackets, or where "++" could join two words. */
function readFrame(text: string): Frame | null {
  const withoutGroups = text.replace(/\([^()[\]|\0]*\)|\[[^()[\]|\0]*\]/g, '');
  if (/[([\0].*\0|\+.*\+/s.test(withoutGroups)) return null;
  const { title, key, variant, year } = readFilmName(text);
  const [beforeTitle = '', afterTitle] = title.split(STAND_IN);
  const [beforeKey = '', afterKey] = key.split(STAND_IN);
  if (afterTitle === undefined || afterKey === undefined) return null;
  return { beforeTitle, afterTitle, beforeKey, afterKey, variant, year };
}
