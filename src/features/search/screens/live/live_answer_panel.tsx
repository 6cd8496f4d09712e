/*
 * Shows the live part of a search answer as up to four blocks: events, channels, next matches and
 * an offer to follow a team. The answer comes in ready made, and the panel adds the channels of
 * the playlist to each event before a card or row gets it. Cards and channel rows lead to
 * playback, while the rows for next matches are plain text. Televisions get more event cards but
 * simpler ones, without play icons or channel logos.
 */
import { useTranslation } from 'react-i18next';
import {
  canWatchNow,
  channelStatusText,
  entryOfEvent,
  kickoffText,
  LiveBadge,
  LiveProgressBar,
  liveProgress,
  type MatchedEvent,
  matchTitle,
  openFollowPicker,
  openMatchDetailPage,
  primaryChannel,
  scoreText,
  teamsDirection,
  useAgenda,
  useChannelMatcher,
  useEventPlayback,
} from '#features/agenda';
import { ChannelLogo, useCatalogue } from '#features/catalogue';
import { liveChannelLogo } from '#features/live';
import { PressableChip } from '#kit/pressable/pressable_chip.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useSearch } from '../../search_services.ts';
import type { LiveAnswer, LiveAnswerChannel } from '../../services/smart_search_answer.ts';
import { usePlayChannel } from '../search_hooks.ts';
import { SearchSection } from '../touch/search_section.tsx';
import { matchLine } from './event_texts.ts';
import styles from './live_answer.module.css';

/** What is live for a query, and for a team also its next matches and an offer to follow it. */
export function LiveAnswerPanel({ answer, query }: { answer: LiveAnswer; query: string }) {
  const { t } = useTranslation();
  const screen = useScreen();
  const { discovery } = useAgenda();
  const matcher = useChannelMatcher();
  const { isTvDevice } = useSearch().device;
  // The intent decides more than the heading: next matches and the offer to follow need "team",
  // and "empty" changes the title of the events from the query to what is live now. A block
  // without entries leaves out its heading too. The offer does not depend on next matches, but on
  // the backend having the follows endpoint.
  const { intent, events, next, channels } = answer;
  return (
    <>
      {events.length > 0 && (
        <SearchSection
          title={t(intent === 'empty' ? 'discovery.live.nowLive' : 'discovery.live.liveForQuery')}
          note={`· ${t('discovery.live.onYourPlaylist')}`}
        >
          {events.slice(0, isTvDevice ? 4 : 3).map((event) => (
            <LiveAnswerCard key={event.id} event={matcher.withChannelMatches(event)} />
          ))}
        </SearchSection>
      )}
      {channels.length > 0 && (
        <SearchSection title={t('discovery.live.channelsNow')}>
          {channels.map((channel) => (
            <ChannelNowNextRow key={channel.streamId} channel={channel} />
          ))}
        </SearchSection>
      )}
      {intent === 'team' && next.length > 0 && (
        <SearchSection title={t('discovery.live.nextMatches')}>
          {next.slice(0, 3).map((event) => (
            <NextMatchRow key={event.id} event={matcher.withChannelMatches(event)} />
          ))}
        </SearchSection>
      )}
      {intent === 'team' && discovery.isEndpointAvailable('follows') && (
        <div className={styles.follow}>
          <PressableChip
            icon="add"
            label={t('discovery.live.followTeam', { name: query })}
            onTap={() => void openFollowPicker(screen, query)}
          />
        </div>
      )}
    </>
  );
}

/**
 * A tap tries playback first. When watchEvent returns something falsy, the detail page of the
 * match opens instead, so a tap has an effect even for an event that cannot be played.
 */
