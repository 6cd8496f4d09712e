const TOLERANCE = 0.05;
const LEAST_TOLERANCE_SECONDS = 180;

/** Whether two running times can be those of one film; null when one is unknown. */
export function durationsAgree(expectedMs: number, candidateSeconds: number | null) {
  if (expectedMs <= 0 || candidateSeconds === null || candidateSeconds <= 0) return null;
  const expectedSeconds = expectedMs / 1000;
  const tolerance = Math.max(expectedSeconds * TOLERANCE, LEAST_TOLERANCE_SECONDS);
  return Math.abs(expectedSeconds - candidateSeconds) <= tolerance;
}

export function detailDurationSeconds(detail: { durationSecs?: number | null; duration?: string | null }) {
  const seconds = detail.durationSecs ?? 0;
  return seconds >= 1 ? seconds : parseDurationText(detail.duration);
}

/** Returns the seconds in "1:30:00", "01:35" or "95". A bare number means minutes. */
export function parseDurationText(text: string | null | undefined) {
  const parts = (text ?? '').split(':').map((part) => part.trim());
  if (parts.length === 1) return /^\d+$/.test(parts[0]!) ? Number(parts[0]) * 60 : null;
  if (!parts.every((part) => /^\d+(\.\d+)?$/.test(part))) return null;
  return Math.round(parts.reduce((total, part) => total * 60 + Number(part), 0));
}
