/*
 * Draws the lower controls of a live channel: the programme on air, one switchable panel and a
 * footer that says where the viewer is. A single panel state drives both layouts; the compact one
 * switches it with pills and shows the channel strip at rest, the wide one starts from action
 * buttons. Channel, replay and zap list come from the page, guide and favourites from the live TV
 * store. Tapping a card in a strip goes to zapTo on the controls, while tracks, aspect ratio and
 * replays open as sheets.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { categoryIdsOf, type LiveTvStore } from '#features/catalogue';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Category, LiveChannel } from '#provider/catalogue/records.ts';
import { splitCategoryIds } from '#text/category_merging.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { VodActionItem } from '../action_tile.tsx';
import type { PlayerSheets } from '../player_sheets.tsx';
import type { TouchControls } from '../touch_controls.ts';
import { useMinute } from '../use_minute.ts';
import { ChannelCard, ProgrammeProgress } from './channel_cards.tsx';
import { ChannelStrip } from './channel_strip.tsx';
import { GuidePanel } from './guide_panel.tsx';
import styles from './live_overlay.module.css';
import { StreamHealthPanel } from './stream_health_panel.tsx';

/**
 * "actions" is the resting state to which every other panel closes. In the compact layout it shows
 * the channel strip, the same content as "channels".
 */
type Panel = 'actions' | 'channels' | 'favorites' | 'guide' | 'health' | 'more';

interface OverlayProps {
  controls: TouchControls;
  sheets: PlayerSheets;
  /** The phone layout: the channel strip shows at once, and pills open the other panels. */
  isCompact: boolean;
}

