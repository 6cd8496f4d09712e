import { useTranslation } from 'react-i18next';
import type { FeatureDestination } from '#core/services/destinations.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useEngagement } from '../../engagement_services.ts';
import { type FeatureEntry, setupReadyHighlights } from '../../services/feature_catalogue.ts';
import styles from './discovery.module.css';
import { FeatureCard, FeatureTile } from './feature_tile.tsx';

/** What there is to watch, or why nothing has come yet. */
export interface ReadyText {
  readonly glyph: 'check' | 'pending' | 'warning';
  readonly title: string;
  readonly text: string;
}

/** The last step of the set-up. On a television the surrounding page shows the title. */
export function SetupReadyPanel({
  ready,
  onFeature,
  onEnter,
}: {
  ready: ReadyText;
  onFeature: (destination: FeatureDestination) => void;
  onEnter: () => void;
}) {
  const { t } = useTranslation();
  const { isCompactWidth } = useLayoutMetrics();
  const { device, offers, destinations, featureUsage, playlists, session } = useEngagement();
  useNotifier(offers, ({ offered }) => offered);
  const highlights = setupReadyHighlights({ device, offers, destinations });
  const choose = ({ id, destination }: FeatureEntry) => {
    featureUsage.markFeatureUsed(id);
    onFeature(destination);
  };
  const enter = (
    <div className={styles.enter}>
      <ActionButton variant="primary" label={t('setupReady.enter')} onPress={onEnter} />
    </div>
  );
  const filmKeyHint = playlists.filmKeyHint === 'filmKeyRefused' && (
    <p className={styles.hint}>
      <AppIcon glyph="filmPlaceholder" size={22} />
      {t('common.filmKeyRefused')}
    </p>
  );
  if (device.isTvDevice)
    return (
      <div className={styles.ready}>
        <div className={styles.cards}>
          {highlights.map((feature, index) => (
            <FeatureCard
              key={feature.id}
              feature={feature}
              minHeight={220}
              autofocus={index === 0}
              onPress={() => choose(feature)}
            />
          ))}
        </div>
        {enter}
        {filmKeyHint}
        <footer>{t('setupReady.tvFooter')}</footer>
      </div>
    );
  return (
    <div className={styles.ready}>
      <span className={styles.check} data-waits={ready.glyph !== 'check' || undefined}>
        <AppIcon glyph={ready.glyph} size={28} />
      </span>
      <h1>{ready.title}</h1>
      <p className={styles.subtitle}>{ready.text}</p>
      {highlights.map((feature) => (
        <FeatureTile key={feature.id} feature={feature} onPress={() => choose(feature)} />
      ))}
      {offers.has('pairing') && !session.currentSession()?.user.is_anonymous && (
        <p className={styles.hint}>
          <AppIcon glyph="whereToWatch" size={22} />
          {t('setupReady.pairHint')}
        </p>
      )}
      {filmKeyHint}
      {enter}
      {/* Wide windows have no Me page. */}
      {isCompactWidth && <footer>{t('setupReady.footer')}</footer>}
    </div>
  );
}
