import { SUBTITLES_OFF, type TrackChoice, withAudio, withSubtitle } from '#features/profiles';
import type { Track } from '#platform/contract.ts';
import type { PlayerEngineState } from '../engine/player_engine.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { chosenAudio, chosenSubtitle, namesOf, usualAudio, usualSubtitle } from './fitting_tracks.ts';

type Tracks = Pick<PlayerEngineState, 'audioTracks' | 'subtitleTracks'>;

/**
 * Restores the viewer's last audio and subtitle choice for a film, series or channel. Track ids are valid for
 * one opening only, so languages and titles are stored.
 */
export class TrackMemory implements PlayerPart {
  /** The selections for the current stream. Tracks that arrive late never override a manual choice. */
  #audio = NOT_SELECTED;
  #subtitle = NOT_SELECTED;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    this.page.listen(this.page.engine.tracks, (tracks) => this.#restore(tracks));
  }

  chooseAudio(track: Track) {
    this.#selectAudio(track.id, true);
    this.#save(withAudio(this.#load(), namesOf(track)));
  }

  /** Null turns subtitles off. */
  chooseSubtitle(track: Track | null) {
    this.page.parts.externalSubtitles.clear();
    this.#selectSubtitle(track?.id ?? NONE, true);
    this.#save(withSubtitle(this.#load(), track && namesOf(track)));
  }

  /** Saves the choice of a downloaded file, which `ExternalSubtitles` selects itself. */
  rememberExternal(file: Pick<TrackChoice, 'extSubLang' | 'extSubFileId' | 'extSubScopeKey'>) {
    this.#subtitle = { id: null, isByHand: true };
    const { subLang: _, ...audio } = withSubtitle(this.#load(), null);
    this.#save({ ...audio, ...file, subEnabled: true });
  }

  #restore({ audioTracks, subtitleTracks }: Tracks) {
    // The track list is emptied at each opening.
    if (audioTracks.length + subtitleTracks.length === 0) {
      this.#audio = this.#subtitle = NOT_SELECTED;
      return;
    }
    const { resumeKey, isLive, services, parts } = this.page;
    const usesPreferences = resumeKey !== null || (isLive && services.device.isTvDevice);
    const { preferredAudioLang, preferredSubtitleLang } = services.playbackPreferences;
    const saved = this.#load();
    const audio =
      (saved && chosenAudio(audioTracks, saved)) ??
      // A channel keeps its own default track unless the viewer has named a language.
      (usesPreferences && !(isLive && preferredAudioLang === 'auto')
        ? usualAudio(audioTracks, preferredAudioLang, services.texts.language)
        : undefined);
    if (audio && !this.#audio.isByHand) this.#selectAudio(audio.id);

    if (this.#subtitle.isByHand || parts.externalSubtitles.reapply()) return;
    // External files are selected by the code that adds them.
    const own = subtitleTracks.filter(({ isExternal }) => !isExternal);
    const hasChosen = saved?.subEnabled || saved?.subLang === SUBTITLES_OFF;
    const subtitle = hasChosen
      ? saved.subEnabled && chosenSubtitle(own, saved)
      : usesPreferences && usualSubtitle(own, preferredSubtitleLang);
    this.#selectSubtitle(subtitle ? subtitle.id : NONE);
    if (saved?.subEnabled && saved.extSubLang) parts.externalSubtitles.autoRestore(saved, Boolean(subtitle));
  }

  #selectAudio(id: string, isByHand = false) {
    if (isByHand || this.#audio.id !== id) this.page.engine.selectAudioTrack(id);
    this.#audio = { id, isByHand };
  }
  #selectSubtitle(id: string, isByHand = false) {
    if (isByHand || this.#subtitle.id !== id) this.page.engine.selectSubtitleTrack(id);
    this.#subtitle = { id, isByHand };
  }

  #load(): TrackChoice | null {
    const { resumeKey, view, services } = this.page;
    if (resumeKey) return services.profiles.trackChoiceFor(resumeKey);
    return view.channel && services.channelLanguages.load(view.channel);
  }
  #save(choice: TrackChoice) {
    const { resumeKey, view, services } = this.page;
    if (resumeKey) services.profiles.recordTrackChoice(resumeKey, choice);
    else if (view.channel) services.channelLanguages.save(view.channel, choice);
  }
}

/** libmpv's id for "no track". */
const NONE = 'no';
const NOT_SELECTED: { readonly id: string | null; readonly isByHand: boolean } = {
  id: null,
  isByHand: false,
};
