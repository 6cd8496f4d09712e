import { NetworkImage } from '#kit/images/network_image.tsx';
import { channelMonogram, monogramColor } from '#text/channels/monogram.ts';
import styles from './channel_logo.module.css';

/** The width of a bold letter as a fraction of the font size. */
const LETTER_WIDTH = 0.7;
const SMALLEST_FONT = 9;
/** A word that is too long is shown by so many letters. */
const WORD_START = 4;
const INSET = 4;

interface NamedChannel {
  name: string;
  displayName?: string | null;
}

/** A channel's logo, or its monogram in a colour of its own. */
export const ChannelLogo = ({
  channel,
  width,
  height,
  className,
}: {
  channel: NamedChannel & { logo: string | null };
  width: number;
  height: number;
  className?: string | undefined;
}) => (
  <NetworkImage
    address={channel.logo}
    width={width}
    height={height}
    fit="contain"
    className={className}
    fallback={<ChannelMonogram channel={channel} width={width} height={height} />}
    loading={null}
  />
);

/** Stands for the logo of a channel that has none. */
export function ChannelMonogram({
  channel,
  width,
  height,
  largestFont = height * 0.3,
}: {
  channel: NamedChannel;
  width: number;
  height: number;
  largestFont?: number;
}) {
  const monogram = channelMonogram(channel);
  const room = (width - 2 * INSET) / LETTER_WIDTH;
  const most = room / Math.max(SMALLEST_FONT, largestFont * 0.6);
  const isLong = monogram.length > (width < height * 1.25 ? WORD_START : most);
  const lines = (isLong && height >= 2.5 * SMALLEST_FONT ? monogram.split(' ') : [monogram]).map((line) =>
    line.length > most ? [...line].slice(0, WORD_START).join('').trim() : line,
  );
  const fitting = room / Math.max(...lines.map((line) => line.length));
  return (
    <span
      aria-hidden
      className={styles.monogram}
      style={{
        width,
        height,
        background: monogramColor(channel),
        fontSize: Math.min(Math.max(largestFont, SMALLEST_FONT), fitting),
      }}
    >
      <bdi>{lines.join('\n')}</bdi>
    </span>
  );
}
