/*
 * Turns catalogue titles, and counts of them, into short texts for the screen.
 */
import type { TFunction } from 'i18next';
import type { TitleKind } from '#core/titles.ts';
import { type CatalogueTitle, nameOfTitle } from '#features/catalogue';
import { shownTitle } from '#text/title_names.ts';
import { hasExplicitQuality } from '#text/version_menu.ts';

/**
 * Falls back to the whole name when `shownTitle` leaves nothing of it.
 */
export const catalogueDisplayTitle = (title: CatalogueTitle) =>
  shownTitle(nameOfTitle(title)) || nameOfTitle(title);

/** The quality of the best version. Null when the provider names none. */
export function primaryQualityLabel({ versions: [best] }: CatalogueTitle) {
  // The first version counts as the best. A title without versions leaves `best` undefined and
  // gives null too.
  return best && hasExplicitQuality({ label: '', ...best }) ? best.quality : null;
}

export const titleCountText = (t: TFunction, count: number, kind: TitleKind) =>
  t(kind === 'series' ? 'catalog.countSeries' : 'catalog.countFilms', { count });
