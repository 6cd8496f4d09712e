/*
 * Shows the logo, title, facts and tags for one channel and the programme found on it at `time`.
 * That programme is looked up in `liveTv` and looked up again when it notifies, and the status
 * text and both tags are then derived from it and `now`. Without a channel the lookups give null
 * or false, and an empty element takes the place of the logo.
 */
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { MINUTE_MS } from '#core/days.ts';
import { type Programme, programmeAt } from '#features/catalogue';
import { TvTag } from '#kit/focus/tv_controls.tsx';
import { formatTimeLeft } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { isReplayable } from '../../guide/replayable.ts';
import { isAiringAt, timeRangeLabel } from '../../guide/time_axis.ts';
import { useLive } from '../../live_services.ts';
import { ChannelLogoTile } from '../channel_logo_tile.tsx';
import { JoinedFacts } from '../joined_facts.tsx';
import styles from './guide_header.module.css';

/**
 * Compared with a count that includes the minute in progress: a start 119.5 minutes away counts as
 * 120 and gets a label, one exactly 120 minutes away counts as 121 and gets none.
 */
const SOON_MINUTES = 120;

/** Describes the programme under the cursor. */
export function TvGuideHeader({
  channel,
  time,
  now,
}: {
  channel: LiveChannel | undefined;
  /**
   * Picks the programme, while `now` decides whether that programme is over, live or open to
   * replay.
   */
  time: number;
  now: number;
}) {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const programme = useNotifier(liveTv, (live) =>
    channel ? programmeAt(live.programmesForChannel(channel.streamId), time) : null,
  );
  const facts = [
    programme && timeRangeLabel(programme, ' – '),
    channel && channelDisplayName(channel),
    programme && programmeStatusLabel(t, programme, now),
  ];
  const isReplay = useNotifier(
    liveTv,
    (live) => !!channel && isReplayable(live, channel.streamId, programme, now),
  );
  // True once the channel's table is known, even if it holds programmes, so it is read only where
  // there is no title. Until then the heading stays empty instead of claiming that nothing is on.
  const hasNone = useNotifier(liveTv, (live) => !!channel && live.isTableKnown(channel.streamId));
  return (
    <section className={styles.header}>
      {channel ? (
        <ChannelLogoTile channel={channel} width={64} height={46} radius={8} monogramSize={15} />
      ) : (
        <i />
      )}
      <div>
        <h2 dir="auto">{programme?.title || (hasNone && t('liveTv.guideNoProgram'))}</h2>
        <p>
          <JoinedFacts facts={facts} />
        </p>
      </div>
      {isReplay && (
        <TvTag
          text={t('tvV2.live.replay')}
          textColour="#fff"
          background="var(--selection-colour)"
          fontSize={15}
        />
      )}
      {programme && isAiringAt(programme, now) && (
        <TvTag
          text={t('liveTv.liveNow')}
          textColour="#fff"
          background="var(--live-colour)"
          dot
          fontSize={15}
        />
      )}
    </section>
  );
}

/** Says that a programme is over, running or about to start. Programmes far in the future get no label. */
function programmeStatusLabel(t: TFunction, programme: Programme, now: number) {
  const { startTime, endTime } = programme;
  // Without both times nothing can be said about the status.
  if (!startTime || !endTime) return '';
  // A programme that ends exactly now counts as ended, so the time left below is at least one
  // minute.
  if (+endTime <= now) return t('tvV2.live.ended');
  // Counts the minute in progress: 30 seconds give 1, and exactly 5 minutes give 6.
  const minutesTo = (time: Date) => Math.floor((+time - now) / MINUTE_MS) + 1;
  if (+startTime <= now) return formatTimeLeft(t, minutesTo(endTime));
  const n = minutesTo(startTime);
  return n <= SOON_MINUTES ? t('tvV2.live.startsIn', { n }) : '';
}
