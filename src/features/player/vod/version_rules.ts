import type { FilmVersion } from '#provider/catalogue/records.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { qualityTier } from '#text/version_menu.ts';

const PLAIN_LABELS: ReadonlySet<string> = new Set(['SD', 'HD', 'FHD', 'FHD+', '4K', 'UHD']);

const isPlainLabel = (label: string) => PLAIN_LABELS.has(label.trim().toUpperCase());

/** A measured quality replaces a plain label, but not a name such as "Director's Cut". */
export const descriptiveLabel = (label: string, measured: string | null) =>
  measured && isPlainLabel(label) ? measured : label;

export const withMeasuredQuality = (version: FilmVersion, measured: string | null): FilmVersion =>
  measured && isPlainLabel(version.quality) ? { ...version, quality: measured, qualityKnown: true } : version;

/**
 * Returns the best regular version below the playing one; null when there is none or its quality is unknown.
 */
export function lighterVersion(versions: readonly FilmVersion[], streamId: number | null) {
  const playing = versions.find((version) => version.id === streamId);
  const limit = (playing && qualityTier(playing)) ?? 0;
  let best: FilmVersion | null = null;
  for (const version of versions) {
    const tier = qualityTier(version) ?? 0;
    if (!version.isBackup && tier < limit && tier > ((best && qualityTier(best)) ?? 0)) best = version;
  }
  return best;
}

type VideoSize = Pick<EpisodeItem, 'videoWidth' | 'videoHeight'>;

/** Goes by the width where it is known, because wide films have fewer lines than their quality suggests. */
export function qualityOfSize({ videoWidth, videoHeight }: VideoSize) {
  const [side, hd, fhd, uhd] =
    (videoWidth ?? 0) > 0 ? [videoWidth!, 1200, 1800, 3200] : [videoHeight ?? 0, 700, 1000, 2000];
  if (side <= 0) return null;
  return side < hd ? 'SD' : side < fhd ? 'HD' : side < uhd ? 'FHD' : '4K';
}

/** The most frequent quality among the episodes. */
export function seriesQuality(episodes: readonly VideoSize[]) {
  const counts = new Map<string, number>();
  for (const label of episodes.map(qualityOfSize)) if (label) counts.set(label, (counts.get(label) ?? 0) + 1);
  return [...counts].sort(([, a], [, b]) => b - a)[0]?.[0] ?? null;
}
