/*
 * Renders the top bar of the touch player in two forms, one for live channels and one for films.
 * Both read the page's view through `useNotifier`, so they follow the page without state of their
 * own, and send their presses back to the page, the controls or the caller. The caller supplies
 * the quality element and the aspect ratio action. The buttons defined here share a wrapper that
 * adds a light haptic to each press.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { genreLabels } from '#features/metadata';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { LivePulseDot } from '#kit/painters/live_pulse_dot.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { formatList, useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { SmallWindowButton } from '../page/small_window_button.tsx';
import { XRayCastChip } from '../xray/xray_pieces.tsx';
import styles from './top_bar.module.css';
import type { TouchControls } from './touch_controls.ts';
import { useMinute } from './use_minute.ts';

interface BarProps {
  controls: TouchControls;
  /** The quality, as a menu where there is a choice. */
  quality: ReactNode;
  onAspectRatio: () => void;
}

/**
 * The heading names the channel once there is one, and falls back to the page's title. A replay is
 * not on air, so it loses the live mark.
 */
export function LiveTopBar({ controls, quality, onAspectRatio }: BarProps) {
  const { t } = useTranslation();
  const { page } = controls;
  const { liveTv } = page.services;
  const channel = useNotifier(page, ({ view }) => view.channel);
  const title = useNotifier(page, ({ view }) => view.title);
  const isReplay = useNotifier(page, ({ view }) => view.replay !== null);
  // Favourites belong to the live TV service and not to the page's view, so they need a
  // subscription of their own. Without a channel the answer is false, and the button is not
  // rendered.
  const isFavourite = useNotifier(liveTv, (live) => channel !== null && live.isFavouriteChannel(channel));
  return (
    <header className={`${styles.bar} ${styles.live}`}>
      <TopBarIconButton glyph="back" label={t('playerControls.back')} onPress={() => page.exitPlayer()} />
      {channel?.logo && (
        <NetworkImage address={channel.logo} width={36} height={36} fit="contain" className={styles.logo} />
      )}
      <h1>{channel ? channelDisplayName(channel) : title}</h1>
      {channel && (
        <TopBarIconButton
          glyph={isFavourite ? 'favouriteOn' : 'favouriteOff'}
          label={t(isFavourite ? 'playerControls.removeFromFavorites' : 'playerControls.addToFavorites')}
          active={isFavourite}
          onPress={() => void liveTv.toggleLiveFavourite(channel)}
        />
      )}
      <div className={styles.status}>
        {!isReplay && (
          <span className={styles.onAir}>
            <LivePulseDot size={7} />
            {t('playerControls.live')}
          </span>
        )}
        <PlayerClock />
        {quality}
      </div>
      <SmallWindowButton page={page} />
      <TopBarIconButton glyph="aspectRatio" label={t('playerControls.aspectRatio')} onPress={onAspectRatio} />
    </header>
  );
}

/**
 * Unlike the live bar, this one offers the lock and has room for the plot, the facts and the cast.
 * The last three lines of the heading appear only when the view has something for them.
 */
export function FilmTopBar({ controls, quality, onAspectRatio }: BarProps) {
  const { t } = useTranslation();
  const { page } = controls;
  const { title, subtitle, plot, xrayData } = useNotifier(page, ({ view }) => view);
  return (
    <header className={`${styles.bar} ${styles.film}`}>
      <TopBarIconButton glyph="back" label={t('playerControls.back')} onPress={() => page.exitPlayer()} />
      <div className={styles.heading}>
        <h1>{title}</h1>
        {subtitle && <p>{subtitle}</p>}
        <Facts controls={controls} />
        {plot && (
          <p className={styles.plot}>
            <bdi>{plot}</bdi>
          </p>
        )}
        {xrayData && <XRayCastChip cast={xrayData.cast} onTap={() => controls.xray.toggleXRay()} />}
      </div>
      <div className={styles.buttons}>
        {quality}
        <SmallWindowButton page={page} />
        <TopBarIconButton
          glyph="aspectRatio"
          label={t('playerControls.aspectRatio')}
          onPress={onAspectRatio}
        />
        <TopBarIconButton
          glyph="lock"
          label={t('playerControls.lock')}
          onPress={() => controls.toggleLock()}
        />
      </div>
    </header>
  );
}

const MOST_GENRES = 3;

/** "2019 · ★ 7.0 · Drama, Crime" */
function Facts({ controls }: { controls: TouchControls }) {
  const { t } = useTranslation();
  const { formatDecimal } = useFormats();
  const { year, rating, genres, subtitle } = useNotifier(controls.page, ({ view }) => view);
  // What is missing becomes null and is filtered out. With the year 2019 and a subtitle that
  // starts with "2019", the year is dropped, so it does not stand on two lines. A rating of 0
  // counts as none. The null check on the year comes first, because the template would otherwise
  // turn a missing year into the text "null".
  const facts = [
    // A film's second line often begins with its year.
    year !== null && subtitle?.startsWith(`${year}`) ? null : year,
    rating ? (
      <span key="rating" className={styles.rating}>
        <AppIcon glyph="star" size={13} />
        {formatDecimal(rating)}
      </span>
    ) : null,
    formatList(t, genreLabels(t, genres).slice(0, MOST_GENRES)) || null,
  ].filter((fact) => fact !== null);
  // Without any facts there is no paragraph, so none stands empty in the heading.
  if (facts.length === 0) return null;
  return (
    <p className={styles.facts}>
      {facts.map((fact, i) => (
        <span key={i}>{fact}</span>
      ))}
    </p>
  );
}

const TopBarIconButton = ({
  onPress,
  ...button
}: {
  glyph: Glyph;
  label: string;
  active?: boolean;
  onPress: () => void;
}) => (
  <IconButton
    {...button}
    onPress={() => {
      // The haptic comes before the action, so it does not depend on what the action does, such as
      // leaving the player.
      lightHaptic();
      onPress();
    }}
  />
);

/**
 * A component of its own, so that a new minute renders the clock again and not the whole bar.
 */
const PlayerClock = () => <time className={styles.clock}>{formatClock(useMinute())}</time>;
