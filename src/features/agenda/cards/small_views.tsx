/*
 * Collects the small pieces that agenda cards share: the badge for an event's state, the time
 * column, round icons, kind badges, the selection ring and the progress bar. They hold no state
 * and draw what their props say; the badge and the time column also read the clock while
 * rendering, so they change only when something renders them again. The kind colours are exported
 * too, which lets the status texts match the badges.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DAY_MS, formatClock } from '#core/days.ts';
import { useKit } from '#kit/kit_services.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { AgendaVodKind } from '../data/calendar_agenda_item.ts';
import { kickoffText, liveBadgeStateOf } from '../data/event_presentation.ts';
import type { SportsEvent } from '../data/records.ts';
import styles from './small_views.module.css';

/** Within this time "Thu 23" can mean only one day. Later days are shown with their month. */
const NEAR_MS = 27 * DAY_MS;

/** The state of an event at the time of rendering. It has no timer of its own. */
export function LiveBadge({ event }: { event: SportsEvent }) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const state = liveBadgeStateOf(event, Date.now());
  const text = () => {
    switch (state.kind) {
      case 'live':
        // Compares with null, so minute 0 is still shown as a minute. Without a known minute the
        // badge just says that the event is live.
        return state.liveMinute === null
          ? t('discovery.live.badgeLive')
          : t('discovery.live.badgeLiveMinute', { minute: state.liveMinute });
      case 'soon':
        return t('discovery.live.badgeSoon', { minutes: state.minutesToStart });
      case 'tonight':
        return t('discovery.live.badgeTonight');
      case 'scheduled':
        // An event further off shows its kick-off instead of a word for its state.
        return kickoffText(event);
      case 'finished':
        return t('discovery.live.badgeFinished');
    }
  };
  return (
    <span className={styles.liveBadge} data-kind={state.kind} data-tv={isTvDevice || undefined}>
      {text()}
    </span>
  );
}

interface AgendaTimeColumnProps {
  date: number;
  showDay: boolean;
  tvLayout?: boolean;
  /** Shown in place of the time. */
  replacement?: ReactNode;
}

/**
 * `replacement` takes the place of the clock time only; the day above it still follows `showDay`.
 */
export function AgendaTimeColumn({ date, showDay, tvLayout = false, replacement }: AgendaTimeColumnProps) {
  const { formatDateLocalized } = useFormats();
  // A weekday and day number can't recur within 27 days, as even the shortest month has 28. An
  // event 10 days ahead reads like "Thu 23", one 40 days ahead like "23 Oct". Past dates give a
  // negative difference and so use the short form.
  const day = date - Date.now() < NEAR_MS ? 'EEE d' : 'd MMM';
  return (
    <span className={styles.time} data-tv={tvLayout || undefined}>
      {showDay && <small>{formatDateLocalized(day, new Date(date))}</small>}
      {replacement ?? formatClock(date)}
    </span>
  );
}

/**
 * Only the width is scaled here. The glyph is a percentage of the badge, so it follows by itself:
 * a size of 46 gives about 22.
 */
export const RoundIconBadge = ({
  icon,
  size,
  active = false,
}: {
  icon: Glyph;
  size: number;
  active?: boolean;
}) => (
  <span className={styles.round} data-active={active || undefined} style={{ width: tvScaled(size) }}>
    <AppIcon glyph={icon} size="48%" />
  </span>
);

/**
 * Shared with `calendarItemStatus`, which colours expected titles and appearances. Both this and
 * `KIND_GLYPHS` are indexed by an item's kind, so a new kind needs an entry in each.
 */
export const KIND_COLOURS = { episode: '#b794f6', movie: '#ffd166', star: '#b4b8d5' };
const KIND_GLYPHS = { episode: 'series', movie: 'film', star: 'star' } as const;

/**
 * The width is 38 in the large form and 26 otherwise, and the glyph takes 60% of it.
 */
export const CalendarKindBadge = ({ kind, large = false }: { kind: AgendaVodKind; large?: boolean }) => (
  <span className={styles.kind} style={{ color: KIND_COLOURS[kind], width: tvScaled(large ? 38 : 26) }}>
    <AppIcon glyph={KIND_GLYPHS[kind]} size="60%" />
  </span>
);

/** Marks the chosen channel of a list. */
export const SelectionRing = ({ selected, size }: { selected: boolean; size: number }) => (
  <i className={styles.ring} data-selected={selected || undefined} style={{ width: tvScaled(size) }} />
);

/** `progress` is between 0 and 1; null leaves the track empty. */
export const LiveProgressBar = ({ progress, height }: { progress: number | null; height: number }) => (
  <span className={styles.progress} style={{ height: tvScaled(height) }}>
    <i style={{ width: `${(progress ?? 0) * 100}%` }} />
  </span>
);
