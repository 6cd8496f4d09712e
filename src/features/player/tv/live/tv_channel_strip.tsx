/*
 * Shows a horizontal window of channel cards around the playing channel and lets the viewer zap
 * from it. The position of the playing channel and the device's performance tier give the window,
 * and only the channels inside it are rendered, with counters for those left out on either side.
 * Two effects follow a change of channel: one moves the list's focus index, the other scrolls the
 * card to the middle. Moving the focus also asks the remote for guide data near the focused
 * channel.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { ensureVisible } from '#kit/focus/ensure_visible.ts';
import { useHasFocus } from '#kit/focus/focus_node.ts';
import type { ListFocus } from '#kit/focus/list_focus.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { TvNetworkImage } from '#kit/images/tv_network_image.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { tierScaledDuration } from '#kit/motion/device_tier.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import type { LiveRemote } from './live_remote.ts';
import { stripWindow } from './strip_window.ts';
import styles from './tv_channel_strip.module.css';

/** The neighbouring channels, with the playing one in the middle. */
export function TvChannelStrip({ remote, focus }: { remote: LiveRemote; focus: ListFocus }) {
  const { t } = useTranslation();
  const { channels, isCompact, page } = remote;
  const { performanceTier } = page.services.device;
  const playing = useNotifier(page, ({ view }) => view.channel);
  const hasFocus = useHasFocus(focus);
  // A playing channel that is missing from the list has a negative position. It is raised to 0, so
  // the window then begins at the first channel.
  const position = Math.max(0, remote.positionOf(playing));
  // With 100 channels, position 50 and a reach of 12, the window runs from 38 up to but not
  // including 63. That gives 25 cards, with "+38" before them and "+37" after them.
  const { start, end } = stripWindow(channels.length, position, performanceTier);
  const root = useRef<HTMLElement>(null);
  // These two flags are refs because changing them must not cause a render. They are read only in
  // effects and event handlers.
  const isFirst = useRef(true);
  const isKeyHeld = useRef(false);

  // The focus index counts within the window, not within the whole list: position 50 in a window
  // that starts at 38 is index 12. A layout effect sets it before the browser paints.
  useLayoutEffect(() => {
    // Entering the strip starts at the playing channel. While the strip has the focus, the focus stays put.
    if (!focus.hasFocus) focus.currentIndex = position - start;
  }, [focus, position, start]);
  useEffect(() => {
    // Finds the card by the data-stream attribute of its wrapper. The window was computed in the
    // same render, so the card of a new channel is already in the document. Without a channel
    // nothing matches and no scrolling happens.
    const card = root.current?.querySelector(`[data-stream="${playing?.streamId}"]`);
    // The first run jumps straight to the playing card, so the strip does not visibly travel there
    // when it appears. Later changes of channel are animated, with a duration scaled to the
    // device.
    const durationMs = isFirst.current ? 0 : tierScaledDuration(performanceTier, 280);
    isFirst.current = false;
    if (card) ensureVisible(card, { alignment: 0.5, durationMs });
  }, [playing?.streamId, performanceTier]);

  // This exit must stay below the hooks, since React needs the same hooks on every render, also
  // when the list goes from empty to filled.
  if (channels.length === 0) return null;
  const shown = channels.slice(start, end);
  const handleFocusChange = (index: number) => {
    const card = focus.items[index];
    // A single press scrolls smoothly. A held key outruns that animation, so the strip jumps instead.
    if (isKeyHeld.current && card) ensureVisible(card, { alignment: 0.3, durationMs: 0 });
    // The index refers to the window, so it is looked up in the shown channels. An index without a
    // channel is passed on as null.
    remote.requestGuideNear(shown[index] ?? null);
  };
  return (
    <section
      ref={root}
      className={styles.strip}
      data-compact={isCompact || undefined}
      onKeyDownCapture={({ repeat }) => {
        // The capture phase records the repeat flag before the event reaches the focused card, so
        // the flag is already current when the key moves the focus.
        isKeyHeld.current = repeat;
      }}
    >
      {!isCompact && <h3 data-active={hasFocus || undefined}>{t('playerControls.channelStrip')}</h3>}
      <TvFocusList focus={focus} className={styles.list} onFocusChange={handleFocusChange}>
        {start > 0 && <More count={start} glyph="chevronLeft" />}
        {shown.map((channel, index) => (
          <div key={channel.streamId} data-stream={channel.streamId}>
            <TvChannelCard
              remote={remote}
              channel={channel}
              number={start + index + 1}
              isPlaying={channel.streamId === playing?.streamId}
            />
          </div>
        ))}
        {end < channels.length && <More count={channels.length - end} glyph="chevronRight" />}
      </TvFocusList>
    </section>
  );
}

const More = ({ count, glyph }: { count: number; glyph: 'chevronLeft' | 'chevronRight' }) => (
  <div className={styles.more}>
    <AppIcon glyph={glyph} size={tvScaled(28)} />
    <bdi dir="ltr">+{count}</bdi>
  </div>
);

interface CardProps {
  remote: LiveRemote;
  channel: LiveChannel;
  /**
   * The one-based place in the whole channel list, not in the window: index 12 of a window
   * starting at 38 shows 51.
   */
  number: number;
  isPlaying: boolean;
}

function TvChannelCard({ remote, channel, number, isPlaying }: CardProps) {
  const { t } = useTranslation();
  const { isCompact, page } = remote;
  // Prefers the current programme and falls back to the next one. A compact card shows no
  // programme, so the selector returns null without looking one up.
  const programme = useNotifier(
    page.services.liveTv,
    (live) =>
      (!isCompact &&
        (live.currentProgrammeFor(channel.streamId) ?? live.nextProgrammeFor(channel.streamId))) ||
      null,
  );
  const logoSize = isCompact ? 40 : 72;
  return (
    <TvFocusCard
      shape="landscape"
      cornerRadius={18}
      onSelect={() => {
        selectionHaptic();
        remote.zapTo(channel);
      }}
    >
      {(focused) => (
        <div
          className={styles.card}
          data-focused={focused || undefined}
          aria-current={isPlaying || undefined}
        >
          {channel.logo && (
            <span className={styles.logo}>
              <TvNetworkImage
                address={channel.logo}
                width={logoSize}
                height={logoSize}
                fit="contain"
                placeholderColour="transparent"
              />
            </span>
          )}
          {!isCompact && isPlaying && <em>{t('playerControls.currentlyPlaying')}</em>}
          {!isCompact && focused && !isPlaying && (
            <em className={styles.hint}>{t('playerControls.focusHere')}</em>
          )}
          <p>
            <b>{number}</b>
            <bdi>{channelDisplayName(channel)}</bdi>
          </p>
          {programme && <small dir="auto">{programme.title}</small>}
        </div>
      )}
    </TvFocusCard>
  );
}