function LiveAnswerCard({ event }: { event: MatchedEvent }) {
  const { t, i18n } = useTranslation();
  const screen = useScreen();
  const { isTvDevice } = useSearch().device;
  const { watchEvent } = useEventPlayback();
  // Turned into undefined where it becomes data-live: React would write false as the text "false",
  // and a style that asks for the bare attribute would then match events that are not live. It
  // also guards the progress bar, as events of other states can reach this card.
  const isLive = event.status === 'live';
  const isInPlaylist = event.watch.kind === 'inPlaylist';
  // Read together with hasChannel for the end of the last line. Watchable with a known channel
  // shows the play icon, except on televisions. Watchable without one shows the word for choosing,
  // on televisions too. An event that cannot be watched shows neither.
  const canWatch = canWatchNow(event);
  const hasChannel = primaryChannel(event) !== null;
  return (
    <PressableSurface
      shape="list"
      showRing
      cornerRadius={18}
      onTap={() => watchEvent(event) || void openMatchDetailPage(screen, { entry: entryOfEvent(event) })}
    >
      {() => (
        <div className={styles.card} data-live={isLive || undefined}>
          <div className={styles.line}>
            <small>{matchLine(t, event, i18n.language)}</small>
            <LiveBadge event={event} />
          </div>
          <div className={styles.line}>
            <h3>{matchTitle(event)}</h3>
            <strong dir={teamsDirection(event)}>{scoreText(event)}</strong>
          </div>
          {isLive && event.progress !== null && (
            <LiveProgressBar progress={liveProgress(event, Date.now())} height={3} />
          )}
          <div className={styles.line}>
            <AppIcon
              glyph={isInPlaylist ? 'liveTv' : 'unknown'}
              size="1.1em"
              colour={isInPlaylist ? 'var(--good-colour)' : '#ffffff61'}
            />
            <small>{channelStatusText(t, event)}</small>
            {canWatch && hasChannel && !isTvDevice && <AppIcon glyph="play" size={28} />}
            {canWatch && !hasChannel && <b className={styles.choose}>{t('discovery.live.choose')}</b>}
          </div>
        </div>
      )}
    </PressableSurface>
  );
}

/**
 * The whole row is the button. What is on now and what comes next are separate lines, and each is
 * left out when its title is missing.
 */
function ChannelNowNextRow({ channel }: { channel: LiveAnswerChannel }) {
  const { t } = useTranslation();
  const { isTvDevice } = useSearch().device;
  const playChannel = usePlayChannel();
  const { name, streamId, nowTitle, nextTitle } = channel;
  // Televisions show an icon in place of the logo, yet the logo is read there as well, because
  // React needs the same hooks in each render. Reading it through the notifier lets the row follow
  // the live TV store, from which the logo comes.
  const logo = useNotifier(useCatalogue().liveTv, (liveTv) => liveChannelLogo(liveTv, streamId));
  return (
    <PressableSurface shape="list" showRing cornerRadius={14} onTap={() => playChannel({ name, streamId })}>
      {() => (
        <div className={styles.row}>
          {isTvDevice ? (
            <AppIcon glyph="liveTv" size="1.6em" colour="var(--veil-70)" />
          ) : (
            <ChannelLogo channel={{ name, logo }} width={52} height={34} className={styles.logo} />
          )}
          <div>
            <b dir="auto">{name}</b>
            {nowTitle && <small>{t('discovery.live.channelNow', { title: nowTitle })}</small>}
            {nextTitle && <small data-dim>{t('discovery.live.channelNext', { title: nextTitle })}</small>}
          </div>
          {!isTvDevice && <AppIcon glyph="play" size={28} />}
        </div>
      )}
    </PressableSurface>
  );
}

/**
 * Has no tap action, unlike the other rows of this panel.
 */
function NextMatchRow({ event }: { event: MatchedEvent }) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  // A start of null leaves out the date, while the kickoff text is asked for in any case. The
  // status of the channel appears once the watch kind is something other than "unannounced", so a
  // match without an announced channel has no line about it.
  const { startsAt, competitionLabel, watch } = event;
  return (
    <div className={styles.row}>
      <time>
        {startsAt !== null && formatDateLocalized('EEE d MMM', new Date(startsAt))}
        <br />
        {kickoffText(event)}
      </time>
      <div>
        <b dir="auto">{matchTitle(event)}</b>
        {competitionLabel && (
          <small data-dim dir="auto">
            {competitionLabel}
          </small>
        )}
        {watch.kind !== 'unannounced' && <small>{channelStatusText(t, event)}</small>}
      </div>
    </div>
  );
}
