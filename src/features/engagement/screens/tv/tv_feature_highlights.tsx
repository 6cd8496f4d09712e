/*
 * Steps through a fixed choice of catalogue features on a timer and marks the current one with a
 * dot. All of them stay in the page, and `aria-hidden` leaves just the current one to assistive
 * technology.
 */
import { useTranslation } from 'react-i18next';
import { useTurns } from '#kit/use_now.ts';
import { featureById } from '../../services/feature_catalogue.ts';
import { FeatureIcon } from '../discovery/feature_icon.tsx';
import styles from './tv_feature_highlights.module.css';

/**
 * Resolved once when the module loads, in the order of presentation. `isFeatureVisible` is not
 * consulted here.
 */
const FEATURES = (['liveGrouped', 'autoplayNext', 'profiles', 'replay'] as const).map(featureById);
const TURN_MS = 6000;

/** Presents a few features in turn, below the television's sign-in. */
export function TvFeatureHighlights() {
  const { t } = useTranslation();
  // The remainder wraps the growing count of turns into the list: with four features, turn 3 shows
  // the last one, turn 4 the first and turn 5 the second.
  const current = useTurns(TURN_MS) % FEATURES.length;
  return (
    <aside className={styles.highlights}>
      {FEATURES.map((feature, index) => (
        <div key={feature.id} className={styles.feature} aria-hidden={index !== current}>
          <FeatureIcon feature={feature} />
          <p>
            <strong>{t(`features.${feature.id}.title`)}</strong>
            {t(`features.${feature.id}.body`)}
          </p>
        </div>
      ))}
      <div className={styles.dots}>
        {FEATURES.map(({ id }, index) => (
          <i key={id} data-current={index === current || undefined} />
        ))}
      </div>
    </aside>
  );
}
