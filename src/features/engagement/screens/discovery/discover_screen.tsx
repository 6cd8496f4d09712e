import { useTranslation } from 'react-i18next';
import { PageFrame } from '#kit/pages/page_frame.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useEngagement } from '../../engagement_services.ts';
import {
  FEATURE_AREAS,
  isNewFeature,
  openFeatureDestination,
  visibleFeatures,
} from '../../services/feature_catalogue.ts';
import styles from './discovery.module.css';
import { FeatureTile } from './feature_tile.tsx';

/** Lists what the application can do, and what the viewer has tried of it. */
export function DiscoverScreen() {
  const { t } = useTranslation();
  const services = useEngagement();
  const used = useNotifier(services.featureUsage, (usage) => usage.usedFeatures);
  const features = visibleFeatures(services.device);
  const done = features.filter(({ id }) => used.has(id)).length;
  const news = features.filter((feature) => isNewFeature(feature, used));
  const groups = [
    { heading: t('discover.newBadge'), members: news },
    ...FEATURE_AREAS.map((area) => ({
      heading: t(`discover.area.${area}`),
      members: features.filter((feature) => feature.area === area && !news.includes(feature)),
    })),
  ].filter(({ members }) => members.length > 0);
  return (
    <PageFrame title={t('discover.title')}>
      <div className={`${styles.group} ${styles.progress}`}>
        <span>{t('discover.triedLabel')}</span>
        <strong>{t('discover.progress', { done, total: features.length })}</strong>
        <progress value={done} max={features.length} aria-label={t('discover.triedLabel')} />
      </div>
      {groups.map(({ heading, members }) => (
        <section key={heading} aria-label={heading}>
          <h2 className={styles.heading}>{heading}</h2>
          <div className={styles.group}>
            {members.map((feature) => (
              <FeatureTile
                key={feature.id}
                feature={feature}
                isNew={members === news}
                isTried={used.has(feature.id)}
                onPress={() => openFeatureDestination(services, feature)}
              />
            ))}
          </div>
        </section>
      ))}
    </PageFrame>
  );
}
