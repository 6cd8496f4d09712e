/*
 * Renders one channel of the guide as its logo and name, followed by its programmes as blocks on
 * the time axis of the window. Minutes from `placeOnAxis` are turned into widths here, and `Block`
 * scales them to the screen only when it builds its style, so the width limits compare unscaled
 * numbers. A `time` that is not null marks the row as highlighted and also picks the selected
 * block. If that time falls between programmes, an extra block fills the gap, and a row without
 * drawable blocks gets a single one across the whole strip.
 */
import { type CSSProperties, memo } from 'react';
import { useTranslation } from 'react-i18next';
import { programmeAt } from '#features/catalogue';
import { TvTag } from '#kit/focus/tv_controls.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { widestWord } from '#kit/theme/widest_word.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { TV_GUIDE_MINUTES } from '../../guide/guide_cursor.ts';
import { type GuideWindow, gapAround, hasEndedBy, placeOnAxis } from '../../guide/time_axis.ts';
import { useLive } from '../../live_services.ts';
import { ChannelLogoTile } from '../channel_logo_tile.tsx';
import styles from './guide_row.module.css';

/**
 * Unscaled width of one minute. A programme of 30 minutes gets 30 * 5.92 - 4 = 173.6.
 */
const MINUTE = 5.92;
/**
 * Taken off the width of each block, so that programmes which follow each other directly are drawn
 * apart.
 */
const GAP = 4;
/** The minimum widths at which a block shows more detail. */
const SEEN = 6;
/**
 * Narrower blocks have a smaller inset: 10 minutes give 55.2 and an inset of 8, 11 minutes give
 * 61.12 and one of 12.
 */
const ROOMY = 60;
const WITH_ICON = 100;
const WITH_BADGE = 200;
/**
 * Space that must remain beside the widest word of the title before the icon is added.
 * `BADGE_ROOM` does the same for the live badge.
 */
const ICON_ROOM = 20;
const BADGE_ROOM = 70;
const TEXT_SIZE = 16;
/** More letters than this need three lines, and smaller ones. */
const LONG_NAME = 22;

interface GuideRowProps {
  channel: LiveChannel;
  window: GuideWindow;
  now: number;
  /** The cursor's time on the highlighted row, and null on other rows. */
  time: number | null;
}

/**
 * The memo compares props by identity, so it helps only while the parent passes the same `window`
 * object and null for rows without the cursor.
 */
export const TvGuideRow = memo(({ channel, window, now, time }: GuideRowProps) => {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const { streamId } = channel;
  const name = channelDisplayName(channel);
  const programmes = useNotifier(liveTv, (live) => live.programmesForChannel(streamId));
  const isTableKnown = useNotifier(liveTv, (live) => live.isTableKnown(streamId));
  // Only an explicit false rules replays out, so a channel with any other answer still gets the
  // icon on ended programmes.
  const hasReplays = useNotifier(liveTv, (live) => live.hasReplays(streamId) !== false);
  const onAir = programmeAt(programmes, now);
  const selected = time === null ? null : programmeAt(programmes, time);
  const blocks = programmes.flatMap((programme, index) => {
    const place = placeOnAxis(window, programme);
    // A programme without a place comes to -4 and is dropped. One minute in view gives 1.92 and is
    // dropped too, while two give 7.84 and are drawn.
    const width = (place?.minutes ?? 0) * MINUTE - GAP;
    if (!place || width < SEEN) return [];
    return [
      <Block
        // biome-ignore lint/suspicious/noArrayIndexKey: the blocks hold no focus, and a guide can name one twice
        key={index}
        start={place.start}
        width={width}
        title={programme.title}
        isSelected={programme === selected}
        state={hasEndedBy(programme, now) ? 'ended' : programme === onAir ? 'onAir' : 'coming'}
        isReplay={hasReplays}
      />,
    ];
  });
  // The cursor must also be visible in the gaps between programmes.
  const isInGap = time !== null && !selected && programmes.length > 0;
  // Needs at least one programme. With none, the full-width block below shows the selection
  // instead.
  const gap = isInGap ? placeOnAxis(window, gapAround(programmes, time, window)) : null;
  // Empty until the table is known, so a row still waiting for its guide does not claim to have no
  // programme.
  const unknown = isTableKnown ? t('liveTv.guideNoProgram') : '';
  return (
    <div className={styles.row} data-selected={time !== null || undefined}>
      <div className={styles.channel} data-long={name.length > LONG_NAME || undefined}>
        <ChannelLogoTile channel={channel} width={52} height={36} radius={7} monogramSize={12} />
        <bdi>{name}</bdi>
      </div>
      <div className={styles.strip}>
        {blocks}
        {blocks.length === 0 && (
          <Block
            start={0}
            width={TV_GUIDE_MINUTES * MINUTE - GAP}
            title={gap ? '' : unknown}
            isSelected={time !== null && !gap}
            state="unknown"
          />
        )}
        {gap && (
          <Block
            start={gap.start}
            width={gap.minutes * MINUTE - GAP}
            title={unknown}
            isSelected
            state="coming"
          />
        )}
      </div>
    </div>
  );
});

interface BlockProps {
  start: number;
  width: number;
  title: string;
  isSelected: boolean;
  state: 'ended' | 'onAir' | 'coming' | 'unknown';
  isReplay?: boolean;
}

/**
 * The props are plain strings, numbers and booleans, so when the cursor moves along a row only the
 * blocks whose props change render again.
 */
const Block = memo(({ start, width, title, isSelected, state, isReplay = false }: BlockProps) => {
  const { t } = useTranslation();
  const inset = width < ROOMY ? 8 : 12;
  // Whole words, or none.
  const spare = width - 2 * inset - widestWord(title, 700) * TEXT_SIZE;
  // With a width of 100 and an inset of 12, 76 remain. A widest word of 5 times the text size
  // needs 80, so `spare` is -4 and the title is left out.
  const isTitled = spare >= 0;
  // An untitled block gets no padding, because two insets of 8 would stretch a block of width 6 to
  // at least 16.
  const style: CSSProperties = {
    insetInlineStart: tvScaled(start * MINUTE),
    width: tvScaled(width),
    paddingInline: tvScaled(isTitled ? inset : 0),
  };
  return (
    <div className={styles.block} data-state={state} data-selected={isSelected || undefined} style={style}>
      {state === 'ended' && isReplay && width > WITH_ICON && spare > ICON_ROOM && (
        <AppIcon
          glyph="restart"
          size={tvScaled(14)}
          colour={isSelected ? undefined : 'var(--light-accent-colour)'}
        />
      )}
      {state === 'onAir' && !isSelected && width > WITH_BADGE && spare > BADGE_ROOM && (
        <TvTag
          text={t('tvV2.live.liveBadge')}
          textColour="#fff"
          background="var(--live-colour)"
          fontSize={12}
        />
      )}
      {isTitled && <span dir="auto">{title}</span>}
    </div>
  );
});
