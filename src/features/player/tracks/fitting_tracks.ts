import type { Track } from '../../../platform/contract.ts';
import type { TrackChoice } from '../../profiles/index.ts';
import type { PreferredAudioLang, PreferredSubtitleLang } from '../../settings/index.ts';
import { languageDisplayName } from './track_labels.ts';

type Named = Pick<Track, 'language' | 'title' | 'isForced'>;

/** The sound track that comes closest to what the viewer chose for another opening or episode. */
export function chosenAudio<T extends Named>(tracks: readonly T[], chosen: TrackChoice) {
  const speaks = ({ language }: T) => isSameLanguage(language, chosen.audioLang);
  const isCalled = ({ title }: T) => isSameTitle(title, chosen.audioTitle);
  return (
    tracks.find((track) => speaks(track) && isCalled(track)) ??
    tracks.find((track) => speaks(track) || isCalled(track))
  );
}

/** Of a film for which nothing was chosen. Undefined leaves the choice to the film. */
export function usualAudio<T extends Named>(
  tracks: readonly T[],
  wish: PreferredAudioLang,
  deviceLocale: string,
) {
  if (wish === 'original') return undefined;
  const language = wish === 'auto' ? deviceLocale.slice(0, 2).toLowerCase() : wish;
  const spoken = language === 'fr' || language === 'pt' ? language : 'en';
  return tracks.find((track) => isSameLanguage(track.language, spoken)) ?? tracks[0];
}

/** As `chosenAudio`. Who chose subtitles for foreign dialogue alone gets no others. */
export function chosenSubtitle<T extends Named>(
  tracks: readonly T[],
  { subLang, subTitle, extSubLang }: TrackChoice,
) {
  if (extSubLang) return plainSubtitle(tracks, extSubLang);
  const isCalled = ({ title }: T) => isSameTitle(title, subTitle);
  if (isForced({ title: subTitle ?? null, isForced: false })) return tracks.find(isCalled);
  const spoken = tracks.filter(({ language }) => isSameLanguage(language, subLang));
  const plain = spoken.filter((track) => !isForced(track));
  return plain.find(isCalled) ?? plain[0] ?? spoken.find(isCalled) ?? spoken[0];
}

export const usualSubtitle = <T extends Named>(tracks: readonly T[], wish: PreferredSubtitleLang) =>
  wish === 'off' ? undefined : plainSubtitle(tracks, wish);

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
