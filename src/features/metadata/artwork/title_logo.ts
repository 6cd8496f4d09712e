import { objectsOf, type Row, realOf, textOf } from '#core/read_values.ts';
import { originalTitleOf, titleOf } from '../tmdb/tmdb_records.ts';

/** The value of TMDB's "include_image_language". `uiLanguage` has no region, as in "fr". */
export const imageLanguageList = (uiLanguage: string) =>
  [...new Set([uiLanguage, 'en', 'null', 'fr', 'es', 'pt', 'it', 'de', 'ja', 'ko'])].join(',');

/**
 * Returns the file path of the best logo. A translated title prefers a logo in the viewer's language; a title
 * that reads the same everywhere prefers its original logo.
 */
export function chooseTitleLogo(logos: unknown, uiLanguage: string, details: Row) {
  const [title, originalTitle] = [titleOf(details), originalTitleOf(details)];
  const original = textOf(details.original_language) ?? 'en';
  const isTranslated = title && originalTitle && lettersOf(title) !== lettersOf(originalTitle);
  const order = isTranslated ? [uiLanguage, original, 'en', 'null'] : [original, 'en', uiLanguage, 'null'];
  const [best] = objectsOf(logos)
    .map((logo) => ({
      path: textOf(logo.file_path) ?? '',
      rank: order.indexOf(textOf(logo.iso_639_1) ?? 'null'),
      average: realOf(logo.vote_average) ?? 0,
      votes: realOf(logo.vote_count) ?? 0,
    }))
    .filter(({ path, rank }) => path !== '' && rank >= 0 && !/\.svg$/i.test(path))
    .sort(
      (a, b) =>
        a.rank - b.rank || pngRank(a.path) - pngRank(b.path) || b.average - a.average || b.votes - a.votes,
    );
  return best?.path ?? null;
}

const lettersOf = (title: string) => title.toLowerCase().replace(/[^\p{L}\p{N}]+/gu, '');
const pngRank = (path: string) => (/\.png$/i.test(path) ? 0 : 1);
