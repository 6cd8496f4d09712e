/*
 * Draws the X-Ray screen and switches between an overview, the trivia list and one character. The
 * chosen view is local state, while being open or closed belongs to `XRayPause`. Credits come in
 * as a prop, become sections once, and go to both the overview and the trivia list. Buttons that
 * resume only call `engine.play()`: the playing event then makes `XRayPause` close the screen. The
 * close button leaves the film paused and keeps the screen from reopening during that pause.
 */
import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { genreLabel } from '#features/metadata';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useWindowSize } from '#kit/layout/window_size.ts';
import { tierScaledDuration } from '#kit/motion/device_tier.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { MediaCredits, XrayCastEntry } from '#provider/catalogue/media_credits.ts';
import { formatPlaybackTime } from '../page/play_times.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PhoneSeekBar, usePlayhead } from '../touch/seek_bar.tsx';
import type { TouchControls } from '../touch/touch_controls.ts';
import { useActorTitles } from './actor_titles.ts';
import { openActorFromXray, openTitleFromXray } from './xray_links.ts';
import styles from './xray_pause_screen.module.css';
import {
  XRayActorLines,
  XRayBadge,
  XRayPlaylistHeading,
  XRayPortrait,
  XRaySectionCard,
} from './xray_pieces.tsx';
import { buildXRaySections, type XRaySection, xrayMetaLine } from './xray_sections.ts';

/**
 * The two strings name fixed views, and a cast entry stands for its own character view. `typeof`
 * tells them apart, so a new fixed view has to be a string too.
 */
type XRayPauseView = 'overview' | 'trivia' | XrayCastEntry;

const LARGE_FROM = 720;

/** Covers the paused picture with the cast and trivia. Taps between its elements reach the picture. */
export function XRayPauseScreen({ controls, credits }: { controls: TouchControls; credits: MediaCredits }) {
  const { t } = useTranslation();
  const { page, xray } = controls;
  const { width, height } = useWindowSize();
  // The shorter side decides, so turning the device does not change the layout. A window of 1280
  // by 700 counts as small (700 < 720), one of 800 by 1280 as large.
  const isLarge = Math.min(width, height) >= LARGE_FROM;
  // Rebuilt when the language or the credits change. Both views read this one array, so the "2/5"
  // in the overview and the count above the trivia list agree.
  const sections = useMemo(() => buildXRaySections(t, credits), [t, credits]);
  const [chosen, setView] = useState<XRayPauseView>('overview');
  // Credits can be replaced while a character is open, so the entry is looked up again and the
  // view shows the current data. Both id and name must match, because ids need not be positive and
  // so may not identify a person by themselves. If the entry is gone, the overview appears.
  const view =
    typeof chosen === 'string'
      ? chosen
      : (credits.cast.find(({ id, name }) => id === chosen.id && name === chosen.name) ?? 'overview');
  // The overview has its own resume button, so the small transport is added just for the detail
  // views of a small window.
  const hasTransport = !isLarge && view !== 'overview';
  // Tells `XRayPause` after rendering, because `setDetailOpen` notifies listeners and must not run
  // during a render. No cleanup is needed for closing: `XRayPause` sets the flag back to false
  // itself.
  useEffect(() => xray.setDetailOpen(hasTransport), [xray, hasTransport]);
  // `|| undefined` removes a data attribute when its flag is false. React would otherwise write
  // `data-large="false"`, and a selector that tests for the attribute's presence would still
  // match.
  return (
    <section
      className={styles.screen}
      aria-label={t('playerControls.xray')}
      data-large={isLarge || undefined}
      data-detail={view !== 'overview' || undefined}
      data-transport={hasTransport || undefined}
      style={{ '--fade': `${tierScaledDuration(page.services.device.performanceTier, 220)}ms` }}
    >
      {view === 'overview' ? (
        <Overview controls={controls} credits={credits} sections={sections} onOpen={setView} />
      ) : (
        <div className={styles.detail}>
          <button type="button" className={styles.back} onClick={() => setView('overview')}>
            <AppIcon glyph="back" size="1.3em" />
            {t(view === 'trivia' ? 'playerControls.xray' : 'playerControls.xrayPause.characters')}
          </button>
          {view === 'trivia' ? (
            <XRayTriviaView sections={sections} />
          ) : (
            <XRayCharacterView key={view.id} page={page} member={view} />
          )}
        </div>
      )}
      <div className={styles.close}>
        <IconButton glyph="close" label={t('common.close')} filled onPress={() => xray.closeXRayIfOpen()} />
      </div>
      {hasTransport && <XRayMiniTransport controls={controls} />}
    </section>
  );
}

interface OverviewProps {
  controls: TouchControls;
  credits: MediaCredits;
  sections: readonly XRaySection[];
  onOpen: (view: XRayPauseView) => void;
}

/**
 * The cast block can be absent: `toggleXRay` opens X-Ray with crew, keywords or trivia alone,
 * while opening on a pause requires a cast. A cast button hands the whole entry to `onOpen`, and
 * the "Did you know?" button hands over `'trivia'`.
 */