/** The bottom controls of a channel: the current programme, other channels and the panels. */
export function PhoneLiveOverlay({ controls, sheets, isCompact }: OverlayProps) {
  const { t } = useTranslation();
  const { page } = controls;
  const { liveTv } = page.services;
  const channel = useNotifier(page, ({ view }) => view.channel);
  // During a replay the playing channel's card is not marked as current. ChannelCard ignores taps
  // on a current card, so this is what lets a tap on that channel reach zapTo.
  const isReplay = useNotifier(page, ({ view }) => view.replay !== null);
  const favourites = useNotifier(liveTv, (live) => live.favouriteChannels());
  // Only a definite false hides the replay button. Any other answer, such as one that is not known
  // yet, keeps it, and without a channel there is none.
  const mayHaveReplays = useNotifier(
    liveTv,
    (live) => !!channel && live.hasReplays(channel.streamId) !== false,
  );
  // The list the viewer zaps through. It fills the channel strip and is what the footer counts,
  // even while the favourites are open. The wide layout offers its Channels button only from two
  // channels up.
  const channels = useNotifier(page, ({ view }) => view.zapChannels);
  const [panel, setPanel] = useState<Panel>('actions');
  // Makes a handler that opens the wanted panel, or closes it if it is the open one:
  // toggle('guide') leads from the actions to the guide, and from the guide back to the actions.
  const toggle = (wanted: Panel) => () => {
    mediumHaptic();
    setPanel(panel === wanted ? 'actions' : wanted);
  };
  // The controls stay visible while the viewer reads a panel.
  const isReading = panel === 'guide' || panel === 'health';
  // What openPanel returns becomes the effect's cleanup, so it runs when the viewer leaves the
  // panel or the overlay unmounts. Switching between guide and health leaves isReading true, so
  // the hold is not given up in between.
  useEffect(() => (isReading ? controls.openPanel() : undefined), [controls, isReading]);
  const isShown = useNotifier(controls, ({ view }) => view.isShown);
  // Back closes the panel before it does anything else, but only while the controls are visible,
  // since a panel can stay open in the state after they hide.
  useBackInterceptor(
    () => {
      setPanel('actions');
      return true;
    },
    isShown && panel !== 'actions',
  );

  // Shared by the zap list and the favourites, so both centre the playing channel and zap in the
  // same way. The width and height are fixed because ChannelStrip lays out its tiles without
  // measuring them.
  const strip = (shown: readonly LiveChannel[]) => (
    <ChannelStrip channels={shown} currentId={channel?.streamId} itemWidth={150} height={92}>
      {(other, isCurrent) => (
        <ChannelCard
          channel={other}
          isCurrent={isCurrent && !isReplay}
          liveTv={liveTv}
          onTap={() => controls.zapTo(other)}
        />
      )}
    </ChannelStrip>
  );
  // Toggling the panel that is open closes it, so this button leads to the actions from wherever
  // it is shown, also from health, which was opened through "more".
  const back = <IconButton glyph="back" label={t('playerControls.back')} onPress={toggle(panel)} />;
  // Health is reached through "more", so that pill stays lit for both. Its handler toggles
  // whichever of the two is open, and one tap therefore closes health instead of going back to
  // "more".
  const isMore = panel === 'more' || panel === 'health';
  // The panel's container is keyed by the panel, so a switch mounts new content. In the compact
  // layout "channels" borrows the key of "actions": both show the same strip, which keeps its
  // scroll position when one gives way to the other. That layout also leaves out the back button
  // beside the strips.
  return (
    <section className={styles.overlay}>
      <div className={styles.header}>
        <OnAir controls={controls} />
        {isCompact && (
          <nav className={styles.pills}>
            <Pill
              glyph="guide"
              label={t('playerControls.guide')}
              isChosen={panel === 'guide'}
              onTap={toggle('guide')}
            />
            <Pill
              glyph={panel === 'favorites' ? 'favouriteOn' : 'favouriteOff'}
              label={t('playerControls.favorites')}
              isChosen={panel === 'favorites'}
              onTap={toggle('favorites')}
            />
            {mayHaveReplays && (
              <Pill glyph="history" label={t('playerControls.replays')} onTap={sheets.openReplays} />
            )}
            <Pill
              glyph="moreMenu"
              label={t('playerControls.more')}
              isIconOnly
              isChosen={isMore}
              onTap={toggle(isMore ? panel : 'more')}
            />
          </nav>
        )}
      </div>
      <div key={isCompact && panel === 'channels' ? 'actions' : panel} className={styles.panel}>
        {panel === 'actions' && !isCompact && (
          <div className={styles.actions}>
            {channels.length > 1 && (
              <VodActionItem
                glyph="television"
                label={t('playerControls.channels')}
                onTap={toggle('channels')}
              />
            )}
            <VodActionItem glyph="guide" label={t('playerControls.guide')} onTap={toggle('guide')} />
            <VodActionItem
              glyph="favouriteOff"
              label={t('playerControls.favorites')}
              onTap={toggle('favorites')}
            />
            {mayHaveReplays && (
              <VodActionItem glyph="history" label={t('playerControls.replays')} onTap={sheets.openReplays} />
            )}
            <VodActionItem glyph="moreMenu" label={t('playerControls.more')} onTap={toggle('more')} />
          </div>
        )}
        {(panel === 'channels' || (panel === 'actions' && isCompact)) && (
          <div className={styles.row}>
            {!isCompact && back}
            {strip(channels)}
          </div>
        )}
        {panel === 'favorites' && (
          <div className={styles.row}>
            {!isCompact && back}
            {favourites.length > 0 ? (
              strip(favourites)
            ) : (
              <p className={styles.hint}>
                <AppIcon glyph="favouriteOff" size={20} />
                {t('playerControls.addChannelsToFavorites')}
              </p>
            )}
          </div>
        )}
        {panel === 'guide' && channel && (
          <Box title={t('playerControls.guide')} back={back}>
            <GuidePanel liveTv={liveTv} streamId={channel.streamId} />
          </Box>
        )}
        {panel === 'health' && (
          <Box title={t('playerControls.streamHealth')} back={back}>
            <StreamHealthPanel page={page} />
          </Box>
        )}
        {panel === 'more' && (
          <div className={styles.more}>
            {back}
            <VodActionItem
              glyph="channelHealth"
              label={t('playerControls.health')}
              onTap={toggle('health')}
            />
            <VodActionItem
              glyph="audioAndSubtitles"
              label={t('playerControls.audioSub')}
              onTap={sheets.openTracks}
            />
            <VodActionItem glyph="aspectRatio" label={t('playerControls.ratio')} onTap={sheets.openAspect} />
          </div>
        )}
      </div>
      <Place liveTv={liveTv} channel={channel} channels={channels} />
    </section>
  );
}

