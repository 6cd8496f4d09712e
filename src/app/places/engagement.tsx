import { DiscoverScreen, openFeedbackScreen, TvDiscoverPanel } from '#features/engagement';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { Places } from '../places.ts';
import { useServices } from '../services.ts';

export default {
  others: { discover: ({ navigator }) => navigator.push(<DiscoverScreen />, fadeInRoute) },
  tvSettings: { discover: { Panel: TvDiscoverSection } },
  links: {
    feedback: {
      open({ searchParams }, services) {
        if (!services.device.isTvDevice)
          void openFeedbackScreen(services, searchParams.get('code') || undefined);
      },
    },
  },
} satisfies Places;

function TvDiscoverSection() {
  const { appStart } = useServices();
  return <TvDiscoverPanel onSwitchProfile={() => appStart.showProfilePicker('discover')} />;
}
