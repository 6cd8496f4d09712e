/*
 * Draws the cards of the tonight rail: a match, an episode, a text for when nothing is on, and a
 * way into the agenda. Each card prepares its own artwork, pill, title and line and hands them to
 * one shared frame, which arranges them on a shelf card. The cards hold no state of their own: the
 * time, the busy flag, the callbacks and the focus node come from the caller.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import {
  ChannelLogoBox,
  CrestPair,
  canWatchNow,
  channelStatusText,
  type EventChannel,
  EventCrest,
  kickoffText,
  liveMinute,
  matchTitle,
  primaryChannel,
  type SportsEvent,
  scoreText,
  showChannelChooser,
  sportIcon,
  type TonightEpisode,
  teamsDirection,
  useMatchedEvent,
} from '#features/agenda';
import { JoinedFacts } from '#features/live';
import { useMetadata, useShownTitle } from '#features/metadata';
import { useDiscoveryLayout } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { PitchPainter } from '#kit/painters/painters.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { PulsingLiveDot } from '../rails/live_indicators.tsx';
import { ShelfCard } from '../rails/shelf.tsx';
import { compactTeamsLine, competitionName, teamColours, timeUntilText } from './event_rules.ts';
import styles from './tonight_cards.module.css';

interface TonightCardFrameProps {
  tone: 'live' | 'later' | 'episode' | 'quiet' | 'agenda';
  artwork: ReactNode;
  pill: ReactNode;
  corner?: ReactNode;
  title: string;
  line: ReactNode;
  /**
   * Undefined for the quiet card and for an episode without a TMDB id, which have no action to
   * offer.
   */
  onTap?: (() => void) | undefined;
  focusNode: FocusNode;
}

/**
 * What is not named here, onTap and focusNode, goes on to ShelfCard unchanged. The tone affects
 * nothing but the data-tone attribute. The title takes its direction from its own text, since
 * names may be in another script than the interface.
 */
const TonightCardFrame = ({ tone, artwork, pill, corner, title, line, ...card }: TonightCardFrameProps) => (
  <ShelfCard {...card} className={styles.card} data-tone={tone}>
    <div className={styles.artwork}>
      {artwork}
      <header>
        <span className={styles.pill}>{pill}</span>
        {corner && <span className={styles.corner}>{corner}</span>}
      </header>
    </div>
    <h3 dir="auto">{title}</h3>
    <p>{line}</p>
  </ShelfCard>
);

interface TonightEventCardProps {
  /**
   * Keeps the members of the union that carry an event, so item.event needs no check.
   */
  item: Extract<TonightEpisode, { event: SportsEvent }>;
  now: number;
  onPlayChannel: (channel: EventChannel) => void;
  onOpen: () => void;
  focusNode: FocusNode;
}

export function TonightEventCard({ item, now, onPlayChannel, onOpen, focusNode }: TonightEventCardProps) {
  const { t, i18n } = useTranslation();
  const screen = useScreen();
  const isTv = useDiscoveryLayout() === 'tv';
  // From here on the card reads this event. The item itself only supplies a start time when the
  // event has none.
  const event = useMatchedEvent(item.event);
  const primary = primaryChannel(event);
  const isLive = event.status === 'live';
  const minute = liveMinute(event);
  const competition = competitionName(t, i18n.language, event);
  const liveLabel =
    minute === null ? t('discovery.live.badgeLive') : t('discovery.live.badgeLiveMinute', { minute });
  // A score takes the corner, and without one the time until the start stands there. If that is
  // null or undefined too, a television shows the name of the primary channel instead. The score
  // and the emblem both take their direction from teamsDirection, so that they run the same way.
  const score = scoreText(event);
  const corner = score ? (
    <bdi dir={teamsDirection(event)}>{score}</bdi>
  ) : (
    timeUntilText(t, event.startsAt ?? item.startsAt, now)
  );
  // The tag for a guessed channel goes before the competition. A live match with a channel that is
  // not guessed gets no note.
  const note = event.watch.isGuess ? t('discovery.live.probableTag') : !isLive && competition;
  // Keeps the competition from appearing twice. Before the start, a match with a certain channel
  // has the kick-off time in the pill and the competition beside the channel name below. With a
  // guessed channel, or none, the competition moves up beside the kick-off time.
  const isCompetitionBelow = !!primary && note === competition;

  // The order matters: a match that cannot be watched now opens its details even if its channel is
  // known. Once it can be watched, the primary channel plays at once, and without one the viewer
  // chooses from the event's channels.
  const open = () => {
    if (!canWatchNow(event)) onOpen();
    else if (primary) onPlayChannel(primary);
    else void showChannelChooser(screen, event.watch.channels, onPlayChannel);
  };
  return (
    <TonightCardFrame
      tone={isLive ? 'live' : 'later'}
      artwork={
        <div className={styles.emblem} dir={teamsDirection(event)} style={teamColours(event)}>
          <MatchEmblem event={event} isTv={isTv} />
        </div>
      }
      pill={
        <>
          {isLive && <PulsingLiveDot />}
          <span dir="auto">
            {isLive ? liveLabel : formatLine([kickoffText(event), !isCompetitionBelow && competition])}
          </span>
        </>
      }
      corner={corner ?? (isTv && primary?.name)}
      title={matchTitle(event)}
      line={
        <>
          {primary ? (
            <ChannelLogoBox streamId={primary.streamId} width={22} height={15} />
          ) : (
            <AppIcon glyph="noChannel" size="1.1em" colour="var(--muted-text-colour)" />
          )}
          <JoinedFacts facts={primary ? [primary.name, note] : [channelStatusText(t, event)]} />
        </>
      }
      onTap={open}
      focusNode={focusNode}
    />
  );
}

