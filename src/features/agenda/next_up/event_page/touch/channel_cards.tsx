/*
 * Shows which broadcasters carry an event and which of them the playlist has. Each match pairs a
 * broadcaster's name with a playlist channel, if one was found, and the channel's presence decides
 * icon, caption and count. Nothing is opened here: a tap passes the match to `onOpen`, and the
 * parent answers through `isOpening` or `openingName`.
 */
import { useTranslation } from 'react-i18next';
import { useCatalogue } from '#features/catalogue';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { SportsImage } from '../../../cards/crests.tsx';
import { CountBadge, SectionTitle } from '../event_cards.tsx';
import styles from '../event_page.module.css';
import type { BroadcastChannelMatch } from './use_broadcast_channels.ts';

/**
 * `isOpening` belongs to this one match, not to the page.
 */
interface ChannelProps {
  match: BroadcastChannelMatch;
  isOpening: boolean;
  onOpen: (match: BroadcastChannelMatch) => void;
}

/** The playlist's name for the channel, with what is on now. */
function useChannelCaption({ channel }: BroadcastChannelMatch) {
  const { t } = useTranslation();
  // Selects just the title of the current programme. Without a channel there is no stream to ask
  // about, and the selector gives up early.
  const title = useNotifier(
    useCatalogue().liveTv,
    (live) => channel && live.currentProgrammeFor(channel.streamId)?.title,
  );
  // Stays empty without a channel, which lets the row's `??` fall back to its search texts.
  const name = channel && channelDisplayName(channel);
  // A title implies a channel, so `name` is set whenever the two are joined.
  return title ? `${name}  ·  ${t('matchDetail.nowOnAir', { title })}` : name;
}

/**
 * The large button for one match. Its icon has an order of precedence: the spinner while opening,
 * then the live mark, then the play glyph.
 */
export function NowOnAirCard({ match, isLive, isOpening, onOpen }: ChannelProps & { isLive: boolean }) {
  const { t } = useTranslation();
  const caption = useChannelCaption(match);
  return (
    <section className={styles.onAir}>
      <button type="button" aria-busy={isOpening} onClick={() => onOpen(match)}>
        {isOpening ? <Spinner size={20} stroke={2.2} /> : isLive ? <i /> : <AppIcon glyph="play" size={26} />}
        <span>{t('matchDetail.watchOn', { channel: match.name })}</span>
      </button>
      <p>{caption}</p>
    </section>
  );
}

/**
 * Lists the broadcasters under a heading with a count. Names have to be unique, since they serve
 * as row keys and also decide which row shows the spinner.
 */
export function WhereToWatchPanel({
  matches,
  isSearching,
  openingName,
  onOpen,
}: Pick<ChannelProps, 'onOpen'> & {
  matches: readonly BroadcastChannelMatch[];
  isSearching: boolean;
  openingName: string | null;
}) {
  const { t } = useTranslation();
  // With three broadcasters of which one has a channel, the badge gets 1 available out of 3. It is
  // held back during the search, when the number could still rise, and turns grey at 0.
  const available = matches.filter(({ channel }) => channel).length;
  return (
    <section>
      <SectionTitle glyph="whereToWatch" text={t('channelHero.whereToWatch')} colour="#00d9ff">
        {matches.length > 0 && !isSearching && (
          <CountBadge
            text={t('channelHero.availableCount', { available, total: matches.length })}
            colour={available > 0 ? 'var(--good-colour)' : undefined}
          />
        )}
      </SectionTitle>
      {matches.length === 0 ? (
        <p className={styles.note}>
          <AppIcon glyph="time" size={16} />
          {t('channelHero.broadcastNotAnnounced')}
        </p>
      ) : (
        <div className={styles.card}>
          {matches.map((match) => (
            <ChannelRow
              key={match.name}
              match={match}
              isSearching={isSearching}
              isOpening={openingName === match.name}
              onOpen={onOpen}
            />
          ))}
        </div>
      )}
    </section>
  );
}

/**
 * Stays a working button without a channel too, because the parent's handler decides whether such
 * a tap gets a message.
 */
function ChannelRow({ match, isSearching, isOpening, onOpen }: ChannelProps & { isSearching: boolean }) {
  const { t } = useTranslation();
  const caption = useChannelCaption(match);
  // A channel takes precedence over the search, so a row that is already matched can be played
  // while others are still being looked for.
  const state = match.channel ? 'matched' : isSearching ? 'searching' : 'missing';
  // Without a logo the tile shows the name's first character. Spreading the string splits it by
  // code point, so a character made of two code units is not cut in half.
  return (
    <button type="button" className={styles.row} data-state={state} onClick={() => onOpen(match)}>
      <span className={styles.tile} aria-hidden>
        <SportsImage address={match.channel?.logo} width={30} fallback={[...match.name][0]} />
      </span>
      <span className={styles.rowTexts}>
        <b>{match.name}</b>
        <small>
          {caption ?? t(isSearching ? 'matchDetail.searchingPlaylist' : 'matchDetail.notInPlaylist')}
        </small>
      </span>
      {isOpening || state === 'searching' ? (
        <Spinner size={16} stroke={2} />
      ) : match.channel ? (
        <span className={styles.play}>
          <AppIcon glyph="play" size={22} />
        </span>
      ) : (
        <AppIcon glyph="notInPlaylist" size={18} />
      )}
    </button>
  );
}
