/** The labels of a channel's streams. HEVC and RAW streams have a resolution that their names do not tell. */
const RANKS: Readonly<Record<string, number>> = {
  SD: 1,
  HEVC: 1.5,
  HD: 2,
  RAW: 2.5,
  FHD: 3,
  'FHD+': 4,
  '4K': 5,
};
const BACKUP_PENALTY = 0.5;

/** Channel lists built on the device store rank 0, so the rank is then derived from the label. */
export const liveQualityRank = ({ quality, rank }: { quality: string; rank?: number }) =>
  rank || (RANKS[quality] ?? 1);

/** Puts the default stream first. */
export function byLiveRank(
  one: { quality: string; isBackup: boolean },
  other: { quality: string; isBackup: boolean },
) {
  const rankOf = ({ quality, isBackup }: typeof one) =>
    liveQualityRank({ quality }) - (isBackup ? BACKUP_PENALTY : 0);
  return rankOf(other) - rankOf(one);
}