/**
 * Without both teams there is no pair to draw, so the icon of the sport stands in. The television
 * variant returns a fragment, whose parts become children of the emblem element and so follow its
 * direction.
 */
function MatchEmblem({ event, isTv }: { event: SportsEvent; isTv: boolean }) {
  if (!event.home || !event.away) return <AppIcon glyph={sportIcon(event.sport)} size="2.8em" />;
  if (!isTv) return <CrestPair event={event} size={46} gap={8} />;
  return (
    <>
      <EventCrest event={event} side="home" size={54} />
      <b>{compactTeamsLine([event.home, event.away])}</b>
      <EventCrest event={event} side="away" size={54} />
    </>
  );
}

interface TonightEpisodeCardProps {
  item: Extract<TonightEpisode, { kind: 'episode' }>;
  isBusy: boolean;
  onOpen: () => void;
  focusNode: FocusNode;
}

/**
 * An item without a TMDB id gets no tap action, in line with playTonightEpisode, which ignores
 * such items.
 */
export function TonightEpisodeCard({ item, isBusy, onOpen, focusNode }: TonightEpisodeCardProps) {
  const { t } = useTranslation();
  const { artworkUrls } = useMetadata();
  const { seasonNumber: season, episodeNumber: episode } = item;
  const name = item.seriesName ?? item.title ?? '';
  // Only the picture uses this title. The text on the card is made from the item's own name.
  const shown = useShownTitle(
    {
      kind: 'series',
      tmdbId: item.tmdbId,
      title: name,
      posterUrl: artworkUrls.tmdb(item.posterPath, 'w500'),
    },
    { isWide: true },
  );
  // Compared with null because season 0 is a real number, used for specials, and a plain truth
  // test would drop it. If either number is missing, the label is false and the name stands
  // without it.
  const label =
    season !== null && episode !== null && t('discovery.explorer.episodeLabel', { season, episode });
  return (
    <TonightCardFrame
      tone="episode"
      artwork={<TitlePicture title={shown} frame="wide" isNamed />}
      pill={<span>{t('discovery.explorer.newEpisode')}</span>}
      corner={isBusy && <Spinner size={18} label={t('common.loading')} />}
      title={formatLine([name, label])}
      line={
        <bdi>
          {t(`discovery.explorer.${item.isAvailableInPlaylist ? 'inPlaylistDot' : 'notYetInPlaylist'}`)}
        </bdi>
      }
      onTap={item.tmdbId ? onOpen : undefined}
      focusNode={focusNode}
    />
  );
}

/**
 * The words for the badge and for the text, which become parts of translation keys. For example,
 * live_unavailable leads to quietLiveBadge, quietUnavailableTitle and quietUnavailableSub.
 */
const QUIET_TEXTS = new Map<
  string | null,
  readonly ['Break' | 'Live', 'Break' | 'Unsupported' | 'Unavailable']
>([
  ['international_break', ['Break', 'Break']],
  ['unsupported_playlist', ['Live', 'Unsupported']],
  ['live_unavailable', ['Live', 'Unavailable']],
]);

export function TonightQuietCard({
  reason,
  isDay,
  focusNode,
}: {
  reason: string | null;
  isDay: boolean;
  focusNode: FocusNode;
}) {
  const { t } = useTranslation();
  // Null and reasons that are not in the map end up here. The badge is then quietCalmBadge, with
  // quietDayTitle by day and quietCalmTitle otherwise.
  const [badge, text] = QUIET_TEXTS.get(reason) ?? (['Calm', isDay ? 'Day' : 'Calm'] as const);
  return (
    <TonightCardFrame
      tone="quiet"
      artwork={<PitchPainter stripeWidth={20} circleRadius={18} />}
      pill={<span>{t(`discovery.explorer.quiet${badge}Badge`)}</span>}
      title={t(`discovery.explorer.quiet${text}Title`)}
      line={t(`discovery.explorer.quiet${text}Sub`)}
      focusNode={focusNode}
    />
  );
}

export function TonightAgendaCard({ onOpen, focusNode }: { onOpen: () => void; focusNode: FocusNode }) {
  const { t } = useTranslation();
  return (
    <TonightCardFrame
      tone="agenda"
      artwork={
        <div className={styles.emblem}>
          <AppIcon glyph="calendar" size="2.6em" />
        </div>
      }
      pill={<span>{t('discovery.explorer.agendaBadge')}</span>}
      title={t('discovery.explorer.agendaTitle')}
      line={t('discovery.explorer.agendaSub')}
      onTap={onOpen}
      focusNode={focusNode}
    />
  );
}
