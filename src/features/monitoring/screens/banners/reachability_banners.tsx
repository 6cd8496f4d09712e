/*
 * Puts the monitoring warnings together; the accounts notice stays outside the area that the two
 * sliding banners share.
 */
import { AccountsNotice } from './accounts_notice.tsx';
import { ProviderReachabilityDialog } from './provider_reachability_banner.tsx';
import { ServiceHealthScreen } from './service_health_banner.tsx';
import { BannerArea } from './warning_banner.tsx';

export const ReachabilityBanners = () => (
  <>
    <AccountsNotice />
    <BannerArea>
      <ProviderReachabilityDialog />
      <ServiceHealthScreen />
    </BannerArea>
  </>
);
