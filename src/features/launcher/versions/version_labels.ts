import type { FilmDetail } from '#features/catalogue';
import { type MeasuredQualities, qualityOfSize } from '#features/player';
import type { ActiveProvider } from '#features/playlists';

const MOST_MEASURED = 6;
const QUALITY_TAG = /(^|[^A-Z0-9])(4K|UHD|2160P?|FHD|1080P?|FULL ?HD|HD|720P?)(?=[^A-Z0-9]|$)/i;

export const filmKey = (streamId: number) => `movie:${streamId}`;

/** Labels the versions of a film with their real quality, where the provider has reported a video size. */
export class VersionLabels {
  constructor(
    private readonly measured: MeasuredQualities,
    private readonly activeProvider: Pick<ActiveProvider, 'client'>,
  ) {}

  /** The quality from the detail when that belongs to this stream, and otherwise the stored one. */
  measuredFilmQuality(streamId: number, detail?: FilmDetail | null) {
    const label = detail?.streamId === streamId ? qualityOfSize(detail) : null;
    if (label) this.measured.setMeasuredQuality(filmKey(streamId), label);
    return label ?? this.measured.measuredQualityOf(filmKey(streamId));
  }

  /**
   * Asks the provider about versions whose label says nothing of their quality.
   * Returns whether any was measured.
   */
  async measureFilmVersionQualities(
    versions: readonly { label: string; streamId: number }[],
    stillWanted: () => boolean,
  ) {
    const unmeasured = versions
      .filter(
        ({ label, streamId }) =>
          streamId > 0 && !QUALITY_TAG.test(label) && !this.measuredFilmQuality(streamId),
      )
      .map(({ streamId }) => streamId);
    let hasMeasured = false;
    for (const streamId of [...new Set(unmeasured)].slice(0, MOST_MEASURED)) {
      if (!stillWanted()) break;
      const detail = await this.activeProvider.client?.filmDetail?.(streamId);
      if (this.measuredFilmQuality(streamId, detail)) hasMeasured = true;
    }
    return hasMeasured;
  }
}
