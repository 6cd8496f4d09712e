import { DiscoverScreen, openFeedbackScreen, TvDiscoverPanel } from '#features/engagement';
import type { Places } from '../places.ts';
import { useServices } from '../services.ts';

export default {
  settings: { discover: { Page: DiscoverScreen } },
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
