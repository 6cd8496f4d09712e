import { appBuildNumber } from '#core/device_facts.ts';
import { NEWS_BUILD } from '#core/services/feature_usage_tracker.ts';
import { isGone, type ScreenContext } from '#kit/screen_context.ts';
import { loadCode } from '#platform/known_host.ts';
import type { EngagementContext } from '../../engagement_services.ts';
import { whatsNewFeatures } from '../../services/feature_catalogue.ts';

/** Announces the new features once after an update. A fresh installation has nothing to announce. */
export async function offerWhatsNew(
  screen: ScreenContext,
  setting: Pick<EngagementContext, 'device' | 'offers' | 'destinations' | 'featureUsage'>,
) {
  const { device, featureUsage } = setting;
  const build = appBuildNumber(device);
  featureUsage.rememberInstallation(build);
  const isTooOld = build > 0 && build < NEWS_BUILD;
  if (isGone(screen) || isTooOld || featureUsage.whatsNewSeenBuild >= NEWS_BUILD) return;
  featureUsage.markWhatsNewSeen();
  const features = whatsNewFeatures(setting);
  if (features.length === 0) return;
  const { showWhatsNewSheet, showWhatsNewTvDialog } = await loadCode(() => import('./whats_new_sheet.tsx'));
  await (device.isTvDevice ? showWhatsNewTvDialog : showWhatsNewSheet)(screen, features);
}
