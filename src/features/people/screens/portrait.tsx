import { NetworkImage, type NetworkImageProps } from '#kit/images/network_image.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';

/** The photo of a person, with an icon while there is none. */
export const Portrait = ({
  radius,
  ...image
}: Pick<NetworkImageProps, 'address' | 'width' | 'height'> & { radius: number }) => (
  <NetworkImage
    {...image}
    style={{ background: 'var(--card-colour)', borderRadius: radius }}
    fallback={
      <AppIcon
        glyph="person"
        size="45%"
        style={{ position: 'absolute', inset: 0, margin: 'auto', opacity: 0.25 }}
      />
    }
  />
);
