import { useTranslation } from 'react-i18next';
import { airingProgress, type ChannelGuideState, ChannelLogo, type Programme } from '#features/catalogue';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { AdaptiveFocusCard } from '#kit/pressable/adaptive_focus_card.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { channelQualityLabel } from '#text/version_menu.ts';
import { timeRangeLabel } from '../../guide/time_axis.ts';
import { useLive } from '../../live_services.ts';
import { JoinedFacts } from '../joined_facts.tsx';
import type { ChannelActions } from './channel_actions.tsx';
import styles from './channel_card.module.css';

interface CardProps extends ChannelActions {
  channel: LiveChannel;
  now: number;
  isWideLayout: boolean;
  /** The node from the list that contains this card. */
  focusNode?: FocusNode | undefined;
}
interface FaceProps {
  channel: LiveChannel;
  now: number;
  current: Programme | null;
  next: Programme | null;
  isFavourite: boolean;
  /** Its programmes are known, or it has none. */
  guideState: ChannelGuideState;
}

/** One channel and what is on: a row, or a tile in wide windows. */
export function PhoneLiveChannelCard({
  channel,
  now,
  isWideLayout,
  focusNode,
  onOpen,
  onLongPress,
}: CardProps) {
  const { liveTv, device } = useLive();
  const { streamId } = channel;
  const face: FaceProps = {
    channel,
    now,
    current: useNotifier(liveTv, (live) => live.currentProgrammeFor(streamId)),
    next: useNotifier(liveTv, (live) => live.nextProgrammeFor(streamId)),
    isFavourite: useNotifier(liveTv, (live) => live.isFavouriteChannel(channel)),
    guideState: useNotifier(liveTv, (live) => live.guideStateOf(streamId)),
  };
  if (device.isTvDevice)
    return (
      <div className={styles.whole}>
        <TvFocusCard
          shape="landscape"
          focusNode={focusNode}
          onSelect={() => onOpen(channel)}
          onLongPress={() => onLongPress(channel)}
        >
          <Tile {...face} />
        </TvFocusCard>
      </div>
    );
  return (
    <div className={isWideLayout ? styles.whole : styles.inset}>
      <AdaptiveFocusCard shape={isWideLayout ? 'landscape' : 'poster'}>
        <PressableSurface onTap={() => onOpen(channel)} onLongPress={() => onLongPress(channel)}>
          {() => (isWideLayout ? <Tile {...face} /> : <Row {...face} />)}
        </PressableSurface>
      </AdaptiveFocusCard>
    </div>
  );
}

function Row({ channel, now, current, next, isFavourite, guideState }: FaceProps) {
  const { t } = useTranslation();
  return (
    <div className={styles.row}>
      <ChannelLogo channel={channel} width={56} height={56} className={styles.logo} />
      <div className={styles.lines}>
        <p className={styles.name}>
          <span>
            <b dir="auto">{channelDisplayName(channel)}</b>
            <Streams channel={channel} />
          </span>
          {isFavourite && <AppIcon glyph="favouriteOn" size={14} colour="var(--favourite-colour)" />}
        </p>
        {guideState === 'loading' ? (
          <div className={styles.loading}>
            <ShimmerBox height={11} style={{ width: '70%' }} />
            <ShimmerBox height={6} />
            <ShimmerBox height={9} style={{ width: '45%' }} />
          </div>
        ) : !current ? (
          <p className={styles.none}>{guideState === 'unknown' ? '' : t('explorer.noProgramInfo')}</p>
        ) : (
          <div className={styles.programme}>
            <p dir="auto">{current.title}</p>
            <Airing programme={current} now={now} />
            {next?.title && <NextTitle textKey="playerControls.nextProgramShort" title={next.title} />}
          </div>
        )}
      </div>
    </div>
  );
}

function Tile({ channel, now, current, next, isFavourite, guideState }: FaceProps) {
  const logoSize = useLive().device.isTvDevice ? 72 : 88;
  const name = channelDisplayName(channel);
  return (
    <div className={styles.tile}>
      <ChannelLogo channel={channel} width={logoSize} height={logoSize} className={styles.tileLogo} />
      <div className={styles.top}>
        {isFavourite && <AppIcon glyph="favouriteOn" size={16} colour="var(--favourite-colour)" />}
        <Streams channel={channel} />
      </div>
      <div className={styles.strip}>
        {current?.title ? (
          <>
            <p dir="auto" className={styles.channel}>
              {name}
            </p>
            <h3 dir="auto">{current.title}</h3>
            <Airing programme={current} now={now} />
            {next?.title && <NextTitle textKey="playerControls.nextProgram" title={next.title} />}
          </>
        ) : (
          <>
            <h3 dir="auto">{name}</h3>
            {guideState === 'loading' && <ShimmerBox height={10} style={{ width: '60%' }} />}
          </>
        )}
      </div>
    </div>
  );
}

/** The title ends the sentence in every language. A long one is truncated in its own text direction. */
function NextTitle({
  textKey,
  title,
}: {
  textKey: 'playerControls.nextProgram' | 'playerControls.nextProgramShort';
  title: string;
}) {
  const { t } = useTranslation();
  return (
    <p className={styles.next}>
      {t(textKey, { title: '' })}
      <bdi>{title}</bdi>
    </p>
  );
}

const Airing = ({ programme, now }: { programme: Programme; now: number }) => (
  <div className={styles.airing}>
    <i className={styles.progress}>
      <i style={{ width: `${airingProgress(programme, now) * 100}%` }} />
    </i>
    <small>
      <bdi>{timeRangeLabel(programme)}</bdi>
    </small>
  </div>
);

/** Shows "FHD · 3 streams", leaving out the parts that do not apply. */
function Streams({ channel }: { channel: LiveChannel }) {
  const { t } = useTranslation();
  const count = channel.versions.filter(({ isBackup }) => !isBackup).length;
  const facts = [channelQualityLabel(channel), count > 1 && t('liveTv.streamCount', { count })];
  if (!facts.some(Boolean)) return null;
  return (
    <small>
      <JoinedFacts facts={facts} />
    </small>
  );
}
