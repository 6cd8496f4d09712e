import { useKit } from '../kit_services.ts';
import styles from './backdrops.module.css';
import { useNetworkImage } from './use_network_image.ts';

/** A larger image would look the same after blurring. */
const DETAIL = 160;
/** So few pixels look soft when scaled up, which spares slow devices the blur. */
const SOFT_DETAIL = 16;

/** A blurred copy of a poster, used as a background. */
export function BlurredPosterBackground({ address }: { address: string }) {
  const isSlow = useKit().device.performanceTier === 'low';
  const detail = isSlow ? SOFT_DETAIL : DETAIL;
  const { place } = useNetworkImage(address, { width: detail, height: detail, fit: 'cover' });
  const filter = isSlow ? undefined : 'blur(28px)';
  return (
    <div className={styles.backdrop}>
      {place && <img className={styles.blurred} style={{ filter }} src={place} alt="" />}
    </div>
  );
}
