import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { MainTab } from '#core/services/destinations.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import { OfflinePage } from '#features/downloads';
import { offerLanguageInvite } from '#features/settings';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { NetworkLink } from '#platform/contract.ts';
import { useServices } from '../services.ts';
import type { ShownTab } from './main_tabs.ts';

const WARM_UP_DELAY_MS = 2000;
const BETWEEN_WARM_UPS_MS = 3000;

/** Covers the shell when the network is lost. A film that goes on from what it has buffered is not disturbed. */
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
    const hear = (links: readonly NetworkLink[]) => {
      stopWaiting();
      if (!isGone && links.length === 0) stopWaiting = playback.whenIdle(() => void show());
    };
    // It may have been lost while the shell was being opened.
    void device.networkLinks().then(hear, ignoreExpectedFailure);
    const stopListening = device.onNetworkChange(hear);
    return () => {
      isGone = true;
      stopWaiting();
      stopListening();
    };
  }, [device, navigator, playback]);
}

/** What is told once, to those who have arrived. */
export function useFirstPrompts() {
  const services = useServices();
  const screen = useScreen();
  const offer = useEffectEvent(() => offerLanguageInvite(screen, services));
  useEffect(() => void offer().catch(ignoreExpectedFailure), []);
}

/** After a sign-in nobody has asked for the playlists yet. */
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

/** A switch may have been begun on a page that is closed by now. */
export function useSwitchFailures() {
  const { t } = useTranslation();
  const { playlistSwitcher } = useServices();
  const screen = useScreen();
  const state = useNotifier(playlistSwitcher, (switcher) => switcher.state);
  const tell = useEffectEvent((error: string) =>
    showErrorToast(screen, t('playlistSwitch.failed', { error })),
  );
  useEffect(() => {
    if (state.phase === 'failed') tell(state.error ?? '');
  }, [state]);
}

/** One tab after the other gets what its first look needs, and the one that is shown goes first. */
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
