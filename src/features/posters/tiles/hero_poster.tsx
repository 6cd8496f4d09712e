import type { TitleLook } from '#core/titles.ts';
import { isWidePicture } from '#kit/images/choose_picture.ts';
import { useImageServices } from '#kit/images/image_services.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useTitlePicture } from '#kit/images/use_title_picture.ts';
import { useWindowSize } from '#kit/layout/window_size.ts';
import styles from './hero_poster.module.css';

const FULL_HEIGHT = 390;
const LEAST_HEIGHT = 170;
/** What stands above and below the poster, down to the navigation bar that floats over the page. */
const HEIGHT_AROUND = 330;
/** Of two lines. */
const NAME_HEIGHT = 64;

/** In a low window the poster is smaller, so that the buttons below it stay in view. */
export function useHeroPosterSize() {
  const { width, height } = useWindowSize();
  const room = Math.min(height - HEIGHT_AROUND, 1.5 * (width - 32));
  const shown = Math.round(Math.min(FULL_HEIGHT, Math.max(LEAST_HEIGHT, room)));
  return { width: (shown * 2) / 3, height: shown };
}

/**
 * The picture of a phone's hero: the whole poster, which says the name, or else another picture with the name below
 * it. Both take the same room.
 */
export function HeroPoster({ look, name }: { look: TitleLook; name: string | null }) {
  const { images } = useImageServices();
  const { width, height } = useHeroPosterSize();
  const { kind, address } = useTitlePicture(look, 'upright', { width, height });
  const isUpright = address === look.posterUrl && !(address && isWidePicture(images.shapeOf(address)));
  const needsName = kind === 'filling' && !isUpright;
  return (
    <div className={styles.hero} style={{ width, height }}>
      <TitlePicture
        title={look}
        frame="upright"
        width={width}
        height={needsName ? height - NAME_HEIGHT : height}
        className={styles.picture}
      />
      {needsName && (
        <p className={styles.name} style={{ height: NAME_HEIGHT }}>
          <bdi>{name}</bdi>
        </p>
      )}
    </div>
  );
}
