/**
 * Shortens counts, reads quality badges from free labels and hashes text, each from its argument
 * alone.
 */
export function compactCount(count: number) {
  if (count < 1000) return String(count);
  return `${(count / 1000).toFixed(count >= 10_000 ? 0 : 1)}k`;
}

/** "4K HDR" for "UHD HDR"; empty when the label names no known quality. */
export function qualityBadgeText(label: string) {
  const has = (pattern: RegExp) => pattern.test(label.toUpperCase());
  // The first match wins. "FULL HD" also contains the word HD, so the FHD pattern must come before
  // the HD one.
  const resolution =
    (has(/\b(4K|UHD|2160P?)\b/) && '4K') ||
    (has(/\b(FHD|1080P?|FULL HD)\b/) && 'FHD') ||
    (has(/\b(HD|720P?)\b/) && 'HD');
  return [resolution, has(/\bHDR\b/) && 'HDR', has(/\b3D\b/) && '3D'].filter(Boolean).join(' ');
}

export function textHash(text: string) {
  let hash = 0;
  // The mask keeps 31 bits, so the hash is never negative.
  for (let at = 0; at < text.length; at++) hash = (Math.imul(hash, 31) + text.charCodeAt(at)) & 0x7fffffff;
  return hash;
}
