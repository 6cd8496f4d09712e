import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { FeatureEntry } from '../../services/feature_catalogue.ts';
import styles from './feature_icon.module.css';

/** The feature's icon on a tinted square. The parent may set `--icon-size`. */
export const FeatureIcon = ({ feature }: { feature: FeatureEntry }) => (
  <span className={styles.icon} style={{ color: feature.colour }}>
    <AppIcon glyph={feature.icon} size="55%" />
  </span>
);
