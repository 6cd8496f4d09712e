import { withTmdbId } from '#features/catalogue';
import { useShownEntry } from '#features/posters';
import { NetworkImage, type NetworkImageProps } from '#kit/images/network_image.tsx';
import { TvNetworkImage } from '#kit/images/tv_network_image.tsx';
import { TvPosterArt } from '#kit/tv_detail/tv_detail_tiles.tsx';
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
  shown: ReturnType<typeof useShownEntry>;
  width: number;
  height: number;
  cornerRadius?: number;
}

export const useShownHubEntry = ({ entry, tmdbId }: HubEntry, isNear = true) =>
  useShownEntry(withTmdbId(entry, tmdbId), { isNear });

/** Without a picture the tile shows the title, unless `isNamed` says that it stands elsewhere. */
export function PosterTile({ shown, isNamed, ...box }: PosterProps & { isNamed?: boolean }) {
  return (
    <CatalogueImage
      address={shown.posterUrl}
      fallback={
        !isNamed && (
          <span className={styles.missingPoster} dir="auto" data-moves>
            <span>{shown.name}</span>
          </span>
        )
      }
      {...box}
    />
  );
}

/** In the television's design units. Nothing is requested while `load` is false. */
export function TvPosterImage({ shown, load = true, ...box }: PosterProps & { load?: boolean }) {
  return (
    <TvNetworkImage
      address={load ? shown.posterUrl : null}
      fallback={
        load && !!shown.name && <TvPosterArt imageUrl={null} title={shown.name} radius={0} {...box} />
      }
      loading={null}
      placeholderColour={load ? 'var(--panel-colour)' : 'var(--tv-card-colour)'}
      {...box}
    />
  );
}
