import styles from './backdrops.module.css';
import { useNetworkImage } from './use_network_image.ts';

/** Nothing of more detail is left after the blur. */
const BOX = { width: 160, height: 160, fit: 'cover' } as const;

/** The colours of a poster as a surface behind it. */
export function BlurredPosterBackground({ address, blur = 28 }: { address: string; blur?: number }) {
  const { place } = useNetworkImage(address, BOX);
  return (
    <div className={styles.backdrop}>
      {place && <img className={styles.blurred} style={{ filter: `blur(${blur}px)` }} src={place} alt="" />}
    </div>
  );
}
