import { tvScaled, useTvScaleFactor } from '../layout/tv_scale.ts';
import { NetworkImage, type NetworkImageProps } from './network_image.tsx';

interface TvNetworkImageProps
  extends Pick<NetworkImageProps, 'address' | 'fit' | 'alignment' | 'fallback' | 'loading'> {
  width: number;
  height: number;
  cornerRadius?: number;
  /** Seen while it loads and when there is no picture. */
  placeholderColour?: string;
  opacity?: number;
}

/** A picture of the television screens, in scaled units. */
export function TvNetworkImage({
  width,
  height,
  cornerRadius = 0,
  placeholderColour = 'var(--panel-colour)',
  opacity,
  ...image
}: TvNetworkImageProps) {
  const scale = useTvScaleFactor();
  return (
    <NetworkImage
      {...image}
      width={width * scale}
      height={height * scale}
      style={{ borderRadius: tvScaled(cornerRadius), background: placeholderColour, opacity }}
    />
  );
}
