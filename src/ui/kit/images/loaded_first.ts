import type { TitleLook } from '#core/titles.ts';
import type { PictureBox } from '#platform/contract.ts';
import type { KitServices } from '../kit_services.ts';
import type { PictureFrame } from './choose_picture.ts';
import type { ImageServices } from './image_services.ts';
import { preloadTitle } from './use_title_picture.ts';

export type Pictured = Partial<Pick<TitleLook, 'posterUrl' | 'backdropUrl'>>;

/**
 * Loads the posters of the first `count` titles and returns all titles: those whose picture has loaded, then those that
 * did not answer in time or were not asked, and last those without a picture. The order among these stays. `size` is that
 * of a tile, in logical pixels, so that the tile draws its picture at once.
 */
export async function loadedFirst<Title extends Pictured>(
  services: Pick<ImageServices & KitServices, 'images' | 'device'>,
  titles: readonly Title[],
  {
    count,
    withinMs,
    size,
    frame = 'upright',
  }: { count: number; withinMs: number; size: Omit<PictureBox, 'fit'>; frame?: PictureFrame | undefined },
): Promise<readonly Title[]> {
  const { images } = services;
  const hasPicture = ({ posterUrl, backdropUrl }: Pictured) =>
    [posterUrl, backdropUrl].some((address) => address && images.shapeOf(address) !== null);
  const loaded = new Set<Title>();
  const timeIsUp = new AbortController();
  const load = async (title: Title) => {
    const { posterUrl = null, backdropUrl = null } = title;
    if (await preloadTitle(services, { name: '', posterUrl, backdropUrl }, frame, size, timeIsUp.signal))
      loaded.add(title);
  };
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, withinMs);
    void Promise.all(titles.filter(hasPicture).slice(0, count).map(load)).then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
  timeIsUp.abort();
  const placeOf = (title: Title) => (loaded.has(title) ? 0 : hasPicture(title) ? 1 : 2);
  return titles.toSorted((one, other) => placeOf(one) - placeOf(other));
}
