import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { TvTag } from '#kit/focus/tv_controls.tsx';
import { useNetworkImage } from '#kit/images/use_network_image.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { formatList } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelMonogram } from '#text/channels/monogram.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { channelQualityLabel, hasExplicitQuality } from '#text/version_menu.ts';
import { timeRangeLabel } from '../../guide/time_axis.ts';
import { useLive } from '../../live_services.ts';
import { JoinedFacts } from '../joined_facts.tsx';
import styles from './channel_detail.module.css';

const LOGO = { width: 220, height: 96 };

/** What is on the channel, now and next, and in which qualities it comes. */
export const TvLiveChannelDetail = ({ channel }: { channel: LiveChannel | undefined }) => (
  <section className={styles.panel}>
    {channel ? <Detail channel={channel} /> : <div className={styles.hero} data-empty="" />}
  </section>
);

function Detail({ channel }: { channel: LiveChannel }) {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const { streamId } = channel;
  const onAir = useNotifier(liveTv, (live) => live.currentProgrammeFor(streamId));
  const next = useNotifier(liveTv, (live) => live.nextProgrammeFor(streamId));
  const hasReplays = useNotifier(liveTv, (live) => live.hasReplays(streamId));
  const category = useNotifier(liveTv, (live) => live.categoryNameOf(channel));
  const name = channelDisplayName(channel);
  const facts = [onAir && timeRangeLabel(onAir, ' – '), category].filter(Boolean);
  const quality = channelQualityLabel(channel);
  const others = otherQualities(channel, quality);
  const tags = [
    quality,
    others.length > 0 && t('tvV2.live.alsoIn', { list: formatList(t, others) }),
    hasReplays && t('tvV2.live.replay'),
  ].filter((tag): tag is string => !!tag);
  return (
    <>
      <Hero channel={channel} />
      <p className={styles.kicker}>
        <JoinedFacts facts={[t('liveTv.liveNow'), onAir?.title && name]} />
      </p>
      <h2 dir="auto">{onAir?.title || name}</h2>
      {facts.length > 0 && (
        <p className={styles.facts}>
          <JoinedFacts facts={facts} />
        </p>
      )}
      {tags.length > 0 && (
        <div className={styles.tags}>
          {tags.map((text) => (
            <TvTag key={text} text={text} textColour="#fff" background="var(--panel-colour)" fontSize={14} />
          ))}
        </div>
      )}
      {next?.startTime && (
        <p className={styles.next}>
          {t('tvV2.live.next')} · <time>{formatClock(next.startTime)}</time> <bdi>{next.title}</bdi>
        </p>
      )}
    </>
  );
}

function Hero({ channel }: { channel: LiveChannel }) {
  const scale = useTvScaleFactor();
  const { place, fadesIn } = useNetworkImage(channel.logo, {
    width: LOGO.width * scale,
    height: LOGO.height * scale,
    fit: 'contain',
  });
  return (
    <div className={styles.hero}>
      {place === null && <b>{channelMonogram(channel)}</b>}
      {place && (
        <img key={place} className={fadesIn ? styles.new : ''} src={place} alt="" draggable={false} />
      )}
    </div>
  );
}

/** Lists each quality once, in stream order, without backups. */
const otherQualities = ({ versions }: LiveChannel, own: string | null) => [
  ...new Set(
    versions
      .filter((one) => !one.isBackup && hasExplicitQuality(one) && one.quality !== own)
      .map(({ quality }) => quality),
  ),
];
