import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { ProgressBar } from '#kit/controls/progress_bar.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useEngagement } from '../../engagement_services.ts';
import { FEATURE_AREAS, isNewFeature, openFeatureDestination } from '../../services/feature_catalogue.ts';
import { FeatureTile } from './feature_tile.tsx';
import { useVisibleFeatures } from './use_visible_features.ts';

/** Lists what the application can do, and what the viewer has tried of it. */
export function DiscoverScreen() {
  const { t } = useTranslation();
  const services = useEngagement();
  const used = useNotifier(services.featureUsage, (usage) => usage.usedFeatures);
  const features = useVisibleFeatures();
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
    <RowPage>
      <RowGroup
        note={<ProgressBar value={done / features.length} label={t('discover.triedLabel')} height={6} />}
      >
        <OptionRow
          label={t('discover.triedLabel')}
          value={t('discover.progress', { done, total: features.length })}
        />
      </RowGroup>
      {groups.map(({ heading, members }) => (
        <RowGroup key={heading} title={heading}>
          {members.map((feature) => (
            <FeatureTile
              key={feature.id}
              feature={feature}
              isNew={members === news}
              isTried={used.has(feature.id)}
              onPress={() => openFeatureDestination(services, feature)}
            />
          ))}
        </RowGroup>
      ))}
    </RowPage>
  );
}
