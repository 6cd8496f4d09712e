import type { PreferredAudioLang, PreferredSubtitleLang } from '#features/preferences';
import type { TrackNames } from '#features/profiles';
import type { Track } from '#platform/contract.ts';
import { languageCodes, languageDisplayName, trackLabels } from './track_labels.ts';

type Named = Pick<Track, 'kind' | 'id' | 'language' | 'title' | 'isForced'>;

/**
 * Returns what identifies a track of a file, also in other files. Its label in the menu stands for a title that another
 * track of its language has, too, or that does not say that only foreign dialogue is translated.
 */
export function nameOf<T extends Named>(track: T, tracks: readonly T[]): TrackNames {
  const { language, title } = track;
  const first = tracks.find((each) => isAlike(each, track)) ?? track;
  const isTold = isForced(track) ? saysForced(title) : Boolean(title || languageOf(language));
  if (first === track && isTold) return { language, title: title || null };
  return { language, title: trackLabels(tracks)[tracks.indexOf(track)] ?? null };
}

/**
 * Finds the track of that name, in this or another file, or the closest one of its language. Forced subtitles have no
 * stand-in, and a title stands for another language only if one of the two is unknown.
 */
export function findTrack<T extends Named>(
  tracks: readonly T[],
  { language, title }: { readonly language: Word; readonly title: Word },
) {
  const isCalled = (track: T) => nameOf(track, tracks).title === (title || null);
  const there = tracks.filter((track) => languageOf(track.language) === languageOf(language));
  const named = there.find(isCalled);
  if (named) return named;
  const isForcedOnly = tracks[0]?.kind === 'subtitle' && saysForced(title);
  const isKnown = languageOf(language) !== '';
  const closest =
    isKnown && !isForcedOnly ? (there.find((track) => !isForced(track)) ?? there[0]) : undefined;
  const mayBe = (track: T) => !isKnown || !languageOf(track.language);
  return closest ?? (title ? tracks.find((track) => mayBe(track) && isCalled(track)) : undefined);
}

/** Finds the preferred audio track for a film without a saved choice. Undefined keeps the file's default. */
export function usualAudio<T extends Named>(
  tracks: readonly T[],
  preference: PreferredAudioLang,
  appLanguage: string,
) {
  if (preference === 'original') return undefined;
  const language = preference === 'auto' ? appLanguage.slice(0, 2) : preference;
  const spoken = (wanted: string) => tracks.find((track) => isSameLanguage(track.language, wanted));
  return spoken(language) ?? spoken('en') ?? tracks[0];
}

/**
 * The same as a list for libmpv, which chooses a track by it before the file is open. An empty list keeps the
 * file's default track.
 */
export function usualAudioLanguages(preference: PreferredAudioLang, appLanguage: string) {
  if (preference === 'original') return [];
  const language = preference === 'auto' ? appLanguage.slice(0, 2) : preference;
  return [language, 'en', 'fr'].flatMap(languageCodes);
}

/** All codes of a language that was stored. A label has none. */
export function codesOf(language: string | undefined) {
  const [code = ''] = /^(?:fr|en)|^[a-z]{2,3}$/i.exec(language ?? '') ?? [];
  return code ? languageCodes(code.toLowerCase()) : [];
}

export const usualSubtitle = <T extends Named>(tracks: readonly T[], preference: PreferredSubtitleLang) =>
  preference === 'off' ? undefined : plainSubtitle(tracks, preference);

/** The subtitles of a language that translate everything. */
export const plainSubtitle = <T extends Named>(tracks: readonly T[], language: string) =>
  tracks.find((track) => !isForced(track) && isSameLanguage(track.language, language));

type Word = string | null | undefined;
const saysForced = (title: Word) => /force|forcé/i.test(title ?? '');
const isForced = ({ title, isForced }: Pick<Named, 'title' | 'isForced'>) => isForced || saysForced(title);
const isAlike = (one: Named, other: Named) =>
  languageOf(one.language) === languageOf(other.language) &&
  (one.title || null) === (other.title || null) &&
  isForced(one) === isForced(other);
export const isSameLanguage = (one: Word, other: Word) =>
  languageOf(one) !== '' && languageOf(one) === languageOf(other);
/** Files use codes of two and of three letters, for French and English also whole words and regions. */
const languageOf = (code: Word) => languageDisplayName(/^(?:fr|en)/i.exec(code ?? '')?.[0] ?? code ?? null);
