import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { MainTab } from '#core/services/destinations.ts';
import { showPlaylistSelector, usePlaylistLight } from '#features/playlists';
import { TvMiniLogo } from '#kit/focus/tv_controls.tsx';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { openSettings } from '../open_settings.tsx';
import type { allPlaces } from '../places.ts';
import { useServices } from '../services.ts';
import { type ShownTab, TAB_LOOKS } from '../touch/main_tabs.ts';
import styles from './shell_top_nav_bar.module.css';

interface TopNavBarProps {
  places: typeof allPlaces;
  tabs: readonly ShownTab[];
  selected: MainTab;
  /** Also called for the selected tab. */
  onSelect: (tab: MainTab) => void;
}

/** The touch shell's tabs as a bar for the remote, with the playlist, the search and the settings. */
export function ShellTopNavBar({ places, tabs, selected, onSelect }: TopNavBarProps) {
  const { t } = useTranslation();
  const screen = useScreen();
  const services = useServices();
  const [first] = useState(tabs[0]?.name);
  return (
    <nav className={styles.bar}>
      <TvMiniLogo size={28} />
      <PlaylistChip />
      <div className={styles.tabs}>
        {tabs.map(({ name }) => {
          const { icon, selectedIcon, label } = TAB_LOOKS[name];
          const isSelected = name === selected;
          return (
            <BarItem key={name} onSelect={() => onSelect(name)} isAutofocused={name === first}>
              <span className={styles.tab} aria-current={isSelected ? 'page' : undefined}>
                <AppIcon glyph={isSelected ? selectedIcon : icon} size={tvScaled(22)} />
                {t(name === 'liveTv' ? 'navigation.liveTv' : label)}
              </span>
            </BarItem>
          );
        })}
      </div>
      {places.header.search && (
        <RoundItem
          glyph="search"
          label={t('common.search')}
          onSelect={() => places.header.search?.open(screen, services)}
        />
      )}
      <RoundItem
        glyph="settings"
        label={t('settings.title')}
        onSelect={() => openSettings(places)(screen, services)}
      />
    </nav>
  );
}

/** Chooses or adds a playlist. A new one becomes the active one right away. */
function PlaylistChip() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { playlists, playlistSwitcher } = useServices();
  const active = useNotifier(playlists, (p) => p.activePlaylist);
  const { colour } = usePlaylistLight(active);
  const choose = async () => {
    if (playlists.playlists.length === 0 && !playlists.isLoading) await playlists.loadPlaylists();
    const added = await showPlaylistSelector(screen);
    if (added && screen.isMounted()) await playlistSwitcher.switchPlaylist(added.id);
  };
  return (
    <BarItem onSelect={() => void choose()}>
      <span className={styles.chip}>
        <i style={{ background: colour }} />
        <span>{active?.name ?? t('common.noPlaylist')}</span>
        <AppIcon glyph="expand" size={tvScaled(18)} />
      </span>
    </BarItem>
  );
}

const RoundItem = ({ glyph, label, onSelect }: { glyph: Glyph; label: string; onSelect: () => void }) => (
  <BarItem label={label} onSelect={onSelect}>
    <span className={styles.round}>
      <AppIcon glyph={glyph} size={tvScaled(22)} />
    </span>
  </BarItem>
);

const BarItem = ({
  label,
  isAutofocused = false,
  onSelect,
  children,
}: {
  label?: string;
  isAutofocused?: boolean;
  onSelect: () => void;
  children: ReactNode;
}) => (
  <TvFocusCard
    shape="button"
    cornerRadius={22}
    showRing
    label={label}
    autofocus={isAutofocused}
    onSelect={onSelect}
  >
    {children}
  </TvFocusCard>
);
