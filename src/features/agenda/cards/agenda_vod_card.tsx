/*
 * Draws one agenda row for a film, an episode or a star's appearance: an optional time column, the
 * poster, the title above a coloured status line, and a round icon at the end. Title and status
 * wording come from the helpers in `calendar_item_texts.ts`, but a reminder can replace the status
 * here. The poster is a component of its own, which the details pane draws as well, at a larger
 * size.
 */
import { useTranslation } from 'react-i18next';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { CalendarAgendaItem } from '../data/calendar_agenda_item.ts';
import styles from './agenda_card.module.css';
import type { AgendaCardLayout } from './agenda_match_card.tsx';
import { calendarItemStatus, calendarItemTitle } from './calendar_item_texts.ts';
import { SportsImage } from './crests.tsx';
import { AgendaTimeColumn, CalendarKindBadge, RoundIconBadge } from './small_views.tsx';

/**
 * Takes unscaled design units, since `SportsImage` and `tvScaled` apply the television scale. The
 * fallback glyph is half the poster's width, capped at 48: a width of 34 gives 17, a width of 140
 * gives 48.
 */
export const AgendaPoster = ({
  address,
  width,
  height,
  radius,
}: {
  address: string | null;
  width: number;
  height: number;
  radius: number;
}) => (
  <SportsImage
    address={address}
    width={width}
    height={height}
    fit="cover"
    fallback={
      <AppIcon glyph="film" size={tvScaled(Math.min(48, width / 2))} colour="var(--muted-text-colour)" />
    }
    style={{ borderRadius: tvScaled(radius), background: 'var(--veil-8)' }}
  />
);

/** A film, an episode or a star's appearance. */
export function AgendaVodCard({
  item,
  showDay = false,
  tvLayout = false,
  showTimeColumn = true,
}: AgendaCardLayout & { item: CalendarAgendaItem }) {
  const { t } = useTranslation();
  // A reminder replaces the usual status only while the title is unavailable; once it can be
  // watched, the availability text returns. Stars are left out, so their line keeps naming who
  // appears.
  const status =
    item.reminder && !item.available && item.kind !== 'star'
      ? { text: t('discovery.agenda.reminder'), colour: 'var(--light-accent-colour)' }
      : calendarItemStatus(t, item);
  const posterSize = tvLayout ? { width: 60, height: 88, radius: 9 } : { width: 34, height: 50, radius: 6 };
  return (
    <div className={styles.card} data-tv={tvLayout || undefined}>
      {showTimeColumn && (
        <AgendaTimeColumn
          date={item.date}
          showDay={showDay}
          tvLayout={tvLayout}
          replacement={<CalendarKindBadge kind={item.kind} large={tvLayout} />}
        />
      )}
      <span className={styles.leading}>
        <AgendaPoster address={item.posterUrl} {...posterSize} />
      </span>
      <span className={styles.texts}>
        <span className={styles.title}>
          <bdi>{calendarItemTitle(t, item)}</bdi>
        </span>
        <span className={styles.subtitle} style={{ color: status.colour, fontWeight: 600 }}>
          {status.text}
        </span>
      </span>
      <RoundIconBadge icon={item.available ? 'play' : 'chevronRight'} size={tvLayout ? 46 : 32} />
    </div>
  );
}
