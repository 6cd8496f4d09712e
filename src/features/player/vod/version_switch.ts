import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { showWarningToast } from '#kit/overlays/toasts.ts';
import type { FilmVersion } from '#provider/catalogue/records.ts';
import { classifyVersion } from '#text/version_menu.ts';
import type { EpisodeLaunch, FilmLaunch } from '../page/player_launch.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { findOrNull } from '../stream/find_stream.ts';
import { lighterVersion, withMeasuredQuality } from './version_rules.ts';

const TRY_MS = 8000;
/** Providers do not always serve a version in the container that they announce. */
const USUAL_CONTAINERS = ['mkv', 'mp4', 'ts'];

/** Decides which versions are offered, and switches between them at the same position. */
export class VersionSwitch implements PlayerPart {
  readonly #launch: FilmLaunch | EpisodeLaunch | null;
  /** The version that really plays. The view already shows the target while a switch is running. */
  #confirmedId: number | null;
  #containerExtension: string;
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
    this.#containerExtension = this.#launch?.containerExtension ?? 'mp4';
  }

  /** The container in which the playing version opened. */
  get containerExtension() {
    return this.#containerExtension;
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

  loadCurrentEpisodeVersions() {
    const { episode } = this.page.view;
    const key = this.#episodeKey;
    const load = this.#launch?.kind === 'episode' && this.#launch.loadEpisodeVersions;
    const request = this.#loads.next();
    if (load && episode && !this.#idsByEpisode.get(key)) {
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

  /** Falls back to the previous stream, with a toast, when the version plays in no container. */
  async switchStreamVersion(version: FilmVersion) {
    const { page } = this;
    const { vodStream, episodes, resume } = page.parts;
    const launch = this.#launch;
    if (!launch?.resolveVersionUrl) return;
    const request = vodStream.begin();
    const previousAddress = page.address;
    this.#hasSwitched = true;
    this.#showVersion(version.id);
    episodes.forgetPrefetch();

    const tried = new Set<string>();
    const containers = new Set([version.containerExtension, launch.containerExtension, ...USUAL_CONTAINERS]);
    for (const container of containers) {
      const address =
        container && (await findOrNull(() => launch.resolveVersionUrl?.(version.id, container)));
      if (!request.isCurrent) return;
      if (!address || tried.has(address)) continue;
      tried.add(address);
      const isPlaying = await vodStream.tryOpenStream(request, address, resume.positionSeconds, TRY_MS);
      if (!request.isCurrent) return;
      if (!isPlaying) continue;
      this.#confirmedId = version.id;
      this.#containerExtension = container;
      launch.onVersionChanged?.(version);
      return page.show({ isLoading: false });
    }

    if (tried.size === 0) this.#withdraw(version);
    this.showConfirmedVersion();
    if (tried.size > 0) this.#warnOfFallback(version);
    await vodStream.open(request, previousAddress, resume.positionSeconds);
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
