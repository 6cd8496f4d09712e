/*
 * Splits the given events into a strip of live cards and a list of the rest, after matching them
 * with the channels of the playlist. A live card tries to play its event and falls back to the
 * detail page, while a row of the list goes straight to that page. Either part disappears when it
 * has no events, so without events nothing is drawn. The texts for competition and sport come from
 * the helpers that the answer panel uses too.
 */
import { useTranslation } from 'react-i18next';
import {
  CrestPair,
  EventCrest,
  entryOfEvent,
  isDaytime,
  kickoffText,
  LiveProgressBar,
  liveMinute,
  liveProgress,
  localizedText,
  type MatchedEvent,
  matchTitle,
  openMatchDetailPage,
  primaryChannel,
  type SportsEvent,
  SportsImage,
  scoreText,
  shortTeamName,
  useCanRemind,
  useChannelMatcher,
  useCrests,
  useEventPlayback,
} from '#features/agenda';
import { LivePulseDot } from '#kit/painters/live_pulse_dot.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { type ScreenContext, useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { useSearch } from '../../search_services.ts';
import { SearchSection, Strip } from '../touch/search_section.tsx';
import { competitionOf, matchLine, sportLine } from './event_texts.ts';
import styles from './live_tonight.module.css';

/**
 * Gives back nothing and does not wait for the page, so it can stand as the last resort behind a
 * failed attempt to play.
 */
const openSearchEventPage = (screen: ScreenContext, event: SportsEvent) =>
  void openMatchDetailPage(screen, { entry: entryOfEvent(event) });

/** The matches that the playlist shows now and later today. */
export function LiveTonightSection({ events }: { events: readonly SportsEvent[] }) {
  const { t } = useTranslation();
  const { destinations } = useSearch();
  const matcher = useChannelMatcher();
  // Matching comes before the split, because the cards and rows of both parts read the channel
  // from the matched event.
  const matched = events.map((event) => matcher.withChannelMatches(event));
  const live = matched.filter(({ status }) => status === 'live');
  // The exact opposite of the filter above: each event lands in one of the two parts, in the order
  // in which it came. Any status but "live" goes here. By day the heading says today instead of
  // tonight.
  const tonight = matched.filter(({ status }) => status !== 'live');
  return (
    <>
      {live.length > 0 && (
        <SearchSection
          leading={<LivePulseDot size={8} />}
          title={t('discovery.live.nowLive')}
          note={`· ${t('discovery.live.onYourPlaylist')}`}
          action={{ label: t('explorer.seeAll'), onTap: () => destinations.open('explorer') }}
        >
          <Strip>
            {live.map((event) => (
              <LiveEventCard key={event.id} event={event} />
            ))}
          </Strip>
        </SearchSection>
      )}
      {tonight.length > 0 && (
        <section className={styles.tonight}>
          <h2>{t(isDaytime(Date.now()) ? 'discovery.agenda.bucket.today' : 'discovery.explorer.tonight')}</h2>
          {tonight.map((event) => (
            <TonightEventRow key={event.id} event={event} />
          ))}
        </section>
      )}
    </>
  );
}

/**
 * Draws two kinds of event. A match has crests, a score and a line about its channel; anything
 * else has its title and a note that it was found in the guide. The progress bar needs no check
 * for a live status, as the section passes only live events here.
 */
function LiveEventCard({ event }: { event: MatchedEvent }) {
  const { t, i18n } = useTranslation();
  const screen = useScreen();
  const { watchEvent } = useEventPlayback();
  // Both sides must have a name, and an empty one counts as missing. An event with one side only,
  // such as a home team without an opponent, is drawn by its title. This also chooses the first
  // line: a match names its competition and round, other events begin with the sport.
  const isMatch = !!event.home && !!event.away;
  // Asked for every event, although only matches show it, since a hook may not depend on a
  // condition.
  const logo = useCrests().competitionLogoUrl(event);
  // Only null gives the pill without a minute. Minute 0 is a real value and is shown, which a
  // plain test for truth would lose.
  const minute = liveMinute(event);
  const channel = primaryChannel(event);
  // Called just for matches, where both names exist. The compiler cannot conclude that from
  // isMatch, hence the empty text as a fallback.
  const team = (side: 'home' | 'away') => (
    <div className={styles.team}>
      <EventCrest event={event} side={side} size={46} />
      <span dir="auto">{shortTeamName(event[side] ?? '')}</span>
    </div>
  );
  return (
    <PressableSurface cornerRadius={18} onTap={() => watchEvent(event) || openSearchEventPage(screen, event)}>
      {() => (
        <div className={styles.card} data-sport={event.sport}>
          <div className={styles.line}>
            {isMatch && logo && <SportsImage address={logo} width={16} />}
            <span>{(isMatch ? matchLine : sportLine)(t, event, i18n.language)}</span>
            <b className={styles.livePill}>
              {minute === null
                ? t('discovery.search.livePill')
                : t('discovery.search.livePillMinute', { minute })}
            </b>
          </div>
          {isMatch ? (
            <>
              <div className={styles.teams}>
                {team('home')}
                <strong>{scoreText(event)}</strong>
                {team('away')}
              </div>
              <div className={styles.line}>
                {channel && (
                  <b className={styles.channel}>
                    <AppIcon glyph="play" size={16} />
                    {channel.name}
                  </b>
                )}
                <span>{t(channel ? 'discovery.search.channelOfPlaylist' : 'discovery.live.toConfirm')}</span>
              </div>
            </>
          ) : (
            <>
              <h3>{event.title}</h3>
              <div className={styles.line}>
                <span>
                  {formatLine([
                    t('discovery.search.spottedInGuide'),
                    localizedText(event, i18n.language, 'detail'),
                  ])}
                </span>
              </div>
            </>
          )}
          {event.progress !== null && (
            <div className={styles.progress}>
              <LiveProgressBar progress={liveProgress(event, Date.now())} height={3} />
            </div>
          )}
        </div>
      )}
    </PressableSurface>
  );
}

function TonightEventRow({ event }: { event: MatchedEvent }) {
  const { t, i18n } = useTranslation();
  const screen = useScreen();
  // Unlike the live cards, this does not fall back to the sport: without a competition and a
  // channel the small line is left out.
  const subtitle = formatLine([competitionOf(event, i18n.language), primaryChannel(event)?.name]);
  // Decides on the bell, which is a mere sign with a tip. It has no action of its own, so a tap on
  // it counts for the row and opens the detail page.
  const canRemind = useCanRemind(event);
  return (
    <PressableSurface cornerRadius={12} onTap={() => openSearchEventPage(screen, event)}>
      {() => (
        <div className={styles.row}>
          <time>{kickoffText(event)}</time>
          {event.home && event.away && <CrestPair event={event} size={24} gap={-4} />}
          <div>
            <p dir="auto">{matchTitle(event)}</p>
            {subtitle && <small>{subtitle}</small>}
          </div>
          {canRemind && (
            <span className={styles.bell} data-tip={t('discovery.match.remindMe')}>
              <AppIcon glyph="reminderOff" size={17} />
            </span>
          )}
        </div>
      )}
    </PressableSurface>
  );
}
