import { createLog } from '#core/log.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TrackChoice } from '#features/profiles';
import type { FilePath } from '#platform/contract.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { isPlausibleFps } from './online_subtitles_service.ts';
import {
  type SubtitleContent,
  type SubtitleSearchResult,
  subtitleResultLabel,
  subtitleSearchTitle,
} from './subtitle_results.ts';

interface ExternalSubtitle {
  readonly result: SubtitleSearchResult;
  readonly path: FilePath;
  /** The film or episode that the file belongs to. */
  readonly scopeKey: string;
}

const UNSCOPED = 'unscoped';
const VERIFY_MS = 800;
const log = createLog('Player');

/** The value of libmpv's "sub-fps". Only the small differences between film and PAL rates are corrected. */
export function subtitleFpsFor(fileFps: number | null, videoFps: number | null) {
  if (!fileFps || !videoFps || Math.abs(fileFps - videoFps) <= 0.1) return '0';
  const ratio = fileFps / videoFps;
  return ratio > 0.94 && ratio < 1.07 ? fileFps.toFixed(3) : '0';
}

/**
 * Plays downloaded subtitle files: adds them to the engine, again after each opening, and
 * fetches the next episode's.
 */
export class ExternalSubtitles implements PlayerPart {
  #current: ExternalSubtitle | null = null;
  #isAdded = false;
  #videoFps: number | null = null;
  /** Counts subtitle choices, so that a download which ends after a newer choice is not applied. */
  #choices = 0;
  readonly #triedScopes = new Set<string>();

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    // The track list is emptied at each opening and after a crash, and added files go with it.
    this.page.listen(this.page.engine.tracks, ({ audioTracks, subtitleTracks }) => {
      if (audioTracks.length + subtitleTracks.length === 0) this.#isAdded = false;
    });
  }

  beforeOpening() {
    this.#videoFps = null;
    this.#isAdded = false;
  }

  /** What a file belongs to: like the delays, it fits one film or one episode. */
  get scopeKey() {
    return this.page.trackDelayKeys[0] ?? UNSCOPED;
  }

  /** The file in use. */
  get current() {
    return this.#current?.scopeKey === this.scopeKey ? this.#current.result : null;
  }

  get content(): SubtitleContent {
    const { launch, vodLaunch, episodeNumbers: episode } = this.page;
    const title = subtitleSearchTitle(launch.title);
    const tmdbId = vodLaunch?.tmdbId ?? undefined;
    if (episode && episode.season >= 1 && episode.episodeNum >= 1)
      return { title, tmdbId, season: episode.season, episode: episode.episodeNum };
    // Without its numbers, an episode would be looked up as the film with the series' id.
    return vodLaunch && vodLaunch.kind !== 'film' && vodLaunch.seriesId ? { title } : { title, tmdbId };
  }

  async videoFps() {
    for (const property of ['container-fps', 'estimated-vf-fps']) {
      if (this.#videoFps) break;
      const fps = Number(await this.page.engine.get(property));
      if (isPlausibleFps(fps)) this.#videoFps = fps;
    }
    return this.#videoFps;
  }

  /**
   * Downloads and selects a file that was found for `scopeKey`. Returns false if another episode plays by
   * now. Rejects with the errors of `OnlineSubtitlesService.download`.
   */
  async pick(result: SubtitleSearchResult, scopeKey: string) {
    if (scopeKey !== this.scopeKey) return false;
    const choice = ++this.#choices;
    const path = await this.page.services.onlineSubtitles.download(result, this.content);
    if (!this.#isWanted(scopeKey, choice)) return false;
    this.#current = { result, path, scopeKey };
    this.page.parts.tracks.rememberExternal({
      extSubLang: result.language,
      extSubFileId: result.fileId,
      extSubScopeKey: scopeKey,
    });
    this.#add(this.#current);
    return true;
  }

  /** Called when the viewer chooses one of the stream's own subtitles, or none. */
  clear() {
    this.#choices++;
    this.#forget();
  }

  /**
   * Adds the file in use to a newly opened stream. Returns false if there is none for this film or episode.
   */
  reapply() {
    if (!this.#current || !this.current) {
      this.#forget();
      return false;
    }
    if (!this.#isAdded) this.#add(this.#current);
    return true;
  }

  /**
   * Brings back a file in the saved language, once per film or episode. If the stream has that language
   * itself, only a file picked for this very film or episode replaces it. A failure changes nothing.
   */
  autoRestore(saved: TrackChoice, streamHasLanguage: boolean) {
    const scopeKey = this.scopeKey;
    if (scopeKey === UNSCOPED || this.#triedScopes.has(scopeKey)) return;
    const isOfThis = this.page.trackDelayKeys.includes(saved.extSubScopeKey ?? '');
    if (streamHasLanguage && !isOfThis) return;
    this.#triedScopes.add(scopeKey);
    const choice = this.#choices;
    void this.#findSaved(saved)
      .then((result) =>
        result && this.#isWanted(scopeKey, choice) ? this.pick(result, scopeKey) : undefined,
      )
      .catch(ignoreExpectedFailure);
  }

  async #findSaved({ extSubLang = '', extSubFileId }: TrackChoice) {
    const { content } = this;
    const { onlineSubtitles } = this.page.services;
    const best = (results: readonly SubtitleSearchResult[]) =>
      results.find(({ fileId }) => fileId === extSubFileId) ??
      results.find(({ language }) => language.toLowerCase() === extSubLang.toLowerCase());
    const stored = best(await onlineSubtitles.cachedForContent(content));
    if (stored || this.page.playsDownload) return stored;
    const filter = { languages: [extSubLang], fps: await this.videoFps() };
    return best((await onlineSubtitles.searchForContent(content, filter)).results);
  }

  #isWanted(scopeKey: string, choice: number) {
    return !this.page.isDisposed && scopeKey === this.scopeKey && choice === this.#choices;
  }

  #forget() {
    if (!this.#current) return;
    // Coming back to this episode restores its file again.
    this.#triedScopes.delete(this.#current.scopeKey);
    this.#current = null;
    this.page.engine.set('sub-fps', '0');
  }

  #add(subtitle: ExternalSubtitle) {
    const { page } = this;
    const { engine, opening } = page;
    const { result, path } = subtitle;
    const label = subtitleResultLabel(result);
    const isInUse = () => opening.isCurrent && this.#current === subtitle;
    this.#isAdded = true;
    engine.addSubtitle(path, label, result.language);
    void this.videoFps().then((fps) => isInUse() && engine.set('sub-fps', subtitleFpsFor(result.fps, fps)));
    // libmpv can refuse a path without saying so. A copy under a plain temporary path gets one more try.
    page.after(VERIFY_MS, () => {
      if (!isInUse() || engine.state.subtitleTracks.some(({ title }) => title === label)) return;
      log('The subtitle file was not loaded; trying a copy.');
      const { files } = page.services.platform;
      const copy: FilePath = `temporary/subs/${result.fileId}.srt`;
      void files
        .read(path)
        .then((bytes) => files.write(copy, bytes))
        .then(() => isInUse() && engine.addSubtitle(copy, label, result.language))
        .catch(ignoreExpectedFailure);
    });
  }
}
