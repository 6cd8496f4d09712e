import type { TitleName } from './title_names.ts';

/** Ranks of the labels that streams carry. */
const SCALE = new Map([
  ['SD', 1],
  ['HD', 2],
  ['FHD', 3],
  ['FHD+', 4],
  ['4K', 5],
]);
const BACKUP_PENALTY = 0.5;

/** 3D and Dolby Vision rank low: few devices show them well. */
export function qualityRank(label: string) {
  const plain = SCALE.get(label);
  if (plain !== undefined) return plain;
  const text = label.toUpperCase();
  if (text.includes('3D')) return 0.9;
  if (/DOLBY\s*VISION/.test(text)) return 0.95;
  const rank = SCALE.get(text);
  if (rank !== undefined) return rank;
  if (/4K|UHD/.test(text)) return 5;
  if (/FHD|1080/.test(text)) return 3;
  if (/\bHD\b|720/.test(text)) return 2;
  return text.includes('HDR') ? 2.5 : 1;
}

export interface NamedVersion {
  /** "SD" when the name gives no quality. It is stored so, and `qualityKnown` decides what is shown. */
  quality: string;
  isBackup: boolean;
  qualityKnown: boolean;
}

export const namedVersionOf = ({ quality, isBackup }: TitleName): NamedVersion => ({
  quality: quality ?? 'SD',
  isBackup,
  qualityKnown: quality !== null,
});

type Ranked = Pick<NamedVersion, 'quality' | 'isBackup'>;
const rankOf = ({ quality, isBackup }: Ranked) => qualityRank(quality) - (isBackup ? BACKUP_PENALTY : 0);

/** Puts the default version first. */
export const byTitleRank = (a: Ranked, b: Ranked) => rankOf(b) - rankOf(a);
