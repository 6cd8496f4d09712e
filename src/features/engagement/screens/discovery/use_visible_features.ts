import { useNotifier } from '#kit/use_notifier.ts';
import { useEngagement } from '../../engagement_services.ts';
import { visibleFeatures } from '../../services/feature_catalogue.ts';

/** The features that exist on this device and for the active playlist, in their order. */
export function useVisibleFeatures() {
  const { device, offers, destinations } = useEngagement();
  useNotifier(offers, ({ offered }) => offered);
  return visibleFeatures({ device, offers, destinations });
}
