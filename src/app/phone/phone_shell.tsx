import { useIsPresent } from 'motion/react';
import { useDeferredValue, useEffect, useEffectEvent, useState } from 'react';
import type { FeatureDestination, MainTab } from '#core/services/destinations.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { ErrorBoundary } from '../error_boundary.tsx';
import { openDestination } from '../open_destination.ts';
import { allPlaces } from '../places.ts';
import { useServices } from '../services.ts';
import { UpdateBanner } from '../update/update_banner.tsx';
import { AppBar } from './app_bar.tsx';
import { BottomNavBar } from './bottom_nav_bar.tsx';
import { useExitConfirmation } from './exit_confirmation.ts';
import { ExpiredPlaylistBannerSlot } from './expired_playlist_banner_slot.tsx';
import { type ShownTab, shownTabs, TAB_LOOKS } from './main_tabs.ts';
import styles from './phone_shell.module.css';
import {
  useActivePlaylist,
  useFirstPrompts,
  useOfflinePage,
  useSwitchFailures,
  useWarmUp,
} from './shell_duties.tsx';

/** Where a signed-in viewer is at home, by touch: the tabs with a header above and their bar below. */
export function PhoneShell({ places = allPlaces }: { places?: typeof allPlaces }) {
  const services = useServices();
  const { destinations, interactions, navigator } = services;
  const screen = useScreen();
  const { isCompactWidth } = useLayoutMetrics();
  const tabs = shownTabs(places.tabs, isCompactWidth);
  const first = tabs[0]!.name;
  const [selected, setSelected] = useState<MainTab>(first);
  // A window that became narrow has lost the tab that was shown.
  if (!tabs.some(({ name }) => name === selected)) setSelected(first);

  const switchTab = (tab: MainTab) => {
    setSelected(tab);
    interactions.trackScreenView(TAB_LOOKS[tab].usageName);
  };
  const open = useEffectEvent((destination: FeatureDestination) => {
    const tab = tabs.find(({ name }) => name === destination);
    if (!tab) return openDestination(destination, { places, screen, services });
    while (navigator.canPop) navigator.pop();
    if (tab.name !== selected) switchTab(tab.name);
  });
  // After a sign-out it is still there while it fades.
  const isPresent = useIsPresent();
  useEffect(
    () => (isPresent ? destinations.registerShell((destination) => open(destination)) : undefined),
    [destinations, isPresent],
  );

  const trackFirst = useEffectEvent(() => interactions.trackScreenView(TAB_LOOKS[selected].usageName));
  useEffect(() => trackFirst(), []);
  useExitConfirmation(() => {
    if (selected === first) return false;
    switchTab(first);
    return true;
  });
  useOfflinePage();
  useFirstPrompts();
  useActivePlaylist();
  useSwitchFailures();
  useWarmUp(tabs, selected);

  return (
    <div className={`${styles.shell} ${isCompactWidth ? styles.compact : styles.wide}`}>
      <ExpiredPlaylistBannerSlot />
      <AppBar places={places} isExplorerSelected={selected === 'explorer'} />
      <UpdateBanner isEnabled={selected === first} />
      <div className={styles.pages}>
        <TabPages tabs={tabs} selected={selected} />
      </div>
      {tabs.length > 1 && <BottomNavBar tabs={tabs} selected={selected} onSelect={switchTab} />}
    </div>
  );
}

/** All of them stay alive: hidden ones keep what they loaded and how far they were scrolled. */
function TabPages({ tabs, selected }: { tabs: readonly ShownTab[]; selected: MainTab }) {
  // The first picture is not kept waiting by pages that nobody sees yet.
  const isWhole = useDeferredValue(true, false);
  return tabs
    .filter(({ name }) => isWhole || name === selected)
    .map(({ name, Page, reachesUnderHeader }) => {
      const isActive = name === selected;
      return (
        <div
          key={name}
          className={`${styles.tab} ${isActive ? '' : styles.hidden} ${reachesUnderHeader ? styles.under : ''}`}
          inert={!isActive}
          data-tab={name}
        >
          <ErrorBoundary>
            <Page isActive={isActive} />
          </ErrorBoundary>
        </div>
      );
    });
}
