import type { PreferredAudioLang, PreferredSubtitleLang } from '#features/preferences';
import type { TrackChoice } from '#features/profiles';
import type { Track } from '#platform/contract.ts';
import { languageCodes, languageDisplayName, trackLabel } from './track_labels.ts';

type Named = Pick<Track, 'kind' | 'id' | 'language' | 'title' | 'isForced'>;

/**
 * Returns the language and title that identify a track in this or another file. Their label in the list
 * identifies tracks with neither, which are common on channels, and forced subtitles that only a flag marks.
 */
export function namesOf(track: Named) {
  const { language, title } = track;
  const needsLabel = isForced(track) ? !saysForced(title) : !title && !languageDisplayName(language);
  return { language, title: needsLabel ? trackLabel(track) : title || null };
}

/**
 * Finds the audio track closest to the viewer's earlier choice. A title never stands for another language.
 */
export function chosenAudio<T extends Named>(tracks: readonly T[], chosen: TrackChoice) {
  const speaks = ({ language }: T) => isSameLanguage(language, chosen.audioLang);
  const isCalled = (track: T) => isSameTitle(namesOf(track).title, chosen.audioTitle);
  const mayBe = ({ language }: T) => !languageOf(language) || !languageOf(chosen.audioLang);
  return (
    tracks.find((track) => speaks(track) && isCalled(track)) ??
    tracks.find(speaks) ??
    tracks.find((track) => mayBe(track) && isCalled(track))
  );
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

/** Like `chosenAudio`. A choice of forced subtitles never falls back to full ones. */
export function chosenSubtitle<T extends Named>(
  tracks: readonly T[],
  { subLang, subTitle, extSubLang }: TrackChoice,
) {
  if (extSubLang) return plainSubtitle(tracks, extSubLang);
  const isCalled = (track: T) => isSameTitle(namesOf(track).title, subTitle);
  if (saysForced(subTitle)) return tracks.find(isCalled);
  const written = tracks.filter(({ language }) => isSameLanguage(language, subLang));
  const plain = written.filter((track) => !isForced(track));
  return plain.find(isCalled) ?? plain[0] ?? written.find(isCalled) ?? written[0] ?? tracks.find(isCalled);
}

export const usualSubtitle = <T extends Named>(tracks: readonly T[], preference: PreferredSubtitleLang) =>
  preference === 'off' ? undefined : plainSubtitle(tracks, preference);

const plainSubtitle = <T extends Named>(tracks: readonly T[], language: string) =>
  tracks.find((track) => !isForced(track) && isSameLanguage(track.language, language));

type Word = string | null | undefined;
const saysForced = (title: Word) => /force|forcé/i.test(title ?? '');
const isForced = ({ title, isForced }: Pick<Named, 'title' | 'isForced'>) => isForced || saysForced(title);
const isSameTitle = (one: Word, other: Word) => Boolean(one) && one === other;
export const isSameLanguage = (one: Word, other: Word) =>
  languageOf(one) !== '' && languageOf(one) === languageOf(other);
/** Files use codes of two and of three letters, for French and English also whole words and regions. */
const languageOf = (code: Word) => languageDisplayName(/^(?:fr|en)/i.exec(code ?? '')?.[0] ?? code ?? null);
