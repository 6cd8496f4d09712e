import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { type FeatureEntry, featureActionLabel } from '../../services/feature_catalogue.ts';
import { FeatureIcon } from './feature_icon.tsx';
import styles from './feature_tile.module.css';

interface FeatureProps {
  feature: FeatureEntry;
  isNew?: boolean;
  onPress: () => void;
}

/** A feature as a row. A tried one takes no taps. */
export function FeatureTile({
  feature,
  isNew = false,
  isTried = false,
  onPress,
}: FeatureProps & { isTried?: boolean }) {
  const { t } = useTranslation();
  return (
    <OptionRow
      icon={feature.icon}
      iconColour={feature.colour}
      label={
        <>
          {t(`features.${feature.id}.title`)}
          {isNew && !isTried && <em className={styles.new}>{t('discover.newBadge')}</em>}
        </>
      }
      detail={t(`features.${feature.id}.body`)}
      trailing={
        isTried ? (
          <span className={styles.tried}>
            <AppIcon glyph="check" size={16} />
            {t('discover.tried')}
          </span>
        ) : (
          <span className={styles.action} data-new={isNew || undefined}>
            {t(featureActionLabel(feature))}
          </span>
        )
      }
      onPress={isTried ? undefined : onPress}
    />
  );
}

/** A feature as a large card for the remote. */
export function FeatureCard({
  feature,
  isNew = false,
  autofocus,
  minHeight,
  onPress,
}: FeatureProps & { autofocus: boolean; minHeight: number }) {
  const { t } = useTranslation();
  return (
    <PressableSurface
      shape="poster"
      cornerRadius={18}
      scrollAlignment={0.3}
      autofocus={autofocus}
      onTap={onPress}
    >
      {(focused) => (
        <div
          className={styles.card}
          data-focused={focused || undefined}
          style={{ minHeight: `calc(${minHeight}px * var(--tv-scale))` }}
        >
          <header>
            <FeatureIcon feature={feature} />
            {isNew && <em>{t('discover.newBadge')}</em>}
          </header>
          <strong>{t(`features.${feature.id}.title`)}</strong>
          <p>{t(`features.${feature.id}.body`)}</p>
          <span className={styles.action}>{t(featureActionLabel(feature))}</span>
        </div>
      )}
    </PressableSurface>
  );
}
