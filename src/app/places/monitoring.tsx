import { ProviderMonitoringPage, ProviderMonitoringScreen } from '#features/monitoring';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { Places } from '../places.ts';

export default {
  tabs: { monitoring: { Page: ProviderMonitoringScreen } },
  // Narrow windows have no room for the tab.
  others: { monitoring: ({ navigator }) => navigator.push(<ProviderMonitoringPage />, fadeInRoute) },
} satisfies Places;
