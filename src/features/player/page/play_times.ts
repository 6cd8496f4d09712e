/** "07:05", "1:02:03". */
export function formatShortTime(seconds: number) {
  const whole = Math.max(0, Math.floor(seconds));
  const hours = Math.floor(whole / 3600);
  const rest = [Math.floor(whole / 60) % 60, whole % 60].map(twoDigits).join(':');
  return hours > 0 ? `${hours}:${rest}` : rest;
}

/** "+00:42", "-1:05:00". */
export const formatSignedTime = (seconds: number) =>
  `${seconds < 0 ? '-' : '+'}${formatShortTime(Math.abs(seconds))}`;

/** "07:05", "01:02:03": padded so that the width stays the same during playback. */
export const formatPlaybackTime = (seconds: number) =>
  seconds < 3600 ? formatShortTime(seconds) : formatShortTime(seconds).padStart(8, '0');

const twoDigits = (value: number) => `${value}`.padStart(2, '0');
