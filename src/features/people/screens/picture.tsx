import { NetworkImage, type NetworkImageProps } from '#kit/images/network_image.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';

/** A poster or portrait on a dark tile, with an icon while there is no picture. */
export const Picture = ({
  glyph = 'filmPlaceholder',
  radius = 10,
  isDimmed = false,
  ...image
}: Pick<NetworkImageProps, 'address' | 'width' | 'height' | 'alignment'> & {
  glyph?: Glyph;
  radius?: number;
  isDimmed?: boolean;
}) => (
  <NetworkImage
    {...image}
    style={{ background: 'var(--card-colour)', borderRadius: radius, opacity: isDimmed ? 0.5 : 1 }}
    fallback={
      <AppIcon
        glyph={glyph}
        size="45%"
        style={{ position: 'absolute', inset: 0, margin: 'auto', opacity: 0.25 }}
      />
    }
  />
);
