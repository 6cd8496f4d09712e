/*
 * Turns calendar events into translated texts: dates, countdowns, delays and kinds. Relative texts
 * start from the number of days between `now` and the event's day in `zone`, and dated ones pass
 * through a shared formatter that can add the year. An instance holds its moment fixed, so its
 * texts agree with each other, and a later moment needs a new instance.
 */
import type { TFunction } from 'i18next';
import { daysBetween } from '#core/days.ts';
import { formatDateLocalized } from '#kit/theme/formats.ts';
import { periodText } from '../cards/period_text.ts';
import type { CalendarEvent } from '../data/calendar/calendar_event.ts';
import { type CalendarZone, calendarClock } from '../data/calendar/calendar_zone.ts';
import { hasStarted, isFinished, isLiveNow, isRelease } from '../data/calendar/event_state.ts';
import { eventDay } from '../data/days.ts';

/** Describes events in the viewer's language, on the calendar's clock, as of one moment. */
export class EventLabels {
  constructor(
    private readonly t: TFunction,
    private readonly language: string,
    readonly zone: CalendarZone,
    readonly now: number,
  ) {}

  /**
   * Negative once the event's day has passed, 0 on the day itself and 1 on the day before.
   */
  daysUntilEvent(event: CalendarEvent) {
    return daysBetween(this.now, eventDay(event, this.zone));
  }

  kickoff(event: CalendarEvent) {
    return calendarClock(event.eventDate, this.zone).hour;
  }

  eventDate(event: CalendarEvent, pattern: string) {
    return this.#format(pattern, eventDay(event, this.zone));
  }

  /** Adds the year unless it is this one. */
  shortDate(event: CalendarEvent) {
    return this.#formatWithYear('d MMM', eventDay(event, this.zone));
  }

  /**
   * Takes a day instead of an event, so that it can head a group. A day next to today gets a word;
   * the others get a full date in capitals.
   */
  nextUpDayLabel(day: number) {
    const days = daysBetween(this.now, day);
    if (days === 0) return this.t('nextUpScreen.today');
    if (Math.abs(days) === 1) return this.t(days > 0 ? 'nextUpScreen.tomorrow' : 'nextUpScreen.yesterday');
    // Capitals follow the viewer's language, as Turkish, for one, has its own capital for i.
    return this.#formatWithYear('EEEE d MMMM', day).toLocaleUpperCase(this.language);
  }

  /**
   * The order of the tests matters: ended and in progress have to be ruled out before the days are
   * counted, or a match under way would read as today.
   */
  relativeDayLabel(event: CalendarEvent) {
    const { t, now } = this;
    const days = this.daysUntilEvent(event);
    // A release has no end time to check, so it ends when its day is over.
    if (isRelease(event) ? days < 0 : isFinished(event, now)) return t('eventCard.ended');
    if (!isRelease(event) && hasStarted(event, now)) return t('eventCard.inProgress');
    if (days <= 1) return t(days === 1 ? 'eventCard.tomorrowLabel' : 'eventCard.todayLabel');
    if (days < 7) return t('eventCard.inDays', { count: days });
    // Whole weeks, rounded down: 20 days read as 2 weeks, and 29 as 4.
    if (days < 30) return t('eventCard.inWeeks', { count: Math.floor(days / 7) });
    // A month counts as 30 days, so 45 days read as 1 month.
    return t('eventCard.inMonths', { count: Math.floor(days / 30) });
  }

  /**
   * Past its day a release is said to be due, not ended, since the date is a prediction.
   */
  releaseCountdown(event: CalendarEvent) {
    const days = this.daysUntilEvent(event);
    if (days < 0) return this.t('predictedVod.shouldBeAvailable');
    if (days > 1) return this.t('predictedVod.countdown', { days });
    return this.t(days === 0 ? 'predictedVod.today' : 'predictedVod.tomorrow');
  }

  releaseDelay({ metadata: { delayDays: days, delaySource } }: CalendarEvent) {
    // Tests for null and not for falsy, so a delay of 0 days is still described.
    if (days === null) return null;
    if (delaySource === 'cinema') return this.t('predictedVod.delayBoxOffice', { days });
    return this.t(delaySource === 'streaming' ? 'predictedVod.delayStreaming' : 'predictedVod.delayGeneric', {
      days,
    });
  }

  matchPeriodLabel({ metadata: { matchStatus } }: CalendarEvent) {
    return periodText(this.t, matchStatus);
  }

  eventKindLabel(event: CalendarEvent) {
    const { t } = this;
    switch (event.eventType) {
      case 'match':
        return isLiveNow(event, this.now) ? `● ${t('common.live')}` : t('nextUpScreen.kindMatch');
      case 'movieRelease':
        return t('predictedVod.movie');
      case 'seriesEpisode':
        return t('playerControls.seriesBadge');
      case 'starAppearance':
        // `||` is needed because an empty list of names formats as an empty string, which `??`
        // would keep.
        return `★ ${this.starNames(event) || t('nextUpScreen.kindStar')}`;
      case 'custom':
        return t('nextUpScreen.kindEvent');
    }
  }

  starNames({ starNames }: CalendarEvent) {
    return new Intl.ListFormat(this.language).format(starNames);
  }

  /**
   * For a day in another year, 'd MMM' becomes 'd MMM yyyy'.
   */
  #formatWithYear(pattern: string, day: number) {
    const isThisYear = new Date(day).getFullYear() === new Date(this.now).getFullYear();
    return this.#format(isThisYear ? pattern : `${pattern} yyyy`, day);
  }

  #format(pattern: string, time: number) {
    return formatDateLocalized(this.language, pattern, new Date(time));
  }
}

/**
 * One known team is enough.
 */
export const hasTeams = ({ metadata }: CalendarEvent) =>
  metadata.homeTeam !== null || metadata.awayTeam !== null;
