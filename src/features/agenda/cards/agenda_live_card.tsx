/*
 * Draws a match in progress, with a compact face for phones and a wide one with a sport backdrop
 * for televisions. The card picks the face by `tvLayout` and puts the progress bar below either
 * one. Both faces share the minute and the title with the score, and offer to watch only when
 * `canWatchNow` allows it.
 */
import { useTranslation } from 'react-i18next';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useCrests } from '../agenda_services.ts';
import {
  canWatchNow,
  type MatchedEntry,
  type MatchedEvent,
  type WhereToWatch,
} from '../data/channels/where_to_watch.ts';
import {
  competitionText,
  liveMinute,
  liveProgress,
  matchTitle,
  scoreText,
} from '../data/event_presentation.ts';
import type { SportsEvent } from '../data/records.ts';
import styles from './agenda_live_card.module.css';
import { ChannelAvailabilityLine } from './channel_availability_line.tsx';
import { CrestPair, SportFieldBackdrop, SportsImage } from './crests.tsx';
import { LiveProgressBar } from './small_views.tsx';

interface AgendaLiveCardProps {
  entry: MatchedEntry;
  /**
   * When undefined, the phone face shows the competition in its place; the television face names
   * the competition in any case.
   */
  watch: WhereToWatch | undefined;
  tvLayout?: boolean;
  /**
   * Moves only the progress bar. The minute shown is worked out from the event alone, so a new
   * `now` does not change it.
   */
  now: number;
}
type FaceProps = { event: MatchedEvent; watch: WhereToWatch | undefined };

/** A match that is being played. Its button is only a look: the whole card is the control. */
export const AgendaLiveCard = ({ entry: { event }, watch, tvLayout = false, now }: AgendaLiveCardProps) => (
  <div className={styles.card}>
    {tvLayout ? <TvFace event={event} watch={watch} /> : <PhoneFace event={event} watch={watch} />}
    <LiveProgressBar progress={liveProgress(event, now)} height={tvLayout ? 4 : 3} />
  </div>
);

function PhoneFace({ event, watch }: FaceProps) {
  const { t } = useTranslation();
  return (
    <div className={styles.phone}>
      <LiveMinute event={event} />
      <CrestPair event={event} size={31} gap={-6} badgeSize={32} />
      <LiveTitle event={event} />
      {canWatchNow(event) && <span className={styles.watch}>{t('common.watch')}</span>}
      <span className={styles.second}>
        {watch ? (
          <ChannelAvailabilityLine watch={watch} fontSize={12} onDark maxLines={2} />
        ) : (
          event.competitionLabel
        )}
      </span>
    </div>
  );
}

function TvFace({ event, watch }: FaceProps) {
  const { t } = useTranslation();
  // `useCrests` renders this face again when crests have been learned, so a logo that is missing
  // at first can still appear.
  const logo = useCrests().competitionLogoUrl(event);
  return (
    <div className={styles.tv}>
      <div className={styles.panel}>
        <SportFieldBackdrop sport={event.sport}>
          <span className={styles.melt} />
          <span className={styles.chip}>{t('discovery.live.badgeLive')}</span>
          <CrestPair event={event} size={72} gap={6} badgeSize={84} glow />
        </SportFieldBackdrop>
      </div>
      <div className={styles.content}>
        <span className={styles.eyebrow}>
          {logo && <SportsImage address={logo} width={18} />}
          <span className={styles.competition}>{competitionText(t, event)}</span>
          <LiveMinute event={event} />
        </span>
        <LiveTitle event={event} />
        <ChannelAvailabilityLine watch={watch} fontSize={16} onDark maxLines={1} />
        {canWatchNow(event) && (
          <span className={styles.watch}>
            <AppIcon glyph="play" size={tvScaled(22)} />
            {t('common.watch')}
          </span>
        )}
      </div>
    </div>
  );
}

function LiveMinute({ event }: { event: SportsEvent }) {
  const { t } = useTranslation();
  // Compared with null and not tested for truth, so that minute 0 reads "0'" and only an unknown
  // minute falls back to the live badge.
  const minute = liveMinute(event);
  return (
    <span className={styles.minute}>
      <i />
      <bdi>{minute === null ? t('discovery.live.badgeLive') : `${minute}'`}</bdi>
    </span>
  );
}

/**
 * In a score such as "2 – 1" both spaces become no-break spaces. That alone is not enough, since a
 * line may break after an en dash, so a word joiner follows the dash. Without a score `matchTitle`
 * gets undefined.
 */
const LiveTitle = ({ event }: { event: SportsEvent }) => (
  <span className={styles.title}>
    {/* A line never breaks inside the score. */}
    <bdi>{matchTitle(event, scoreText(event, false)?.replace(' – ', '\u00a0–\u2060\u00a0'))}</bdi>
  </span>
);
