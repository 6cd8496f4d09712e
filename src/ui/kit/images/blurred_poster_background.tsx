import { useKit } from '../kit_services.ts';
import styles from './backdrops.module.css';
import { useNetworkImage } from './use_network_image.ts';

/** Nothing of more detail is left after the blur. */
const DETAIL = 160;
/** Drawn large, so few pixels are soft by themselves: a slow device need not blur them. */
const SOFT_DETAIL = 16;

/** The colours of a poster as a surface behind it. */
export function BlurredPosterBackground({ address, blur = 28 }: { address: string; blur?: number }) {
  const isSlow = useKit().device.performanceTier === 'low';
  const detail = isSlow ? SOFT_DETAIL : DETAIL;
  const { place } = useNetworkImage(address, { width: detail, height: detail, fit: 'cover' });
  const filter = isSlow ? undefined : `blur(${blur}px)`;
  return (
    <div className={styles.backdrop}>
      {place && <img className={styles.blurred} style={{ filter }} src={place} alt="" />}
    </div>
  );
}
