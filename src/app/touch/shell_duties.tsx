import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { MainTab } from '#core/services/destinations.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import { OfflinePage } from '#features/downloads';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { NetworkLink } from '#platform/contract.ts';
import { useServices } from '../services.ts';
import type { ShownTab } from './main_tabs.ts';

const WARM_UP_DELAY_MS = 2000;
const BETWEEN_WARM_UPS_MS = 3000;

/** Covers the shell when the network is lost, but waits for the end of any playback. */
export function useOfflinePage() {
  const { platform, navigator, playback } = useServices();
  const { device } = platform;
  useEffect(() => {
    let isGone = false;
    let isShown = false;
    let stopWaiting = () => {};
    const show = async () => {
      if (isShown) return;
      isShown = true;
      await navigator.push(<OfflinePage onBackOnline={() => navigator.pop()} />, fadeInRoute);
      isShown = false;
    };
    const onLinksChanged = (links: readonly NetworkLink[]) => {
      stopWaiting();
      if (!isGone && links.length === 0) stopWaiting = playback.whenIdle(() => void show());
    };
    // It may have been lost while the shell was being opened.
    void device.networkLinks().then(onLinksChanged, ignoreExpectedFailure);
    const stopListening = device.onNetworkChange(onLinksChanged);
    return () => {
      isGone = true;
      stopWaiting();
      stopListening();
    };
  }, [device, navigator, playback]);
}

/** Loads the playlists if they are missing, as they are right after a sign-in, and checks the active one. */
export function useActivePlaylist() {
  const { playlists, playlistHealth } = useServices();
  useEffect(() => {
    void (async () => {
      if (!playlists.isLoading && playlists.playlists.length === 0) await playlists.loadPlaylists();
      const { activePlaylist } = playlists;
      if (activePlaylist) await playlistHealth.refreshPlaylistHealth(activePlaylist.id);
    })().catch(ignoreExpectedFailure);
  }, [playlists, playlistHealth]);
}

/** The shell reports a failed playlist switch, because the page that started it may be closed by now. */
export function useSwitchFailures() {
  const { t } = useTranslation();
  const { playlistSwitcher } = useServices();
  const screen = useScreen();
  const state = useNotifier(playlistSwitcher, (switcher) => switcher.state);
  const showFailure = useEffectEvent((error: string) =>
    showErrorToast(screen, t('playlistSwitch.failed', { error })),
  );
  useEffect(() => {
    if (state.phase === 'failed') showFailure(state.error ?? '');
  }, [state]);
}

/** Preloads the hidden tabs one after the other, once the visible one has had a head start. */
export function useWarmUp(tabs: readonly ShownTab[], selected: MainTab) {
  const services = useServices();
  const isSelected = useEffectEvent((tab: ShownTab) => tab.name === selected);
  const firstTabs = useEffectEvent(() => tabs);
  useEffect(() => {
    let isGone = false;
    void (async () => {
      await pause(WARM_UP_DELAY_MS);
      for (const tab of isGone ? [] : firstTabs()) {
        if (isGone) return;
        if (!tab.warmUp || isSelected(tab)) continue;
        tab.warmUp(services);
        await pause(BETWEEN_WARM_UPS_MS);
      }
    })().catch(ignoreExpectedFailure);
    return () => {
      isGone = true;
    };
  }, [services]);
}
