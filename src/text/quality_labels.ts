import { BLANK_RUNS } from './blanks.ts';
import { findGroup } from './bracket_groups.ts';

const IS_4K = /\b(4K|UHD|2160[pP])\b/i;
const IS_FHD = /\b(FHD|1080[pP]|FULL\s*HD)\b/i;
const IS_HD = /\b(HD|720[pP])\b/i;
const IS_SD = /\b(SD|480[pP]|576[pP]|LQ)\b/i;
// Next to a special format or after a bracket group, the bare number is enough.
const MAY_BE_4K = /\b(4K|UHD|2160[pP]?)\b/i;
const MAY_BE_FHD = /\b(FHD|1080[pP]?|FULL\s*HD)\b/i;
const MAY_BE_HD = /\b(HD|720[pP]?)\b/i;
const IS_3D = /\b3D\b/i;

/** Ranks of the labels that channels carry. */
const SCALE = new Map([
  ['SD', 1],
  ['HD', 2],
  ['FHD', 3],
  ['FHD+', 4],
  ['4K', 5],
]);
const BACKUP_PENALTY = 0.5;

/** "IMAX 4K", "DOLBY VISION"; null for names without such a format. */
export function specialFormatLabel(name: string) {
  if (!/imax|dolby/i.test(name)) return null;
  const formats = [/\bIMAX\b/i.test(name) && 'IMAX', /dolby\s*vision/i.test(name) && 'DOLBY VISION'];
  if (!formats.some(Boolean)) return null;
  const resolution = MAY_BE_4K.test(name) ? '4K' : MAY_BE_FHD.test(name) && 'FHD';
  return [...formats, IS_3D.test(name) && '3D', resolution].filter(Boolean).join(' ');
}

export function basicQualityLabel(name: string) {
  if (IS_4K.test(name)) return '4K';
  if (IS_FHD.test(name)) return 'FHD';
  if (IS_HD.test(name)) return 'HD';
  return IS_SD.test(name) ? 'SD' : null;
}

/** The label of a live channel. */
export const plainQualityLabel = (name: string) => (/\bFHD\+/i.test(name) ? 'FHD+' : basicQualityLabel(name));

const EXTRAS = (
  [
    ['4K', MAY_BE_4K],
    ['FHD', MAY_BE_FHD],
    ['HD', MAY_BE_HD],
    ['HDR', /\bHDR\b/i],
    ['3D', IS_3D],
  ] as const
).map(([label, pattern]) => ({ label, pattern, itself: new RegExp(`\\b${label}\\b`, 'i') }));

/** The label of a film or series, which may be a group such as "(VOSTFR)". Null when the name has none. */
export function qualityLabelOf(name: string) {
  const special = specialFormatLabel(name);
  if (special) return special;
  const found = firstGroup(name);
  if (!found) return plainQualityLabel(name);
  const extras = EXTRAS.filter(
    ({ pattern, itself }) => pattern.test(found.rest) && !itself.test(found.group),
  );
  return [found.group.toUpperCase(), ...extras.map(({ label }) => label)]
    .join(' ')
    .replace(BLANK_RUNS, ' ')
    .trim();
}

/** The first group in parentheses that is more than a year, and what follows it. */
function firstGroup(name: string) {
  for (let found = findGroup(name, '()'); found; found = findGroup(name, '()', found.end)) {
    const { content, end } = found;
    if (content && !/^\s*(?:19|20)\d{2}\s*$/.test(content))
      return { group: content.trim(), rest: name.slice(end) };
  }
  return null;
}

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

export const isBackupName = (name: string) => /\b(BKP|BACKUP)\b/i.test(name);

export interface NamedVariant {
  /** "SD" when the name gives no quality. */
  quality: string;
  isBackup: boolean;
  qualityKnown: boolean;
}

/** Parses the provider's name for one stream of a film or series. */
export function titleVariantOf(name: string): NamedVariant {
  const label = qualityLabelOf(name);
  return { quality: label ?? 'SD', isBackup: isBackupName(name), qualityKnown: label !== null };
}

/** The same for one stream of a live channel, whose labels are only those of the scale. */
export function liveVariantOf(name: string): NamedVariant {
  const label = plainQualityLabel(name);
  return { quality: label ?? 'SD', isBackup: isBackupName(name), qualityKnown: label !== null };
}

type Ranked = Pick<NamedVariant, 'quality' | 'isBackup'>;
const penaltyOf = ({ isBackup }: Ranked) => (isBackup ? BACKUP_PENALTY : 0);

/** Both comparators put the default version first. */
export const byTitleRank = (a: Ranked, b: Ranked) =>
  qualityRank(b.quality) - penaltyOf(b) - (qualityRank(a.quality) - penaltyOf(a));
export const byLiveRank = (a: Ranked, b: Ranked) =>
  liveQualityRank({ quality: b.quality }) -
  penaltyOf(b) -
  (liveQualityRank({ quality: a.quality }) - penaltyOf(a));

/** Channel lists built on the device store rank 0, so the rank is then derived from the label. */
export const liveQualityRank = ({ quality, rank }: { quality: string; rank?: number }) =>
  rank || (SCALE.get(quality) ?? 1);
