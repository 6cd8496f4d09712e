import { type CSSProperties, type ReactNode, useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import { widestWord } from '../theme/widest_word.ts';
import { titleArtPalette } from '../tv_detail/title_art.ts';
import { COLOURS_BOX, type PictureFrame } from './choose_picture.ts';
import { NetworkImage } from './network_image.tsx';
import styles from './title_picture.module.css';
import { useMeasuredSize } from './use_measured_size.ts';
import { useTitlePicture } from './use_title_picture.ts';

/** From this width on, the few pixels of the colours behind a poster would show. */
const LARGE_WIDTH = 420;

interface TitlePictureProps {
  title: TitleLook;
  frame: PictureFrame;
  /** In logical pixels. Without a size the picture fills its parent. */
  width?: number | undefined;
  height?: number | undefined;
  /** Set where the name stands on the card anyway, so that a coloured tile does not repeat it. */
  isNamed?: boolean;
  className?: string | undefined;
  style?: CSSProperties | undefined;
  /** What lies on the picture of a card. It keeps clear of a poster that stands there whole. */
  children?: ReactNode;
}

/**
 * Draws a title in a frame, with whatever is known of its look: a picture that fills the frame, a whole poster
 * on its own colours, or the name on colours of its own.
 */
export function TitlePicture({
  title,
  frame,
  width,
  height,
  isNamed = frame === 'hero' || frame === 'ground',
  className = '',
  style,
  children,
}: TitlePictureProps) {
  const { box, isMeasured, size } = useMeasuredSize({ width, height });
  const { kind, address, place, fadesIn, shape } = useTitlePicture(title, frame, size);
  const [previous, setPrevious] = useState({ kind, place });
  if (place && (place !== previous.place || kind !== previous.kind)) setPrevious({ kind, place });
  // A hero keeps its old picture until the next one has loaded.
  const shown =
    place ?? ((frame === 'hero' || frame === 'ground') && previous.kind === kind ? previous.place : null);
  if (kind === 'none' && frame === 'fan') return null;
  const image = (ownClass: string | undefined) =>
    shown && (
      <img
        key={shown}
        className={`${ownClass} ${fadesIn ? styles.new : ''}`}
        src={shown}
        alt=""
        draggable={false}
        data-ground={kind === 'filling' || undefined}
      />
    );
  const isWhole = kind === 'whole';
  return (
    <span
      ref={box}
      className={`${styles.frame} ${isMeasured ? styles.measured : ''} ${children ? styles.captioned : ''} ${className}`}
      data-frame={frame}
      data-shows={kind}
      data-large={size.width >= LARGE_WIDTH || undefined}
      style={{
        width,
        height,
        ...style,
        '--poster-shape': isWhole ? shape : undefined,
        '--poster-width': isWhole ? `${Math.min(size.height * shape, size.width * 0.45)}px` : undefined,
      }}
    >
      {kind === 'filling' && image(styles.filling)}
      {(isWhole || kind === 'colours') && address && (
        <span className={styles.ground} data-ground>
          <NetworkImage
            address={address}
            {...COLOURS_BOX}
            className={styles.colours}
            style={{ width: '100%', height: '100%' }}
            gapless
          />
        </span>
      )}
      {kind === 'none' && <NameTile name={title.name ?? ''} isNamed={isNamed} />}
      {children && <span className={styles.text}>{children}</span>}
      {isWhole && image(styles.whole)}
    </span>
  );
}

/** Stands in for a missing picture. The same name always gets the same colours. */
function NameTile({ name, isNamed }: { name: string; isNamed: boolean }) {
  const [light, dark] = titleArtPalette(name);
  // The year may stand on a line of its own.
  const text = name.replace('\u00a0(', ' (');
  return (
    <span className={styles.tile} style={{ '--light': light, '--dark': dark }} data-ground>
      {!isNamed && (
        <b dir="auto" style={{ '--longest': longestWord(text), '--most': name.length > 36 ? 13 : 18 }}>
          {text}
        </b>
      )}
    </span>
  );
}

/** The width of the longest word in em, within what a tile can show. */
const longestWord = (name: string) => Math.min(10, Math.max(3, widestWord(name, 800)));
