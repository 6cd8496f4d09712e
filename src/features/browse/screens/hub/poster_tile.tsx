import { useTmdbPoster } from '#features/metadata';
import { kindOfTitle } from '#features/posters';
import { NetworkImage, type NetworkImageProps } from '#kit/images/network_image.tsx';
import { TvNetworkImage } from '#kit/images/tv_network_image.tsx';
import type { HubEntry } from '../../hub_data/hub.ts';
import styles from './hub.module.css';

/** A picture on the catalogue's placeholder colour. Without a size it fills its parent. */
export const CatalogueImage = ({
  cornerRadius = 0,
  ...image
}: Omit<NetworkImageProps, 'style'> & { cornerRadius?: number }) => (
  <NetworkImage {...image} style={{ borderRadius: cornerRadius, background: '#151821' }} />
);

interface PosterProps {
  entry: Pick<HubEntry, 'entry' | 'title' | 'tmdbId' | 'posterUrl' | 'catalogueItem'>;
  width: number;
  height: number;
  cornerRadius?: number;
}

/**
 * TMDB's poster, unless the entry already has final artwork. The result depends only on the TMDB id, the kind and the
 * entry's own picture, so a tile that is reused for another title or playlist cannot keep an old poster.
 */
function useEntryPoster(
  { entry: item, tmdbId, posterUrl, catalogueItem }: PosterProps['entry'],
  load = true,
) {
  return useTmdbPoster({
    tmdbId: load && !catalogueItem ? tmdbId : null,
    kind: kindOfTitle(item),
    imageUrl: load ? posterUrl : null,
  });
}

/** Without a picture the tile shows the title, unless `isNamed` says that it stands elsewhere. */
export function PosterTile({ entry, isNamed, ...box }: PosterProps & { isNamed?: boolean }) {
  return (
    <CatalogueImage
      address={useEntryPoster(entry)}
      fallback={
        !isNamed && (
          <span className={styles.missingPoster} dir="auto" data-moves>
            <span>{entry.title}</span>
          </span>
        )
      }
      {...box}
    />
  );
}

/** The same in the television's design units. Nothing is requested while `load` is false. */
export function TvPosterImage({ entry, load = true, ...box }: PosterProps & { load?: boolean }) {
  const address = useEntryPoster(entry, load);
  return (
    <TvNetworkImage
      address={address}
      placeholderColour={load ? 'var(--panel-colour)' : 'var(--tv-card-colour)'}
      {...box}
    />
  );
}
