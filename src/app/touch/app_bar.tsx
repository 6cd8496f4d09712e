/*
 * Draws the header of the touch shell in two layouts, one row for compact widths and separate
 * pills for wider ones. What appears depends on `places`: a button without a registered place is
 * left out, turns into plain text or an image, or opens a substitute. Names, profile and status
 * come from services through `useNotifier`, so the header follows their changes. Presses give a
 * light haptic first and then open their target, either by a named destination or through
 * `useOpen`, which hands the current screen and the services to the place's own function.
 */
import type { TFunction } from 'i18next';
import { type ReactNode, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { usePlaylistLight } from '#features/playlists';
import { ProfileAvatar } from '#features/profiles';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { openSettings } from '../open_settings.tsx';
import type { allPlaces, HeaderButton, HeaderButtonName, OpenPlace } from '../places.ts';
import { type Services, useServices } from '../services.ts';
import styles from './app_bar.module.css';
import { HomePrompt } from './home_prompt.tsx';

type Places = typeof allPlaces;
/** Narrower phones have no room for a percentage beside the name. */
const UPTIME_WIDTH = 390;

/** The header of the phone's shell: the active playlist, and buttons for everything that is not a tab. */
export function AppBar({ places, isHomeSelected }: { places: Places; isHomeSelected: boolean }) {
  const { isCompactWidth } = useLayoutMetrics();
  const hasTitles = useOffer('titles');
  // The prompt needs both the home tab and an offer of titles; otherwise this is `false`, which
  // React renders as nothing.
  const prompt = isHomeSelected && hasTitles && <HomePrompt />;
  return isCompactWidth ? (
    <header className={styles.compact}>
      <div className={styles.row}>
        <MeButton places={places} />
        <PlaylistStatusChip places={places} />
        <PlaylistName places={places} />
        <HeaderButtons places={places} names={['search', 'notifications']} />
      </div>
      {prompt}
    </header>
  ) : (
    <header className={styles.wide}>
      <ProfileButton />
      <div className={styles.pill}>
        <PlaylistStatusChip places={places} />
        <PlaylistName places={places} />
      </div>
      <div className={styles.middle}>{prompt}</div>
      <div className={styles.pill}>
        <HeaderButtons places={places} names={['search', 'favourites', 'notifications']} />
        <SettingsButton places={places} />
      </div>
    </header>
  );
}

/** Opens the Me screen, or the settings if no feature provides it. */
function MeButton({ places }: { places: Places }) {
  const { t } = useTranslation();
  const { profiles } = useServices();
  const active = useNotifier(profiles, (p) => p.active);
  // Requests the profiles if none is active and no load is running. It depends on the service
  // alone, so a later change of profile does not start it again.
  useEffect(() => {
    if (!profiles.active && !profiles.isLoading) void profiles.bootstrap();
  }, [profiles]);
  const open = useOpen(places.header.me?.open ?? openSettings(places));
  return (
    <button type="button" className={styles.me} aria-label={t('me.title')} onClick={open}>
      {active ? <ProfileAvatar profile={active} radius={17} /> : <AppIcon glyph="person" size={20} />}
    </button>
  );
}

/** Opens the profile picker. */
function ProfileButton() {
  const { profiles, destinations } = useServices();
  const active = useNotifier(profiles, (p) => p.active);
  // Without an active profile there is neither a name for the label nor an avatar, so the button
  // is absent until one exists.
  if (!active) return null;
  const open = () => {
    lightHaptic();
    destinations.open('profiles');
  };
  return (
    <button type="button" className={styles.me} aria-label={active.name} onClick={open}>
      <ProfileAvatar profile={active} radius={20} />
    </button>
  );
}

function SettingsButton({ places }: { places: Places }) {
  const { t } = useTranslation();
  return <RoundButton glyph="settings" label={t('settings.title')} onPress={useOpen(openSettings(places))} />;
}

/** Shows the provider's health and opens its details. */
function PlaylistStatusChip({ places }: { places: Places }) {
  const { t } = useTranslation();
  const { destinations, playlists } = useServices();
  const { width, isCompactWidth } = useLayoutMetrics();
  const active = useNotifier(playlists, (p) => p.activePlaylist);
  const { colour, isOwn } = usePlaylistLight(active);
  // The uptime is used only while `isOwn` holds for the light; otherwise this is `false` and fails
  // the number check below.
  const uptime = isOwn && active?.uptime;
  // The check for a number, rather than for truth, lets an uptime of 0 appear as "0%". An uptime
  // of 98.6 on a compact screen 390 wide gives "99%"; at 389 wide, or in the wide layout, no
  // figure is shown.
  const shownUptime =
    isCompactWidth && width >= UPTIME_WIDTH && typeof uptime === 'number' && `${Math.round(uptime)}%`;
  // `filter(Boolean)` drops a hidden uptime, so the label is then the monitoring title alone,
  // without a trailing colon.
  const label = [t('navigation.monitoring'), shownUptime].filter(Boolean).join(': ');
  const light = (
    <>
      <i />
      {shownUptime}
    </>
  );
  // Shared by both variants below, so the light looks the same whether or not it can be pressed.
  // The colour reaches the stylesheet as a custom property.
  const appearance = { className: styles.light, style: { '--light': colour } };
  // With no monitoring place among the tabs or the others there is nothing to open, so the light
  // becomes an image with a label instead of a button.
  if (!places.tabs.monitoring && !places.others.monitoring)
    return (
      <span {...appearance} role="img" aria-label={label}>
        {light}
      </span>
    );
  const open = () => {
    lightHaptic();
    destinations.open('monitoring');
  };
  return (
    <button type="button" {...appearance} aria-label={label} onClick={open}>
      {light}
    </button>
  );
}

/** Opens the playlist selector, or the playlists page of the settings if no feature provides it. */
function PlaylistName({ places }: { places: Places }) {
  const { t } = useTranslation();
  const { playlists } = useServices();
  const text = useNotifier(playlists, (p) => nameOf(p, t));
  // Being a hook, this must run before the early return below, even when the name turns out not to
  // be a button.
  const open = useOpen(
    places.header.playlists?.open ?? ((_, { destinations }) => destinations.open('playlists')),
  );
  if (!places.header.playlists && !places.settings.playlists)
    return <strong className={styles.name}>{text}</strong>;
  return (
    <button type="button" className={styles.name} onClick={open}>
      <strong>{text}</strong>
      <AppIcon glyph="expand" size={20} colour="var(--secondary-text-colour)" />
    </button>
  );
}

function nameOf({ isLoading, activePlaylist, areUnknown }: Services['playlists'], t: TFunction) {
  // The name stays while the playlists are being refreshed.
  if (activePlaylist) return activePlaylist.name;
  if (isLoading) return t('common.loading');
  // Claiming that there is no playlist would be wrong while `areUnknown` is set, so a neutral
  // title stands in.
  return t(areUnknown ? 'navigation.playlists' : 'common.noPlaylist');
}

/**
 * `as const` keeps the labels as literal types, which lets the compiler check them as text keys in
 * `t(label)`; `satisfies` checks the glyphs and button names without widening them.
 */
const BUTTONS = {
  search: { glyph: 'search', label: 'common.search' },
  favourites: { glyph: 'favouriteOff', label: 'common.favorites' },
  notifications: { glyph: 'notifications', label: 'common.notifications' },
} as const satisfies Partial<Record<HeaderButtonName, { glyph: Glyph; label: string }>>;

function HeaderButtons({ places, names }: { places: Places; names: (keyof typeof BUTTONS)[] }) {
  // The order of `names` is the order on screen. A name without a place yields `undefined`, which
  // renders nothing.
  return names.map((name) => {
    const button = places.header[name];
    return button && <HeaderButtonView key={name} name={name} button={button} />;
  });
}

/**
 * A component of its own because `useOpen` calls hooks, which must not run a varying number of
 * times inside the `map` above.
 */
function HeaderButtonView({ name, button }: { name: keyof typeof BUTTONS; button: HeaderButton }) {
  const { t } = useTranslation();
  const { glyph, label } = BUTTONS[name];
  return (
    <RoundButton glyph={glyph} label={t(label)} onPress={useOpen(button.open)}>
      {button.Badge && <button.Badge />}
    </RoundButton>
  );
}

function RoundButton({
  glyph,
  label,
  onPress,
  children,
}: {
  glyph: Glyph;
  label: string;
  onPress: () => void;
  children?: ReactNode;
}) {
  return (
    <button type="button" className={styles.round} aria-label={label} onClick={onPress}>
      <AppIcon glyph={glyph} size={22} />
      {children}
    </button>
  );
}

/**
 * Hooks cannot run inside a click handler, so the screen and services are read during rendering
 * and kept for the press.
 */
function useOpen(open: OpenPlace) {
  const screen = useScreen();
  const services = useServices();
  return () => {
    lightHaptic();
    open(screen, services);
  };
}
