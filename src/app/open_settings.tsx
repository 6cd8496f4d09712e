import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { openLegalDocument } from '#features/accounts';
import { SettingsHome, type SettingsPages } from '#features/settings';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { allPlaces, OpenPlace } from './places.ts';
import type { Services } from './services.ts';

const WIDTH = 720;

export const openSettings =
  ({ settings }: typeof allPlaces): OpenPlace =>
  (screen, services) => {
    // The settings would show the playlist that is being replaced.
    if (services.playlistSwitcher.isSwitching) return;
    const pages = { ...offeredSettings(settings, services), ...outsidePages(services) };
    void showAdaptiveSheet(screen, <SettingsHome pages={pages} />, { maxWidth: WIDTH });
  };

/** Leaves out the account for online subtitles where the backend has none for the playlist. */
export function offeredSettings(
  settings: SettingsPages,
  { offers }: Pick<Services, 'offers'>,
): SettingsPages {
  if (offers.has('onlineSubtitles')) return settings;
  const { openSubtitles: _, ...offered } = settings;
  return offered;
}

/** The rows that open external addresses from the host's settings, and the legal documents. */
function outsidePages(services: Services): SettingsPages {
  const { environment, platform } = services;
  const at = (address: string | null) =>
    address
      ? { open: () => void platform.device.openOutside(address).catch(ignoreExpectedFailure) }
      : undefined;
  const website = at(environment.webSiteUrl);
  const chat = at(environment.communityUrl);
  return {
    ...(website && { website }),
    ...(chat && { chat }),
    privacyPolicy: { open: (screen) => openLegalDocument(screen, services, 'privacy') },
    termsOfUse: { open: (screen) => openLegalDocument(screen, services, 'terms') },
  };
}
