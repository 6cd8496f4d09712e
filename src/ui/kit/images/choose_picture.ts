import type { TitleLook } from '#core/titles.ts';
import type { PictureBox } from '#platform/contract.ts';

/**
 * - `upright`: a poster's tile
 * - `wide`: a wide tile or a large card
 * - `hero`: a hero, or the head of a page
 * - `ground`: behind what stands on it, where a poster shows only its colours
 * - `fan`: one of several small posters, left out without a picture
 */
export type PictureFrame = 'upright' | 'wide' | 'hero' | 'ground' | 'fan';

/** Width divided by height. Null if the address does not load, undefined if it has not been loaded yet. */
export type PictureShape = number | null | undefined;
export type ShapeOf = (address: string) => PictureShape;

export type ChosenPicture =
  /** Fills the frame, which may cut its edges. */
  | { readonly kind: 'filling'; readonly address: string }
  /** Stands in the frame uncut, on its own colours. */
  | { readonly kind: 'whole'; readonly address: string }
  /** Only its colours are drawn: in a ground, and while there may be a better picture, which is asked for. */
  | { readonly kind: 'colours'; readonly address: string | null }
  /** There is no picture, so the frame gets colours of its own and the title's name. */
  | { readonly kind: 'none'; readonly address: null };

/** Narrower pictures would lose too much if they filled a wide frame. */
const LEAST_WIDE = 1.2;
export const isWidePicture = (shape: PictureShape) => (shape ?? 0) >= LEAST_WIDE;

/**
 * Decides what is drawn of a title. The shape that an address turned out to have counts for more than the
 * field that named it. Until it is known, a poster is taken to be upright and a backdrop to be wide.
 */
export function choosePicture(
  { name, posterUrl, backdropUrl }: TitleLook,
  frame: PictureFrame,
  shapeOf: ShapeOf,
): ChosenPicture {
  const usable = (address: string | null | undefined) =>
    address && shapeOf(address) !== null ? address : null;
  const [poster, backdrop] = [usable(posterUrl), usable(backdropUrl)];
  const isWide = (address: string) =>
    isWidePicture(shapeOf(address) ?? (address === posterUrl ? 0 : LEAST_WIDE));
  const isAwaited = name === null || backdropUrl === undefined;

  if (frame === 'upright' || frame === 'fan') {
    const address = poster ?? (name === null ? null : backdrop);
    if (address) return { kind: 'filling', address };
  } else {
    const wide = [backdrop, poster].find((address) => address && isWide(address));
    if (wide && (wide === backdrop || !isAwaited)) return { kind: 'filling', address: wide };
    const upright = poster ?? backdrop;
    if (upright && !isAwaited) return { kind: frame === 'ground' ? 'colours' : 'whole', address: upright };
  }
  return isAwaited ? { kind: 'colours', address: poster } : { kind: 'none', address: null };
}

export type RowForm = 'wide' | 'upright';

/**
 * The form of a row's tiles. Film data have a wide picture of nearly every title; without them, the row goes by
 * what its titles name. It reads no loaded pictures, so that no row changes while it is looked at.
 */
export function rowForm(
  titles: readonly Partial<Pick<TitleLook, 'backdropUrl'>>[],
  hasFilmData: boolean,
): RowForm {
  const wide = titles.filter(({ backdropUrl }) => backdropUrl).length;
  return hasFilmData || 2 * wide >= titles.length ? 'wide' : 'upright';
}

/**
 * The box to ask for where the frame has this size. In a wide frame, it makes a picture of any shape as high
 * as the frame, so that the shape need not be known in advance, and a poster costs no more than it shows.
 */
export function boxOfFrame(frame: PictureFrame, { width, height }: Omit<PictureBox, 'fit'>): PictureBox {
  if (frame === 'upright' || frame === 'fan') return { width, height, fit: 'cover' };
  const covering = Math.max(height, (width * 9) / 16);
  return { width: (covering * 2) / 3, height: covering, fit: 'cover' };
}

/** So small a copy gives a frame its colours. It is soft when it is enlarged, which costs less than a blur. */
export const COLOURS_BOX = { width: 16, height: 9, fit: 'cover' } as const;

/** In the order of their size. A larger picture than any of these has to be the original. */
const TMDB_WIDTHS = { upright: [342, 500, 780], wide: [780, 1280] };

/** Asks TMDB for a larger file than the address names, if the picture needs it. In device pixels. */
export function inSizeFor(address: string, shape: 'upright' | 'wide', width: number) {
  return address.replace(/\/t\/p\/w(\d+)\//, (named, size) => {
    if (Number(size) >= Math.floor(width)) return named;
    const larger = TMDB_WIDTHS[shape].find((one) => one >= Math.floor(width));
    return `/t/p/${larger ? `w${larger}` : 'original'}/`;
  });
}
