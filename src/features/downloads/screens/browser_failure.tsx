import { type ReactNode, useEffect, useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import { OfflineEmptyState } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Device } from '#platform/platform.ts';
import { useDownloads } from '../download_services.ts';
import { openDownloadsScreen } from '../pages.ts';

const CHECK_MS = 500;

/**
 * For a catalogue that failed to load: the offline panel if the device has no network, otherwise `children`.
 */
export function BrowserFailurePanel({ onRetry, children }: { onRetry: () => void; children: ReactNode }) {
  const { downloads, platform } = useDownloads();
  const screen = useScreen();
  const hasDownloads = useNotifier(downloads, (d) => d.hasCompletedDownloads);
  const [isOffline, setIsOffline] = useState<boolean>();
  useEffect(() => {
    void isDeviceOffline(platform.device).then(setIsOffline);
    return platform.device.onNetworkChange((links) => setIsOffline(links.length === 0));
  }, [platform]);
  if (isOffline === undefined) return null;
  if (!isOffline) return children;
  return (
    <OfflineEmptyState
      onRetry={onRetry}
      onViewDownloads={hasDownloads ? () => openDownloadsScreen(screen) : undefined}
    />
  );
}

async function isDeviceOffline(device: Device) {
  const links = await waitAtMost(CHECK_MS, device.networkLinks(), null).catch(ignoreExpectedFailure);
  return links?.length === 0;
}
