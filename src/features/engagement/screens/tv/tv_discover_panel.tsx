import { useTranslation } from 'react-i18next';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { TvOptionRow } from '#kit/tv_dialogs/tv_rows.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useEngagement } from '../../engagement_services.ts';
import {
  type FeatureEntry,
  featureActionLabel,
  isNewFeature,
  openFeatureDestination,
  visibleFeatures,
} from '../../services/feature_catalogue.ts';
import styles from './tv_discover_panel.module.css';

const actionLabel = (feature: FeatureEntry) =>
  feature.destination === 'languageSettings' ? 'discover.actionSet' : featureActionLabel(feature);

/** The section of the television's settings that lists the features, new ones first. */
export function TvDiscoverPanel() {
  const { t } = useTranslation();
  const services = useEngagement();
  const used = useNotifier(services.featureUsage, (usage) => usage.usedFeatures);
  const isNew = (feature: FeatureEntry) => isNewFeature(feature, used);
  const features = visibleFeatures(services.device).sort((a, b) => Number(isNew(b)) - Number(isNew(a)));
  return (
    <div className={styles.panel}>
      <h2>{t('tvV2.settings.discover.kicker')}</h2>
      <TvFocusList section={0} itemCount={features.length} axis="vertical" className={styles.rows}>
        {(nodeAt) =>
          features.map((feature, index) => (
            <TvOptionRow
              key={index}
              label={t(`features.${feature.id}.title`)}
              height={60}
              fontSize={17}
              inset={18}
              focusNode={nodeAt(index)}
              onActivate={() => openFeatureDestination(services, feature)}
              trailing={(focused) => (
                <span className={styles.marks} data-focused={focused || undefined}>
                  {isNew(feature) && <em>{t('discover.newBadge')}</em>}
                  {used.has(feature.id) ? (
                    <span className={styles.tried}>{t('discover.tried')}</span>
                  ) : (
                    <span className={isNew(feature) || focused ? undefined : styles.muted}>
                      {t(actionLabel(feature))}
                    </span>
                  )}
                </span>
              )}
            />
          ))
        }
      </TvFocusList>
    </div>
  );
}
