import type { PreferredAudioLang, PreferredSubtitleLang } from '#features/preferences';
import type { TrackChoice } from '#features/profiles';
import type { Track } from '#platform/contract.ts';
import { languageDisplayName, trackLabel } from './track_labels.ts';

type Named = Pick<Track, 'kind' | 'id' | 'language' | 'title' | 'isForced'>;

/**
 * Returns the language and title that identify a track in this or another file. Tracks with neither, which are common
 * on channels, are identified by their list label.
 */
export function namesOf(track: Named) {
  const { language, title } = track;
  return { language, title: title || (languageDisplayName(language) ? null : trackLabel(track)) };
}

/** Finds the audio track closest to the viewer's earlier choice. */
export function chosenAudio<T extends Named>(tracks: readonly T[], chosen: TrackChoice) {
  const speaks = ({ language }: T) => isSameLanguage(language, chosen.audioLang);
  const isCalled = (track: T) => isSameTitle(namesOf(track).title, chosen.audioTitle);
  return (
    tracks.find((track) => speaks(track) && isCalled(track)) ??
    tracks.find((track) => speaks(track) || isCalled(track))
  );
}

/** Finds the preferred audio track for a film without a saved choice. Undefined keeps the file's default. */
export function usualAudio<T extends Named>(
  tracks: readonly T[],
  preference: PreferredAudioLang,
  deviceLocale: string,
) {
  if (preference === 'original') return undefined;
  const language = preference === 'auto' ? deviceLocale.slice(0, 2).toLowerCase() : preference;
  const spoken = language === 'fr' || language === 'pt' ? language : 'en';
  return tracks.find((track) => isSameLanguage(track.language, spoken)) ?? tracks[0];
}

/** Like `chosenAudio`. A choice of forced subtitles never falls back to full ones. */
export function chosenSubtitle<T extends Named>(
  tracks: readonly T[],
  { subLang, subTitle, extSubLang }: TrackChoice,
) {
  if (extSubLang) return plainSubtitle(tracks, extSubLang);
  const isCalled = (track: T) => isSameTitle(namesOf(track).title, subTitle);
  if (isForced({ title: subTitle ?? null, isForced: false })) return tracks.find(isCalled);
  const written = tracks.filter(({ language }) => isSameLanguage(language, subLang));
  const plain = written.filter((track) => !isForced(track));
  return plain.find(isCalled) ?? plain[0] ?? written.find(isCalled) ?? written[0] ?? tracks.find(isCalled);
}

export const usualSubtitle = <T extends Named>(tracks: readonly T[], preference: PreferredSubtitleLang) =>
  preference === 'off' ? undefined : plainSubtitle(tracks, preference);

const plainSubtitle = <T extends Named>(tracks: readonly T[], language: string) =>
  tracks.find((track) => !isForced(track) && isSameLanguage(track.language, language));

const isForced = ({ title, isForced }: Pick<Named, 'title' | 'isForced'>) =>
  isForced || /force|forcé/i.test(title ?? '');

type Word = string | null | undefined;
const isSameTitle = (one: Word, other: Word) => Boolean(one) && one === other;
const isSameLanguage = (one: Word, other: Word) =>
  languageOf(one) !== '' && languageOf(one) === languageOf(other);
/** Files use codes of two and of three letters, for French and English also whole words and regions. */
const languageOf = (code: Word) => languageDisplayName(/^(?:fr|en)/i.exec(code ?? '')?.[0] ?? code ?? null);
