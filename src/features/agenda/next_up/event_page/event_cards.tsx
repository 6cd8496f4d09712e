/*
 * Holds the sections that make up an event's page, along with the heading and badge they share.
 * They draw what the event carries and leave out rows with nothing to show. The reminder card is
 * the one that writes: it sends the chosen lead time to the calendar and shows it as selected
 * until the answer arrives.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { formatDuration } from '#kit/theme/formats.ts';
import { useAgenda } from '../../agenda_services.ts';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import { isRelease } from '../../data/calendar/event_state.ts';
import { capitalizeFirst } from '../../data/sports_names.ts';
import { useEventLabels } from '../use_event_labels.ts';
import styles from './event_page.module.css';

/**
 * Also the order of the buttons. An event whose `notifyBefore` is not listed here shows none of
 * them as pressed.
 */
const LEAD_TIMES_MINUTES = [15, 30, 60, 120];

/** Sized in em, so that the television's page can use it too. `children` follow the text. */
export const SectionTitle = ({
  glyph,
  text,
  colour,
  children,
}: {
  glyph: Glyph;
  text: string;
  colour: string;
  children?: ReactNode;
}) => (
  <header className={styles.sectionTitle} style={{ color: colour }}>
    <AppIcon glyph={glyph} size="1.5em" />
    <h3>{text}</h3>
    {children}
  </header>
);

/** A small pill in the given colour, or in grey. */
export const CountBadge = ({ text, colour }: { text: string; colour?: string | undefined }) => (
  <span className={styles.badge} style={{ color: colour }}>
    {text}
  </span>
);

/**
 * Shows the day, then a single row for the place or the competition. The league stands in when
 * there is no venue, and the city appears only beneath a venue.
 */
export function MatchDetailsCard({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const { venue, city, league } = event.metadata;
  return (
    <section>
      <SectionTitle glyph="facts" text={t('matchDetail.details')} colour="var(--secondary-text-colour)" />
      <div className={styles.card}>
        <DetailRow
          glyph="date"
          title={capitalizeFirst(labels.eventDate(event, 'EEEE d MMMM'))}
          subtitle={isRelease(event) ? null : labels.kickoff(event)}
        />
        {venue ? (
          <DetailRow glyph="venue" title={venue} subtitle={city} />
        ) : (
          league && <DetailRow glyph="competition" title={league} />
        )}
      </div>
    </section>
  );
}

/**
 * A null, missing or empty subtitle leaves the title alone on its row.
 */
const DetailRow = ({ glyph, title, subtitle }: { glyph: Glyph; title: string; subtitle?: string | null }) => (
  <div className={styles.row}>
    <span className={styles.tile}>
      <AppIcon glyph={glyph} size={18} />
    </span>
    <span className={styles.rowTexts}>
      <b>{title}</b>
      {subtitle && <small>{subtitle}</small>}
    </span>
  </div>
);

/**
 * Offers the lead times as a group of buttons of which at most one is pressed.
 */
export function RemindMeCard({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const { calendar } = useAgenda();
  const screen = useScreen();
  // The lead time being saved, or null when no save is running. While set, it takes the place of
  // the event's own value in `aria-pressed`.
  const [requested, setRequested] = useState<number | null>(null);

  async function selectLeadTime(minutes: number) {
    // Ignores further taps until the running save ends, so two changes cannot overlap.
    if (requested !== null) return;
    // Set before the wait, so the tapped button looks pressed at once.
    setRequested(minutes);
    // The calendar reports a failure through its result, and the viewer is told by a toast.
    if (!(await calendar.changeNotifyBefore(event.id, minutes)))
      showErrorToast(screen, t('discovery.agenda.reminderFailed'));
    // Hands the selection back to `event.notifyBefore`. After a failure that is still the old
    // value, so the former button is pressed again.
    setRequested(null);
  }

  return (
    <section className={`${styles.card} ${styles.remind}`}>
      <AppIcon glyph="reminderOff" size={18} />
      <h3>{t('matchDetail.remindMe')}</h3>
      <div>
        {LEAD_TIMES_MINUTES.map((minutes) => (
          <button
            key={minutes}
            type="button"
            aria-pressed={minutes === (requested ?? event.notifyBefore)}
            onClick={() => selectLeadTime(minutes)}
          >
            {formatDuration(t, minutes)}
          </button>
        ))}
      </div>
    </section>
  );
}

/**
 * Lists the favourite players concerned by the event. The key joins player and team, so namesakes
 * in two teams stay apart, and a player without a name shows as a question mark.
 */
export function YourPlayers({ event: { metadata } }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  // Avoids a heading with nothing under it. It follows the hook, since hooks have to run in the
  // same order on each render.
  if (metadata.favoritePlayers.length === 0) return null;
  return (
    <section>
      <SectionTitle glyph="star" text={t('matchDetail.yourPlayers')} colour="var(--gold-colour)" />
      <div className={styles.players}>
        {metadata.favoritePlayers.map(({ playerName, playerTeamName }) => (
          <span key={`${playerName}/${playerTeamName}`}>
            <AppIcon glyph="person" size="1.2em" colour="var(--gold-colour)" />
            {playerName ?? '?'}
            {playerTeamName && <small>{playerTeamName}</small>}
          </span>
        ))}
      </div>
    </section>
  );
}