/** The programme on air, else the channel. */
function OnAir({ controls }: { controls: TouchControls }) {
  const { page } = controls;
  const { liveTv } = page.services;
  const channel = useNotifier(page, ({ view }) => view.channel);
  const title = useNotifier(page, ({ view }) => view.title);
  const replay = useNotifier(page, ({ view }) => view.replay);
  // Null without a channel. The store may also have no programme for the channel, in which case
  // the heading below falls back to a name.
  const programme = useNotifier(liveTv, (live) =>
    channel ? live.currentProgrammeFor(channel.streamId) : null,
  );
  // The effect depends on the number and not on the channel object, so a new object for the same
  // channel does not request the guide again.
  const streamId = channel?.streamId;
  useEffect(() => {
    // The viewer may have zapped to a channel whose guide no list has loaded yet.
    if (streamId !== undefined) void liveTv.requestEpg([streamId]);
  }, [liveTv, streamId]);
  // A replay is not what is on air now, so it hides the current programme and its progress. The
  // heading is the replay's title, else the channel's name, else the page's title when there is no
  // channel.
  if (replay || !programme)
    return (
      <div className={styles.onAir}>
        <h2>{replay?.title ?? (channel ? channelDisplayName(channel) : title)}</h2>
      </div>
    );
  return (
    <div className={styles.onAir}>
      <h2>{programme.title}</h2>
      <p>
        <bdi dir="ltr">{`${formatClock(programme.startTime)} - ${formatClock(programme.endTime)}`}</bdi>
        <ProgrammeProgress programme={programme} />
      </p>
    </div>
  );
}

/** "Live › 21:04 · News, 40 channels" */
function Place({
  liveTv,
  channel,
  channels,
}: {
  liveTv: LiveTvStore;
  channel: LiveChannel | null;
  channels: readonly LiveChannel[];
}) {
  const { t } = useTranslation();
  const now = useMinute();
  // Null when the list is not exactly one category of the playing channel, and the footer then
  // leaves the name out.
  const category = useNotifier(liveTv, (live) => categoryNameOf(live, channel, channels));
  // The separator before the count depends on the category: "News, 40 channels" with one, " · 40
  // channels" directly after the time without. An empty list shows no count.
  const channelCount = channels.length;
  return (
    <footer className={styles.place}>
      <b>{t('playerControls.live')}</b>
      {` › ${formatClock(now)}`}
      {category && (
        <>
          {' · '}
          <bdi>{category}</bdi>
        </>
      )}
      {channelCount > 0 &&
        `${category ? ', ' : ' · '}${t('playerControls.channelCount', { count: channelCount })}`}
    </footer>
  );
}

/**
 * The name stands beside the length of the list, so there is none unless the list is all of the category. All
 * channels go beyond it, and favourites may be some of it.
 */
function categoryNameOf(liveTv: LiveTvStore, channel: LiveChannel | null, channels: readonly LiveChannel[]) {
  // Without a channel no category can match, and the result is null.
  const ids = channel ? categoryIdsOf(channel) : [];
  const isListed = ({ id }: Category) => {
    // One category entry can stand for several ids, so it qualifies if any of them belongs to the
    // channel. This test comes first because it spares fetching and comparing the channels of
    // unrelated categories.
    if (!splitCategoryIds(id).some((one) => ids.includes(one))) return false;
    const listed = liveTv.channelsForCategory(id);
    // Equal lengths are checked first, which rules out most lists quickly and guarantees that
    // listed has an entry at each position. The ids must then agree in order. With 200 channels in
    // the zap list and 40 in News, the lengths differ and News is not named.
    return (
      channels.length === listed.length &&
      channels.every(({ streamId }, at) => streamId === listed[at]!.streamId)
    );
  };
  // The first match wins. A name of nothing but spaces is trimmed to an empty one and becomes
  // null, so the footer draws no separator for it.
  return liveTv.categories.find(isListed)?.name.trim() || null;
}

/**
 * A pill with only an icon has no text to announce, so its label moves to aria-label. The replay
 * pill passes no isChosen: React then omits aria-pressed, and the pill is a plain button instead
 * of a toggle, which fits because it opens a sheet.
 */
const Pill = ({
  glyph,
  label,
  isIconOnly = false,
  isChosen,
  onTap,
}: {
  glyph: Glyph;
  label: string;
  isIconOnly?: boolean;
  isChosen?: boolean;
  onTap: () => void;
}) => (
  <button
    type="button"
    className={styles.pill}
    aria-label={isIconOnly ? label : undefined}
    aria-pressed={isChosen}
    onClick={onTap}
  >
    <AppIcon glyph={glyph} size={17} />
    {!isIconOnly && label}
  </button>
);

/**
 * Frame for the two panels meant for reading, guide and health. The back button is passed in
 * ready-made, so the frame knows nothing of the panel state.
 */
const Box = ({
  title,
  back,
  children,
}: {
  title: string;
  back: React.ReactNode;
  children: React.ReactNode;
}) => (
  <div className={styles.box}>
    <header>
      {back}
      <h3>{title}</h3>
    </header>
    <div>{children}</div>
  </div>
);
