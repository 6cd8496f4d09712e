import { useEffect, useState } from 'react';
import { useMetadata } from '#features/metadata';
import { useImageServices } from '#kit/images/image_services.ts';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { DetailHeaderController, type DetailHeaderData } from './detail_header_controller.ts';
import { backdropBox, logoBox, POSTER_CARD_BOX } from './header_image_boxes.ts';
import { usableUrls } from './image_gallery.ts';

export type DetailHeader = ReturnType<typeof useDetailHeader>;

/** The header of one title. A page that moves on to another title needs a new `key`. */
export function useDetailHeader(data: DetailHeaderData) {
  const { titleArtwork, artworkUrls } = useMetadata();
  const { images } = useImageServices();
  const { device } = useKit();
  const { isWideLayout } = useLayoutMetrics();
  const [controller] = useState(() => {
    const boxes = { backdrop: backdropBox(device), poster: POSTER_CARD_BOX, logo: logoBox(isWideLayout) };
    return new DetailHeaderController({
      fetchArtwork: (tmdbId, kind) => titleArtwork.heroArtwork(tmdbId, kind),
      preload: async (url, role) => (await images.preload(url, boxes[role])) !== null,
      isTmdbImage: (url) => artworkUrls.isTmdbImageUrl(url),
    });
  });
  useEffect(() => controller.start(), [controller]);
  useEffect(() => controller.refreshHeader(data));
  const state = useNotifier(controller, (c) => c.state);

  const [firstPoster = null] = usableUrls(data.posterCandidates);
  const [placeholderPosterUrl, setPlaceholderPosterUrl] = useState(firstPoster);
  if (firstPoster && !placeholderPosterUrl) setPlaceholderPosterUrl(firstPoster);
  return {
    ...state,
    /** The first poster that the page knew. It is there from the first frame. */
    placeholderPosterUrl,
    posterUrl: state.gallery?.posterUrl ?? placeholderPosterUrl,
    /** The picture that gives the page its accent colour; null until the gallery is chosen. */
    primaryUrl: state.gallery?.backdropUrls[0] ?? state.gallery?.posterUrl ?? null,
    markBackdropsFailed: controller.markBackdropsFailed,
  };
}
