import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { showWarningToast } from '#kit/overlays/toasts.ts';
import type { FilmVersion } from '#provider/catalogue/records.ts';
import { classifyVersion } from '#text/version_menu.ts';
import type { EpisodeLaunch, FilmLaunch } from '../page/player_launch.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { lighterVersion, withMeasuredQuality } from './version_rules.ts';

/** Decides which versions are offered, and switches between them at the same position. */
export class VersionSwitch implements PlayerPart {
  readonly #launch: FilmLaunch | EpisodeLaunch | null;
  /** The version that really plays. The view already shows the target while a switch is running. */
  #confirmedId: number | null;
  #hasSwitched = false;
  /**
   * The ids of the versions that have an episode, by "season:number"; null when that could not be found out.
   */
  readonly #idsByEpisode = new Map<string, readonly number[] | null>();
  readonly #loads = new Latest();

  constructor(private readonly page: PlayerScreenState) {
    const { launch } = page;
    this.#launch = launch.kind === 'film' || launch.kind === 'episode' ? launch : null;
    this.#confirmedId = this.#launch?.versionStreamId ?? null;
  }

  start() {
    const launch = this.#launch;
    if (launch?.kind === 'film' && this.#isVersion(launch.filmId)) this.#confirmedId ??= launch.filmId!;
    if (launch) this.showConfirmedVersion();
  }

  /** The next lighter version, with the label for the button that offers it. */
  lighter() {
    const { versions, versionStreamId } = this.page.view;
    const version = this.#launch?.resolveVersionUrl && lighterVersion(versions, versionStreamId);
    if (!version) return null;
    const label =
      this.#shortLabel(version) ?? this.page.services.texts.t('playerControls.qualityMenu.unknownShort');
    return { version, label };
  }

  /** Takes the id of the launched version when it arrives late. */
  setLaunchedVersion(streamId: number) {
    if (this.#hasSwitched || !this.#isVersion(streamId)) return;
    this.#confirmedId = streamId;
    this.showConfirmedVersion();
  }

  showConfirmedVersion() {
    this.#showVersion(this.#confirmedId);
  }

  /** Call when a measured quality or the list for the episode has changed. */
  updateOffer() {
    this.#showVersion(this.page.view.versionStreamId);
  }

  episodeKnown() {
    const { episode } = this.page.view;
    if (!episode) return;
    const key = this.#episodeKey;
    const load = this.#launch?.kind === 'episode' && this.#launch.loadEpisodeVersions;
    const request = this.#loads.next();
    if (load && !this.#idsByEpisode.get(key)) {
      this.#idsByEpisode.delete(key);
      void load(episode.season, episode.episodeNum)
        .catch((error) => void ignoreExpectedFailure(error))
        .then((ids) => {
          if (!request.isCurrent) return;
          this.#idsByEpisode.set(key, ids ?? null);
          this.updateOffer();
        });
    }
    this.updateOffer();
  }

  /** Goes back to the version that has played, with a toast, when this one does not. */
  async switchStreamVersion(version: FilmVersion) {
    const { page } = this;
    const { vodStream } = page.parts;
    const launch = this.#launch;
    if (!launch?.resolveVersionUrl) return;
    this.#hasSwitched = true;
    const trial = vodStream.tryVersion(version);
    this.#showVersion(version.id);
    const outcome = await trial;
    if (outcome === 'superseded') return;
    if (typeof outcome !== 'string') {
      this.#confirmedId = version.id;
      launch.onVersionChanged?.(outcome);
      return page.show({ isLoading: false });
    }
    if (outcome === 'missing') this.#withdraw(version);
    this.showConfirmedVersion();
    if (outcome === 'failed') this.#warnOfFallback(version);
    await vodStream.openAgain();
  }

  dispose() {
    this.#loads.cancel();
  }

  get #episodeKey() {
    const { episode } = this.page.view;
    return episode ? `${episode.season}:${episode.episodeNum}` : '';
  }

  #isVersion(streamId: number | undefined) {
    return this.#launch?.versions?.some((version) => version.id === streamId) ?? false;
  }

  #showVersion(versionStreamId: number | null) {
    const versions = this.#offeredVersions(versionStreamId);
    const playing = [...versions, ...(this.#launch?.versions ?? [])].find(({ id }) => id === versionStreamId);
    const versionLabel = playing?.quality ?? this.#launch?.versionLabel ?? null;
    this.page.show({ versions, versionStreamId, versionLabel });
  }

  #offeredVersions(playingId: number | null) {
    const launch = this.#launch;
    if (!launch?.versions) return [];
    const ids = this.#idsByEpisode.get(this.#episodeKey);
    if (launch.kind === 'episode' && launch.loadEpisodeVersions && (playingId === null || ids === undefined))
      return [];
    const available = launch.versions.filter(({ id }) => ids?.includes(id));
    const { measuredQualities } = this.page.services;
    return (available.length > 0 ? available : launch.versions).map((version) =>
      withMeasuredQuality(
        version,
        measuredQualities.measuredQualityOf(
          `${launch.kind === 'episode' ? 'series' : 'movie'}:${version.id}`,
          this.page.playlistId,
        ),
      ),
    );
  }

  /** The version has no address for this episode, so the menu stops offering it. */
  #withdraw(version: FilmVersion) {
    const { services, view } = this.page;
    if (view.episode) {
      const ids = view.versions.map(({ id }) => id).filter((id) => id !== version.id);
      this.#idsByEpisode.set(this.#episodeKey, ids);
    }
    showWarningToast(services, services.texts.t('playerControls.versionMissingEpisode'));
  }

  #warnOfFallback(failed: FilmVersion) {
    const { services, view } = this.page;
    const current = view.versions.find(({ id }) => id === this.#confirmedId) ?? view.versions[0];
    if (current?.id === failed.id) return;
    const previous = current && this.#shortLabel(current);
    showWarningToast(
      services,
      previous
        ? services.texts.t('playerControls.qualitySwitchFailed', { previous })
        : services.texts.t('playerControls.qualitySwitchFailedGeneric'),
    );
  }

  #shortLabel(version: FilmVersion) {
    return classifyVersion(version, (key) => this.page.services.texts.t(key)).shortLabel;
  }
}
