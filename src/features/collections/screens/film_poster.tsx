import { NetworkImage, type NetworkImageProps } from '#kit/images/network_image.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';

/** A poster that shows a film icon while there is no picture. */
export const FilmPoster = ({
  iconSize,
  radius,
  ...image
}: Pick<NetworkImageProps, 'address' | 'width' | 'height'> & { iconSize: number; radius: number }) => (
  <NetworkImage
    {...image}
    style={{ borderRadius: radius, background: '#2a2d3e' }}
    fallback={
      <AppIcon
        glyph="filmPlaceholder"
        size={iconSize}
        style={{ position: 'absolute', inset: 0, margin: 'auto', opacity: 0.2 }}
      />
    }
  />
);