function Overview({ controls: { page, xray }, credits, sections, onOpen }: OverviewProps) {
  const { t } = useTranslation();
  const { title, year, genres } = useNotifier(page, ({ view }) => view);
  // Uses the first genre alone. Without one the label stays undefined, which `xrayMetaLine`
  // accepts.
  const metaLine = xrayMetaLine(t, credits, year, genres[0] && genreLabel(t, genres[0]));
  // `triviaIndex` is raised before the screen shows, so the first opening has 0. With three
  // sections, four openings give 0, 1, 2 and 0 again. With no sections the remainder is NaN,
  // `section` is undefined and the button is left out.
  const index = xray.triviaIndex % sections.length;
  const section = sections[index];
  return (
    <div className={styles.overview}>
      <header>
        <IconButton glyph="back" label={t('playerControls.back')} onPress={() => page.exitPlayer()} />
        <div>
          <h1>{title}</h1>
          <XRayBadge />
          {metaLine && <p>{metaLine}</p>}
        </div>
      </header>
      {credits.cast.length > 0 && (
        <>
          <h2>
            {t('playerControls.xrayPause.characters')} <small>{credits.cast.length}</small>
          </h2>
          <div className={styles.cast}>
            {credits.cast.map((member, at) => (
              <button key={at} type="button" onClick={() => onOpen(member)}>
                <XRayPortrait address={member.profileUrl} />
                <span>
                  <b>{member.character?.trim() || member.name}</b>
                  {member.character?.trim() && <small>{member.name}</small>}
                </span>
              </button>
            ))}
          </div>
        </>
      )}
      <div className={styles.actions}>
        {section && (
          <button type="button" className={styles.didYouKnow} onClick={() => onOpen('trivia')}>
            <AppIcon glyph="suggestion" size="1.4em" colour="var(--amber-colour)" />
            <span>
              <b>{t('playerControls.xrayPause.didYouKnow')}</b>{' '}
              {section.isQuote
                ? t('playerControls.xrayPause.quote', { text: section.text })
                : t('playerControls.xrayPause.fact', { label: section.title, text: section.text })}
              {section.detail && ` · ${section.detail}`}
            </span>
            <small>
              {index + 1}/{sections.length} ›
            </small>
          </button>
        )}
        <button type="button" className={styles.pill} onClick={() => page.engine.play()}>
          <AppIcon glyph="play" size="1.4em" />
          {t('playerControls.xrayPause.resume')}
        </button>
      </div>
    </div>
  );
}

/**
 * Shows all sections in their built order, not just the one teased in the overview.
 */
function XRayTriviaView({ sections }: { sections: readonly XRaySection[] }) {
  const { t } = useTranslation();
  // Zero is possible although the overview offers no way here without a section: the credits may
  // be replaced while this view is open, and `'trivia'` stays chosen.
  const count = sections.length;
  return (
    <>
      <h2>
        {t('playerControls.xrayPause.didYouKnow')}{' '}
        <small>
          {count === 1
            ? t('playerControls.xrayPause.factsCountOne')
            : t('playerControls.xrayPause.factsCount', { count })}
        </small>
      </h2>
      {sections.map((section, index) => (
        <XRaySectionCard key={index} section={section} />
      ))}
      {count === 0 && <em>{t('playerControls.noTriviaAvailable')}</em>}
    </>
  );
}

/**
 * The parent keys this view by the member's id, so switching to another id mounts it afresh. The
 * filmography button needs a positive id, since `openActorFromXray` passes it on as `tmdbId`.
 * Choosing a poster leaves the player, whereas the filmography does so on a television only.
 */
function XRayCharacterView({ page, member }: { page: PlayerScreenState; member: XrayCastEntry }) {
  const { t } = useTranslation();
  // `alsoIn` holds plain titles for the text lines, `inPlaylist` holds links that can be opened.
  // Each may be empty, and its part is then not drawn.
  const { alsoIn, inPlaylist } = useActorTitles(page, member);
  return (
    <>
      <div className={styles.character}>
        <figure>
          <XRayPortrait address={member.profileUrl} />
        </figure>
        <div>
          <XRayBadge />
          <h2>{member.character?.trim() || member.name}</h2>
          <XRayActorLines member={member} alsoIn={alsoIn} />
          {member.id > 0 && (
            <button type="button" className={styles.pill} onClick={() => openActorFromXray(page, member)}>
              {t('playerControls.xrayPause.filmography')}
              <AppIcon glyph="forward" size="1.2em" />
            </button>
          )}
        </div>
      </div>
      {inPlaylist.length > 0 && (
        <>
          <XRayPlaylistHeading count={inPlaylist.length} />
          <div className={styles.credits}>
            {inPlaylist.map((link, index) => (
              <button
                key={index}
                type="button"
                aria-label={link.title}
                onClick={() => openTitleFromXray(page, link)}
              >
                <XRayPortrait address={link.posterUrl} glyph="filmPlaceholder" />
                <i>
                  <AppIcon glyph="play" size="1.1em" />
                </i>
              </button>
            ))}
          </div>
        </>
      )}
    </>
  );
}

/**
 * Stands in for the bottom controls while a detail view fills a small window. The fixed
 * left-to-right direction keeps elapsed time, bar and total in that order in right-to-left
 * languages too.
 */
function XRayMiniTransport({ controls }: { controls: TouchControls }) {
  const { t } = useTranslation();
  const { engine } = controls.page;
  // Selects the duration alone from the engine state. The elapsed time comes from `usePlayhead`,
  // which must stay unconditional in the markup below because it is a hook.
  const duration = useNotifier(engine, ({ state }) => state.durationSeconds);
  return (
    <div className={styles.transport} dir="ltr">
      <button
        type="button"
        className={styles.pill}
        aria-label={t('playerControls.play')}
        onClick={() => engine.play()}
      >
        <AppIcon glyph="play" size={22} />
      </button>
      {formatPlaybackTime(usePlayhead(controls))}
      <PhoneSeekBar controls={controls} />
      {formatPlaybackTime(duration)}
    </div>
  );
}
