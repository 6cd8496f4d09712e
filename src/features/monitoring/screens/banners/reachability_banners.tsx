import { ProviderReachabilityBanner } from './provider_reachability_banner.tsx';
import { ServiceHealthBanner } from './service_health_banner.tsx';
import { BannerArea } from './warning_banner.tsx';

export const ReachabilityBanners = () => (
  <BannerArea>
    <ProviderReachabilityBanner />
    <ServiceHealthBanner />
  </BannerArea>
);
