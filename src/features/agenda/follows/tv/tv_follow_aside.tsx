/*
 * Describes the focused card of the television follow screen: picture, name, subtitle and, for
 * something followed, its next match. The next match is looked up from the follow of the tile, and
 * its loading, empty and failed states each have their own output. Once an event is known, a
 * separate part shows its title, time and channel.
 */
import { useTranslation } from 'react-i18next';
import { TvLogoBadge } from '#kit/focus/tv_controls.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useMatchedEvent } from '../../agenda_services.ts';
import { SportsImage } from '../../cards/crests.tsx';
import { availabilityLine, sportGradient, tvAgendaDayTimeLabel } from '../../cards/tv/tv_presentation.ts';
import shared from '../../cards/tv/tv_sports.module.css';
import { primaryChannel } from '../../data/channels/where_to_watch.ts';
import { matchTitle, scoreText } from '../../data/event_presentation.ts';
import type { SportsEvent } from '../../data/records.ts';
import type { FollowTileData } from '../follow_tiles.ts';
import { useNextMatch } from '../use_next_match.ts';
import styles from './tv_follow.module.css';

/**
 * Cards and panel share this picture. A photo is cropped to fill its box and a crest is shown
 * whole, and a badge made from the name replaces an image that is missing.
 */
export const TvFollowPicture = ({
  tile: { badgeUrl, isPlayer, name },
  badgeSize,
  photoSize,
}: {
  tile: FollowTileData;
  badgeSize: number;
  photoSize: number;
}) => (
  <SportsImage
    address={badgeUrl}
    width={isPlayer ? photoSize : badgeSize}
    fit={isPlayer ? 'cover' : 'contain'}
    alignment={isPlayer ? '50% 15%' : 'center'}
    fallback={<TvLogoBadge name={name} size={badgeSize} />}
  />
);

/** Describes the focused card of the follow screen. */
export function TvFollowAside({ tile, isFollowed }: { tile: FollowTileData; isFollowed: boolean }) {
  const { t } = useTranslation();
  // Called for unfollowed tiles too, with a null follow, because a hook cannot be skipped. Its
  // result is then ignored, as `isFollowed` is checked first.
  const next = useNextMatch(tile.follow);
  // The picture is keyed by the tile, so moving the focus mounts a new image instead of keeping
  // the state of the previous one. `isFollowed` comes from the caller and decides both the text in
  // the middle and the label at the bottom, so these cannot contradict each other.
  return (
    <aside className={styles.aside}>
      <div
        className={styles.banner}
        data-player={tile.isPlayer || undefined}
        style={{ background: sportGradient(tile.sport) }}
      >
        <TvFollowPicture key={tile.key} tile={tile} badgeSize={96} photoSize={96} />
      </div>
      <div className={styles.about}>
        <h2>
          <bdi>{tile.name}</bdi>
        </h2>
        <p className={`${shared.soft} ${shared.oneLine}`}>{tile.subtitle}</p>
        {!isFollowed ? (
          <p className={styles.next}>{t('discovery.follow.tvAsideNote')}</p>
        ) : next.kind === 'known' ? (
          <NextMatch event={next.event} />
        ) : (
          <p className={styles.next}>
            {next.kind === 'loading' && <Spinner size={20} />}
            {next.kind === 'none' && t('discovery.follow.nextMatchNone')}
            {next.kind === 'failed' && t('discovery.agenda.error')}
          </p>
        )}
        <span className={styles.state} data-followed={isFollowed || undefined}>
          {t(isFollowed ? 'discovery.follow.followed' : 'discovery.follow.follow')}
        </span>
      </div>
    </aside>
  );
}

/**
 * Kept as a component of its own because it calls a hook that needs an event, and the parent has
 * one only in the "known" state.
 */
function NextMatch({ event: given }: { event: SportsEvent }) {
  const { t, i18n } = useTranslation();
  // What follows reads the event returned here and not the one passed in, so title, status and
  // channel come from the same record.
  const event = useMatchedEvent(given);
  const channel = primaryChannel(event);
  // A live match gets the "now live" heading and no start time, which would be in the past.
  const isLive = event.status === 'live';
  // Completes the translation key below, as in `tvV2.agenda.channelConfirmed`. Anything but
  // "confirmed" counts as probable, including an event without broadcast data.
  const certainty = event.broadcast?.status === 'confirmed' ? 'Confirmed' : 'Probable';
  // The time is left out when the start is unknown. Without a channel, the line about availability
  // takes its place, so there is a statement on where to watch in both cases.
  return (
    <div className={styles.next}>
      <h3 className={shared.eyebrow}>
        {t(isLive ? 'discovery.live.nowLive' : 'discovery.follow.nextMatch')}
      </h3>
      <b className={shared.oneLine}>
        <bdi>{matchTitle(event, scoreText(event))}</bdi>
      </b>
      {!isLive && event.startsAt !== null && (
        <p>{tvAgendaDayTimeLabel({ t, language: i18n.language }, event.startsAt, Date.now())}</p>
      )}
      {channel ? (
        <p className={styles.good}>{t(`tvV2.agenda.channel${certainty}`, { channel: channel.name })}</p>
      ) : (
        <p>{availabilityLine(t, event.watch)}</p>
      )}
    </div>
  );
}
