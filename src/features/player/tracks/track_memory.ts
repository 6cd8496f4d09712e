import {
  SUBTITLES_OFF,
  type TrackChoice,
  type TrackNames,
  withAudio,
  withSubtitle,
} from '#features/profiles';
import type { Track } from '#platform/contract.ts';
import type { PlayerEngineState } from '../engine/player_engine.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import {
  codesOf,
  findTrack,
  isSameLanguage,
  nameOf,
  plainSubtitle,
  usualAudio,
  usualAudioLanguages,
  usualSubtitle,
} from './fitting_tracks.ts';
import { numberInLabel, numberLabel } from './track_labels.ts';

type Tracks = Pick<PlayerEngineState, 'audioTracks' | 'subtitleTracks'>;

/**
 * Restores the viewer's last audio and subtitle choice for a film, series or channel. Track ids are valid for
 * one opening only, so languages and titles are stored.
 *
 * libmpv loads only the chosen tracks ahead, and a channel cannot be read again. Another track would begin with seconds
 * of silence. So the languages are named before each opening, and a channel is opened again for another sound.
 */
export class TrackMemory implements PlayerPart {
  /** The selections for the current stream. Tracks that arrive late never override a manual choice. */
  #audio = NOT_SELECTED;
  #subtitle = NOT_SELECTED;
  /** The sound that the viewer has chosen on the channel that plays. */
  #ofChannel: { readonly channelId: number | undefined; readonly name: TrackNames } | null = null;
  /** Those of the present opening. Until they arrive, the engine still lists the last ones. */
  #tracks: Tracks | null = null;
  /** What libmpv was told last, by property. */
  readonly #named = new Map([
    ['alang', ''],
    ['slang', ''],
  ]);

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    this.page.listen(this.page.engine.tracks, (tracks) => {
      // The track list is emptied at each opening.
      const isEmpty = tracks.audioTracks.length + tracks.subtitleTracks.length === 0;
      if (isEmpty) this.#audio = this.#subtitle = NOT_SELECTED;
      this.#tracks = isEmpty ? null : tracks;
      this.episodeKnown();
    });
  }

  episodeKnown() {
    if (this.#tracks) this.#restore(this.#tracks);
  }

  beforeOpening() {
    this.#tracks = null;
    const { isLive, services, view } = this.page;
    if (this.#ofChannel?.channelId !== view.channel?.streamId) this.#ofChannel = null;
    const { preferredAudioLang, preferredSubtitleLang } = services.playbackPreferences;
    const saved = this.#choice;
    const usual =
      !isLive || this.#usesPreferredAudio
        ? usualAudioLanguages(preferredAudioLang, services.texts.language)
        : [];
    this.#name('alang', [...codesOf(saved?.audioLang), ...usual]);
    const subtitles = hasChosenSubtitle(saved)
      ? saved.subEnabled && (saved.extSubLang ?? saved.subLang)
      : this.#usesPreferences && preferredSubtitleLang !== 'off' && preferredSubtitleLang;
    this.#name('slang', codesOf(subtitles || undefined));
  }

  /** The id of the sound track that a channel is opened with, if its language does not say which one it is. */
  get firstAudioTrack() {
    return this.page.isLive ? numberInLabel(this.#choice?.audioTitle) : undefined;
  }

  /** `tracks` is the list that the viewer sees. */
  chooseAudio(track: Track, tracks: readonly Track[] = this.page.engine.state.audioTracks) {
    const { isLive, view, parts, engine } = this.page;
    const name = isLive ? nameOnAir(track, tracks) : nameOf(track, tracks);
    this.#save(withAudio(this.#load(), name));
    if (isLive) this.#ofChannel = { channelId: view.channel?.streamId, name };
    const isHeard = engine.state.selected.audio === track.id;
    // A paused channel is opened again anyway when it goes on.
    const isOpenedAgain = isLive && !view.replay && !isHeard && !parts.liveEdge.isPaused;
    if (isOpenedAgain && parts.liveEdge.resumeLiveEdge()) return;
    this.#selectAudio(track.id, true);
  }

  /** Null turns subtitles off. */
  chooseSubtitle(track: Track | null, tracks = ownSubtitles(this.page.engine.state)) {
    this.page.parts.externalSubtitles.clear();
    this.#selectSubtitle(track?.id ?? NONE, true);
    this.#save(withSubtitle(this.#load(), track && nameOf(track, tracks)));
  }

  /** Saves the choice of a downloaded file, which `ExternalSubtitles` selects itself. */
  rememberExternal(file: Pick<TrackChoice, 'extSubLang' | 'extSubFileId' | 'extSubScopeKey'>) {
    this.#subtitle = { id: null, isByHand: true };
    const { subLang: _, ...audio } = withSubtitle(this.#load(), null);
    this.#save({ ...audio, ...file, subEnabled: true });
  }

  #restore({ audioTracks, subtitleTracks }: Tracks) {
    const { isLive, services, parts } = this.page;
    const { preferredAudioLang, preferredSubtitleLang } = services.playbackPreferences;
    const saved = this.#choice;
    const audio =
      this.#heardAudio(audioTracks) ??
      (saved && findTrack(audioTracks, { language: saved.audioLang, title: saved.audioTitle })) ??
      // Of a channel, libmpv has taken the best one, and another would begin with silence.
      (this.#usesPreferences && !isLive
        ? usualAudio(audioTracks, preferredAudioLang, services.texts.language)
        : undefined);
    if (audio && !this.#audio.isByHand) this.#selectAudio(audio.id);

    if (this.#subtitle.isByHand || parts.externalSubtitles.reapply()) return;
    // External files are selected by the code that adds them.
    const own = ownSubtitles({ subtitleTracks });
    const subtitle = hasChosenSubtitle(saved)
      ? saved.subEnabled &&
        (saved.extSubLang
          ? plainSubtitle(own, saved.extSubLang)
          : findTrack(own, { language: saved.subLang, title: saved.subTitle }))
      : this.#usesPreferences && usualSubtitle(own, preferredSubtitleLang);
    this.#selectSubtitle(subtitle ? subtitle.id : NONE);
    if (saved?.subEnabled && saved.extSubLang) parts.externalSubtitles.autoRestore(saved, Boolean(subtitle));
  }

  /** Of two tracks in the language of the channel's viewer, the one that it was opened with stays. */
  #heardAudio(tracks: readonly Track[]) {
    const { isLive, engine } = this.page;
    if (!isLive) return undefined;
    const find = (wanted: string | null | undefined) => tracks.find(({ id }) => id === wanted);
    const heard = find(this.firstAudioTrack) ?? find(engine.state.selected.audio);
    return heard && isSameLanguage(heard.language, this.#choice?.audioLang) ? heard : undefined;
  }

  get #usesPreferences() {
    const { trackChoiceKeys, isLive, services } = this.page;
    return trackChoiceKeys.length > 0 || (isLive && services.device.isTvDevice);
  }
  /** A channel keeps its own default track unless the viewer has named a language. */
  get #usesPreferredAudio() {
    const { isLive, services } = this.page;
    return this.#usesPreferences && !(isLive && services.playbackPreferences.preferredAudioLang === 'auto');
  }

  #name(property: 'alang' | 'slang', codes: readonly string[]) {
    const value = [...new Set(codes)].join();
    if (value === this.#named.get(property)) return;
    this.#named.set(property, value);
    this.page.engine.set(property, value);
  }

  #selectAudio(id: string, isByHand = false) {
    if (isByHand || this.#audio.id !== id) this.page.engine.selectAudioTrack(id);
    this.#audio = { id, isByHand };
  }
  #selectSubtitle(id: string, isByHand = false) {
    if (isByHand || this.#subtitle.id !== id) this.page.engine.selectSubtitleTrack(id);
    this.#subtitle = { id, isByHand };
  }

  /** Where nothing can be saved, a choice still holds for the channel that plays. */
  get #choice() {
    const saved = this.#load();
    return this.#ofChannel ? withAudio(saved, this.#ofChannel.name) : saved;
  }

  #load(): TrackChoice | null {
    const { trackChoiceKeys, view, services } = this.page;
    if (view.channel) return services.channelLanguages.load(view.channel);
    for (const key of trackChoiceKeys) {
      const choice = services.profiles.trackChoiceFor(key);
      if (choice) return choice;
    }
    return null;
  }
  #save(choice: TrackChoice) {
    const { trackChoiceKeys, view, services } = this.page;
    const [key] = trackChoiceKeys;
    if (key) services.profiles.recordTrackChoice(key, choice);
    else if (view.channel) services.channelLanguages.save(view.channel, choice);
  }
}

/** The stream's own ones, without downloaded files. */
export const ownSubtitles = ({ subtitleTracks }: Pick<Tracks, 'subtitleTracks'>) =>
  subtitleTracks.filter(({ isExternal }) => !isExternal);

/** A channel has to be opened with its sound, so one that its language does not tell goes by its number. */
function nameOnAir(track: Track, tracks: readonly Track[]): TrackNames {
  const { id, language } = track;
  const alike = tracks.filter((other) => isSameLanguage(other.language, language));
  const isToldByLanguage = alike.length === 1 && codesOf(language ?? undefined).length > 0;
  return isToldByLanguage ? nameOf(track, tracks) : { language, title: numberLabel(id) };
}

const hasChosenSubtitle = (saved: TrackChoice | null): saved is TrackChoice =>
  saved !== null && (saved.subEnabled || saved.subLang === SUBTITLES_OFF);

/** libmpv's id for "no track". */
const NONE = 'no';
const NOT_SELECTED: { readonly id: string | null; readonly isByHand: boolean } = {
  id: null,
  isByHand: false,
};
