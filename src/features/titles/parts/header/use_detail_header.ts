/*
 * Ties a `DetailHeaderController` to React and turns its state into the look and picture that the
 * header draws. The controller is built once, started in an effect and handed the current data
 * after every render. Its gallery is then reduced to one backdrop and one poster, with the help of
 * the shapes that the image service knows.
 */
import { useEffect, useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import { useMetadata } from '#features/metadata';
import { choosePicture, isWidePicture } from '#kit/images/choose_picture.ts';
import { useImageServices } from '#kit/images/image_services.ts';
import { preloadTitle } from '#kit/images/use_title_picture.ts';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import {
  DetailHeaderController,
  type DetailHeaderData,
  type HeroImageRole,
} from './detail_header_controller.ts';
import { backdropSize, logoBox, POSTER_CARD } from './header_image_boxes.ts';
import { usableUrls } from './image_gallery.ts';

export type DetailHeader = ReturnType<typeof useDetailHeader>;

/** The header of one title. A page that moves on to another title needs a new `key`. */
export function useDetailHeader(data: DetailHeaderData) {
  const { titleArtwork, artworkUrls } = useMetadata();
  const { images } = useImageServices();
  const { device } = useKit();
  const { isWideLayout } = useLayoutMetrics();
  // Built once, so `preload` keeps the name, device and layout of the first render. A backdrop
  // passes only if its shape is wide, while a poster passes once it has a shape.
  const [controller] = useState(() => {
    const preload = async (url: string, role: HeroImageRole) => {
      if (role === 'logo') return (await images.preload(url, logoBox(isWideLayout))) !== null;
      const picture = { name: data.name, posterUrl: null, backdropUrl: url };
      if (role === 'poster') await preloadTitle({ images, device }, picture, 'upright', POSTER_CARD);
      else await preloadTitle({ images, device }, picture, 'hero', backdropSize(device));
      const shape = images.shapeOf(url);
      return role === 'poster' ? !!shape : isWidePicture(shape);
    };
    return new DetailHeaderController({
      fetchArtwork: (tmdbId, kind) => titleArtwork.heroArtwork(tmdbId, kind),
      preload,
      isTmdbImage: (url) => artworkUrls.isTmdbImageUrl(url),
    });
  });
  useEffect(() => controller.start(), [controller]);
  // Without a dependency list this runs after every render, and on mount it follows `start`.
  useEffect(() => controller.refreshHeader(data));
  const { gallery, ...state } = useNotifier(controller, (c) => c.state);

  // The first poster that the page knew is there from the first frame.
  const [firstPoster = null] = usableUrls(data.posterCandidates);
  const [placeholder, setPlaceholder] = useState(firstPoster);
  // Setting state while rendering makes React render again at once. The check for an empty
  // placeholder ends that loop and keeps a later first poster from replacing the earlier one.
  if (firstPoster && !placeholder) setPlaceholder(firstPoster);
  const backdrops = gallery?.backdropUrls ?? [];
  // The first backdrop known to be wide wins, even from second place. Until one is known, the
  // first in the list stands in.
  const backdrop = backdrops.find((url) => isWidePicture(images.shapeOf(url))) ?? backdrops[0] ?? null;
  // An undefined `backdropUrl` means that the images have not settled, while null means that they
  // have and there is no backdrop.
  const look: TitleLook = {
    name: data.name,
    posterUrl: gallery?.posterUrl ?? placeholder,
    backdropUrl: state.imagesSettled ? backdrop : undefined,
  };
  return {
    ...state,
    look,
    /** What the look has for the head of the page. */
    picture: choosePicture(look, 'hero', images.shapeOf),
  };
}
