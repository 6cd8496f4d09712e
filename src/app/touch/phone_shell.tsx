import { type UIEvent, useDeferredValue, useEffect, useEffectEvent, useState } from 'react';
import type { MainTab, ShellDestination } from '#core/services/destinations.ts';
import { useMergedCopies } from '#features/catalogue';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { TabContext } from '#kit/navigation/use_is_in_front.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useOffer } from '#kit/use_offer.ts';
import { ErrorBoundary } from '../error_boundary.tsx';
import { useFirstPrompts } from '../first_prompts.ts';
import { useMoodRouletteRequests } from '../mood_requests.ts';
import { allPlaces } from '../places.ts';
import { useRegisteredShell } from '../register_shell.ts';
import { useServices } from '../services.ts';
import { UpdateBanner } from '../update/update_banner.tsx';
import { AppBar } from './app_bar.tsx';
import { BottomNavBar } from './bottom_nav_bar.tsx';
import { useExitConfirmation } from './exit_confirmation.ts';
import { ExpiredPlaylistBannerSlot } from './expired_playlist_banner_slot.tsx';
import { type ShownTab, shownTabs, TAB_LOOKS } from './main_tabs.ts';
import styles from './phone_shell.module.css';
import { useActivePlaylist, useOfflinePage, useSwitchFailures, useWarmUp } from './shell_duties.tsx';
import { touchPlaceOf } from './touch_destinations.ts';

/** The touch layout's main shell: a header, the tab pages and the bottom bar. */
export function PhoneShell({ places = allPlaces }: { places?: typeof allPlaces }) {
  const services = useServices();
  const { interactions, nativePlayer, navigator } = services;
  const screen = useScreen();
  const { isCompactWidth } = useLayoutMetrics();
  const tabs = shownTabs(places.tabs, { isCompactWidth, hasAgenda: useOffer('agenda') });
  const first = tabs[0]!.name;
  const [selected, setSelected] = useState<MainTab>(first);
  // The selected tab does not exist in a narrow window, or for the new playlist.
  if (!tabs.some(({ name }) => name === selected)) setSelected(first);

  const switchTab = (tab: MainTab) => {
    setSelected(tab);
    interactions.trackScreenView(TAB_LOOKS[tab].usageName);
  };
  const placeOf = (destination: ShellDestination) => touchPlaceOf(destination, { tabs, places });
  const open = (destination: ShellDestination) => {
    const place = placeOf(destination);
    if (!place) return;
    if (typeof place === 'function') return void place(screen, services);
    while (navigator.canPop) navigator.pop();
    if (place !== selected) switchTab(place);
  };
  useRegisteredShell({ open, has: (destination) => placeOf(destination) !== null });

  // biome-ignore lint/correctness/useExhaustiveDependencies: what is still opening belongs to its tab
  useEffect(() => () => nativePlayer.cancelOpening(), [nativePlayer, selected]);
  const trackFirst = useEffectEvent(() => interactions.trackScreenView(TAB_LOOKS[selected].usageName));
  useEffect(() => trackFirst(), []);
  useExitConfirmation(() => {
    if (selected === first) return false;
    switchTab(first);
    return true;
  });
  useOfflinePage();
  useFirstPrompts();
  useMergedCopies(selected);
  useActivePlaylist();
  useSwitchFailures();
  useMoodRouletteRequests(() => places.header.search?.open(screen, services));
  useWarmUp(tabs, selected);

  return (
    <div className={`${styles.shell} ${isCompactWidth ? '' : styles.wide}`}>
      <ExpiredPlaylistBannerSlot />
      <AppBar places={places} isHomeSelected={selected === 'explorer'} />
      <UpdateBanner isEnabled={selected === first} />
      <div className={styles.pages} onScrollCapture={followReading}>
        <TabPages tabs={tabs} selected={selected} />
      </div>
      {tabs.length > 1 && <BottomNavBar tabs={tabs} selected={selected} onSelect={switchTab} />}
    </div>
  );
}

const scrollTops = new WeakMap<Element, number>();
const LEAST_SCROLL = 6;

/**
 * Marks a tab while the viewer scrolls down its page. In low windows the bottom bar
 * then moves out of the way.
 */
function followReading({ target }: UIEvent<HTMLElement>) {
  const { scrollTop } = target as Element;
  const distance = scrollTop - (scrollTops.get(target as Element) ?? 0);
  if (Math.abs(distance) < LEAST_SCROLL) return;
  scrollTops.set(target as Element, scrollTop);
  (target as Element).closest('[data-tab]')?.toggleAttribute('data-reading', distance > 0);
}

/** All tabs stay mounted, so hidden ones keep their data and scroll position. */
function TabPages({ tabs, selected }: { tabs: readonly ShownTab[]; selected: MainTab }) {
  // Hidden tabs are rendered after the first paint.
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
          <TabContext value={isActive}>
            <ErrorBoundary>
              <Page />
            </ErrorBoundary>
          </TabContext>
        </div>
      );
    });
}
