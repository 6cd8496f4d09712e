import type { TFunction } from 'i18next';
import type { FilmDetail } from '#features/catalogue';
import { formatDuration } from '#kit/theme/formats.ts';

export const withoutBackups = <Version extends { isBackup: boolean }>(versions: readonly Version[]) =>
  versions.filter(({ isBackup }) => !isBackup);

type HasGenre = { readonly genre: string | null } | null | undefined;
const splitAt = (detail: HasGenre, separator: RegExp) =>
  (detail?.genre ?? '').split(separator).flatMap((genre) => genre.trim() || []);

export const splitGenres = (detail: HasGenre) => splitAt(detail, /[,/]/);
export const splitSeriesGenres = (detail: HasGenre) => splitAt(detail, /,/);

export const movieReleaseYear = (detail: Pick<FilmDetail, 'releaseDate'> | null | undefined) =>
  /\d{4}/.exec(detail?.releaseDate ?? '')?.[0] ?? null;

/** The provider's own text when it gives no seconds. */
export function runtimeLabel(
  t: TFunction,
  detail: Pick<FilmDetail, 'duration' | 'durationSecs'> | null | undefined,
) {
  const seconds = detail?.durationSecs ?? 0;
  return seconds > 0 ? formatDuration(t, Math.floor(seconds / 60)) : (detail?.duration ?? '');
}

/** Reads "1h 30m", "01:52:40", "52:31" or "95" to the nearest minute. */
export function durationMinutesFromText(text: string | null | undefined) {
  const parts = (text ?? '').split(':').map((part) => part.trim());
  const areNumbers = parts.every((part) => /^\d+$/.test(part));
  const [first = 0, second = 0, third = 0] = parts.map(Number);
  if (parts.length > 1) {
    if (!areNumbers) return null;
    return (
      (parts.length === 3 ? first * 60 + second + Number(third > 29) : first + Number(second > 29)) || null
    );
  }
  if (areNumbers) return first > 0 && first < 600 ? first : null;
  const numberBefore = (unit: RegExp) => Number(unit.exec(parts[0]!)?.[1] ?? 0);
  return numberBefore(/(?<!\d)(\d+)\s*h/) * 60 + numberBefore(/(?<!\d)(\d+)\s*m/) || null;
}
