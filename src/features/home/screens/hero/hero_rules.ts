import type { TFunction } from 'i18next';
import type { TitleLook } from '#core/titles.ts';
import { genreLabel, type HeroItem } from '#features/metadata';
import { formatDuration } from '#kit/theme/formats.ts';

export const heroAccentColor = ({ accentColor }: Pick<HeroItem, 'accentColor'>) =>
  accentColor && /^#[0-9a-f]{6}$/i.test(accentColor) ? accentColor : '#7b73ff';

export const heroHeading = (t: TFunction, { themeLabel, kind }: HeroItem) =>
  themeLabel || t(kind === 'series' ? 'explorer.cultSeries' : 'explorer.cultMovie');

export const heroGenres = (t: TFunction, { genres }: HeroItem, most: number) =>
  genres.slice(0, most).map((genre) => genreLabel(t, genre));

export function heroLength(t: TFunction, { kind, seasons, runtimeMinutes }: HeroItem) {
  if (kind === 'series' && seasons && seasons > 0) return t('explorer.heroSeasons', { count: seasons });
  return runtimeMinutes && runtimeMinutes > 0 ? formatDuration(t, runtimeMinutes) : null;
}

/** An editor may have chosen the picture that the feed names. */
export const lookOfHero = ({ posterUrl }: HeroItem, shown: TitleLook): TitleLook => ({
  ...shown,
  posterUrl: posterUrl || shown.posterUrl,
});
