/*
 * Lists the features available on this television and opens the one that is pressed. Newness and
 * the "tried" mark both come from the set of used features, so opening a feature changes its mark
 * and possibly its place. The tracker also remembers the last opened feature, which decides the
 * row the list starts at when the panel is shown again.
 */
import { useTranslation } from 'react-i18next';
import { TvOptionRow, TvRowGroup, TvRowList } from '#kit/tv_dialogs/tv_rows.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useEngagement } from '../../engagement_services.ts';
import {
  type FeatureEntry,
  featureActionLabel,
  isNewFeature,
  openFeatureDestination,
} from '../../services/feature_catalogue.ts';
import { useVisibleFeatures } from '../discovery/use_visible_features.ts';
import styles from './tv_discover_panel.module.css';

/**
 * Overrides the shared label for the language settings, which `featureActionLabel` would give its
 * default, `discover.actionTry`.
 */
const actionLabel = (feature: FeatureEntry) =>
  feature.destination === 'languageSettings' ? 'discover.actionSet' : featureActionLabel(feature);

/** The section of the television's settings that lists the features, new ones first. */
export function TvDiscoverPanel({ onSwitchProfile }: { onSwitchProfile: () => void }) {
  const { t } = useTranslation();
  const services = useEngagement();
  const used = useNotifier(services.featureUsage, (usage) => usage.usedFeatures);
  const isNew = (feature: FeatureEntry) => isNewFeature(feature, used);
  const open = (feature: FeatureEntry) => {
    // Stored before leaving, because `openedIndex` below looks it up on the next render.
    services.featureUsage.openedFeature = feature.id;
    // Profiles are reached through the callback of the surrounding screen, not through a
    // destination. `openFeatureDestination` marks the feature as used by itself, so the profiles
    // branch has to do that on its own.
    if (feature.destination !== 'profiles') return openFeatureDestination(services, feature, 'discover');
    services.featureUsage.markFeatureUsed(feature.id);
    onSwitchProfile();
  };
  // True counts as 1, so a new `b` against an old `a` gives 1 and moves `b` ahead. Equal pairs
  // give 0 and keep their catalogue order, since the sort is stable.
  const features = useVisibleFeatures().sort((a, b) => Number(isNew(b)) - Number(isNew(a)));
  // Searched by id after sorting, since a feature that has just been used is no longer new and may
  // have moved down. If none matches, the index is -1 and the list starts at row 0.
  const openedIndex = features.findIndex(({ id }) => id === services.featureUsage.openedFeature);
  return (
    <TvRowGroup title={t('tvV2.settings.discover.kicker')}>
      <TvRowList firstIndex={Math.max(0, openedIndex)}>
        {features.map((feature) => (
          <TvOptionRow
            key={feature.id}
            label={t(`features.${feature.id}.title`)}
            onActivate={() => open(feature)}
            trailing={
              <span className={styles.marks}>
                {isNew(feature) && <em>{t('discover.newBadge')}</em>}
                {used.has(feature.id) ? (
                  <span className={styles.tried}>{t('discover.tried')}</span>
                ) : (
                  <span className={isNew(feature) ? undefined : styles.muted}>{t(actionLabel(feature))}</span>
                )}
              </span>
            }
          />
        ))}
      </TvRowList>
    </TvRowGroup>
  );
}
