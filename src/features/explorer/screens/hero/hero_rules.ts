import type { TFunction } from 'i18next';
import { genreLabel, type HeroItem } from '#features/metadata';

export const heroAccentColor = ({ accentColor }: Pick<HeroItem, 'accentColor'>) =>
  accentColor && /^#[0-9a-f]{6}$/i.test(accentColor) ? accentColor : '#7b73ff';

export const heroHeading = (t: TFunction, { themeLabel, kind }: HeroItem) =>
  themeLabel || t(kind === 'series' ? 'explorer.cultSeries' : 'explorer.cultMovie');

export const heroGenres = (t: TFunction, { genres }: HeroItem, most: number) =>
  genres.slice(0, most).map((genre) => genreLabel(t, genre));

export function heroLength(t: TFunction, { kind, seasons, runtimeMinutes }: HeroItem) {
  if (kind === 'series' && seasons && seasons > 0) return t('explorer.heroSeasons', { count: seasons });
  return runtimeMinutes && runtimeMinutes > 0 ? formatHeroRuntime(runtimeMinutes) : null;
}

export function formatHeroRuntime(total: number) {
  const [hours, minutes] = [Math.floor(total / 60), total % 60];
  if (hours === 0) return `${minutes} min`;
  return minutes === 0 ? `${hours} h` : `${hours} h ${String(minutes).padStart(2, '0')}`;
}

export const formatHeroRating = (rating: number, language: string) =>
  rating.toFixed(1).replace('.', /^(fr|pt)/.test(language) ? ',' : '.');

/** Turns the address of a scaled TMDB picture into that of its source. */
export const inOriginalSize = (address: string) => address.replace(/\/t\/p\/w\d+\//, '/t/p/original/');
