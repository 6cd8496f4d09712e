import { ChannelMonogram } from '#features/catalogue';
import { useNetworkImage } from '#kit/images/use_network_image.ts';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import styles from './channel_logo_tile.module.css';

const INSET = 4;

/** A logo in a box of fixed size. A channel without a logo shows its monogram in a colour of its own. */
export function ChannelLogoTile({
  channel,
  width,
  height,
  radius,
  monogramSize,
}: {
  channel: LiveChannel;
  /** These four sizes are given before television scaling. */
  width: number;
  height: number;
  radius: number;
  monogramSize: number;
}) {
  const scale = useTvScaleFactor();
  const { place, fadesIn } = useNetworkImage(channel.logo, {
    width: (width - 2 * INSET) * scale,
    height: (height - 2 * INSET) * scale,
    fit: 'contain',
  });
  return (
    <span
      className={styles.tile}
      style={{
        width: tvScaled(width),
        height: tvScaled(height),
        padding: tvScaled(place === null ? 0 : INSET),
        borderRadius: tvScaled(radius),
      }}
    >
      {place === null && (
        <ChannelMonogram
          channel={channel}
          width={width * scale}
          height={height * scale}
          largestFont={monogramSize * scale}
        />
      )}
      {place && (
        <img key={place} className={fadesIn ? styles.new : ''} src={place} alt="" draggable={false} />
      )}
    </span>
  );
}
