import { useEffect, useMemo } from 'react';
import type { KnownTitle } from '#core/titles.ts';
import { COLOURS_BOX } from '#kit/images/choose_picture.ts';
import { useImageServices } from '#kit/images/image_services.ts';
import { useIsInFront } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';

type Pictured = Pick<KnownTitle, 'tmdbId' | 'posterUrl' | 'backdropUrl'>;

const picturesOf = ({ posterUrl, backdropUrl }: Pictured) =>
  [posterUrl, backdropUrl].filter((address) => !!address) as string[];

/**
 * For heroes: leaves out titles without a picture that loads, as lists name many that are long gone. Where
 * there is none at all, as without a network, they all stay. So do those that film data, if there are any, may have a
 * picture of.
 */
export function useEntriesWithPicture<Entry extends Pictured>(
  entries: readonly Entry[],
  { isStandIn = false } = {},
): readonly Entry[] {
  const { images } = useImageServices();
  const hasFilmData = useOffer('filmData') && !isStandIn;
  const revision = useNotifier(images, (known) => known.revision);
  const isInFront = useIsInFront();
  useEffect(() => {
    if (!isInFront) return;
    const left = new AbortController();
    for (const address of new Set(
      entries.filter(({ tmdbId }) => !hasFilmData || !tmdbId).flatMap(picturesOf),
    ))
      void images.loadWhenThere(address, COLOURS_BOX, left.signal);
    return () => left.abort();
  }, [images, entries, hasFilmData, isInFront]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each revision, other pictures are missing
  return useMemo(() => {
    const shown = entries.filter(
      (entry) =>
        (hasFilmData && entry.tmdbId) ||
        picturesOf(entry).some((address) => images.missingSince(address) === null),
    );
    return shown.length > 0 && shown.length < entries.length ? shown : entries;
  }, [entries, images, hasFilmData, revision]);
}
