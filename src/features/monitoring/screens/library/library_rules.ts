import {
  LIBRARY_KINDS,
  type LibraryAnalytics,
  type LibraryKind,
  type QualityCounts,
} from '../../records/library_analytics.ts';

export const KIND_GLYPHS = { channels: 'liveTv', movies: 'film', series: 'series' } as const;
export const KIND_LABELS = {
  channels: 'library.channels',
  movies: 'library.films',
  series: 'library.series',
} as const;

export const QUALITIES = [
  { key: 'k4', label: '4K', tone: '#ffd60a' },
  { key: 'fhd', label: 'FHD', tone: '#30d158' },
  { key: 'hd', label: 'HD', tone: '#0a84ff' },
  { key: 'sd', label: 'SD', tone: '#8e8e93' },
] as const;

/** A `kind` of null means the whole library. */
export function qualityCountsFor(
  analytics: LibraryAnalytics | undefined,
  kind: LibraryKind | null,
): QualityCounts {
  const kinds: readonly LibraryKind[] = kind ? [kind] : LIBRARY_KINDS;
  const sum = (key: keyof QualityCounts) =>
    kinds.reduce((total, each) => total + (analytics?.qualityByType[each][key] ?? 0), 0);
  return { k4: sum('k4'), fhd: sum('fhd'), hd: sum('hd'), sd: sum('sd') };
}

const totalOf = ({ k4, fhd, hd, sd }: QualityCounts) => k4 + fhd + hd + sd;

/**
 * In percent of all entries, because many state no quality: a few films in 4K do not make it a library in 4K.
 */
export function qualityShares(analytics: LibraryAnalytics | undefined, kind: LibraryKind | null) {
  const counts = qualityCountsFor(analytics, kind);
  const entries = (kind ? analytics?.summary.breakdown[kind] : analytics?.summary.total) ?? 0;
  const total = Math.max(entries, totalOf(counts), 1);
  return QUALITIES.map((quality) => ({ ...quality, share: (100 * counts[quality.key]) / total }));
}

/** False for a portal: it lists a few titles at a time, so only the size of its library is known. */
export const knowsQualities = (analytics: LibraryAnalytics | undefined) =>
  totalOf(qualityCountsFor(analytics, null)) > 0;
export const knowsContent = ({ topCategories, languages, epgCoverage, ...more }: LibraryAnalytics) =>
  [
    topCategories.length,
    languageShares(languages).length,
    epgCoverage.total,
    more.catchupStats?.total,
    more.contentAgeStats?.total,
    more.metadataCompleteness?.total,
  ].some(Boolean);

/** Ties go to FHD, then HD, then 4K. */
export const dominantQuality = (counts: QualityCounts) =>
  (['fhd', 'hd', 'k4', 'sd'] as const).reduce((best, key) => (counts[key] > counts[best] ? key : best));

/** The eight largest languages. Their shares ignore the items whose language is unknown. */
export function languageShares(languages: LibraryAnalytics['languages']) {
  const known = Object.entries(languages).filter(([code]) => code !== 'other');
  const total = known.reduce((sum, [, { count }]) => sum + count, 0);
  return known
    .map(([code, { count, percentage }]) => ({
      code: code.toLowerCase(),
      count,
      share: total > 0 ? Math.round((100 * count) / total) : percentage,
    }))
    .sort((one, other) => other.count - one.count)
    .slice(0, 8);
}
