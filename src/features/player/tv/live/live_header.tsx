/*
 * Shows which channel is playing, with its number, live and quality tags, a favourite button and a
 * line about the programme. Page state and favourite state are read through separate notifiers, so
 * a change in either updates the header. Actions go out through the remote or the page. On compact
 * devices the programme line is left out, and with it the subscriptions that OnAir holds.
 */
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { airingProgress, type Programme } from '#features/catalogue';
import { FocusStateSurface } from '#kit/focus/faces.tsx';
import { type FocusNode, useFocusNode } from '#kit/focus/focus_node.ts';
import { TvProgressBar, TvTag } from '#kit/focus/tv_controls.tsx';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { BackButton } from '../back_button.tsx';
import styles from './live_header.module.css';
import type { LiveRemote } from './live_remote.ts';
import { usePlayingQuality } from './playing_quality.ts';
import { useProgrammeTick } from './use_programme_tick.ts';

/** The back button, the channel and its current programme. */
export function LiveHeader({ remote, backNode }: { remote: LiveRemote; backNode: FocusNode }) {
  const { t } = useTranslation();
  const { page, isCompact } = remote;
  const { liveTv } = page.services;
  const favouriteNode = useFocusNode();
  const channel = useNotifier(page, ({ view }) => view.channel);
  const title = useNotifier(page, ({ view }) => view.title);
  const isReplay = useNotifier(page, ({ view }) => view.replay !== null);
  // The double negation gives false rather than null when no channel is set.
  const isFavourite = useNotifier(liveTv, (live) => !!channel && live.isFavouriteChannel(channel));
  const quality = usePlayingQuality(page);
  // A channel outside the zap list has position -1 and so gets number 0, which hides the number
  // below. The second channel has position 1 and shows 2.
  const number = remote.positionOf(channel) + 1;
  return (
    <header className={styles.header} data-compact={isCompact || undefined}>
      <BackButton
        focusNode={backNode}
        onSelect={() => {
          // This button leaves the player directly instead of calling handleBack, which could
          // close a panel or swallow a quick second press.
          remote.stay();
          page.exitPlayer();
        }}
      />
      <i className={styles.mark} />
      <div className={styles.facts}>
        <div className={styles.line}>
          {number > 0 && <b className={styles.number}>{number}</b>}
          <h1>
            <bdi>{channel ? channelDisplayName(channel) : title}</bdi>
          </h1>
          <TvTag
            text={t('common.live')}
            textColour="#fff"
            background={isReplay ? 'var(--veil-20)' : '#ef4444d9'}
            dot={!isReplay}
            fontSize={15}
          />
          <TvTag
            text={quality}
            textColour="var(--light-accent-colour)"
            background="#7b73ff2e"
            fontSize={15}
          />
          <TvFocusCard
            shape="button"
            cornerRadius={999}
            focusNode={favouriteNode}
            label={t(isFavourite ? 'playerControls.removeFromFavorites' : 'playerControls.addToFavorites')}
            onSelect={() => remote.toggleFavourite()}
          >
            {(focused) => (
              <FocusStateSurface
                focused={focused}
                cornerRadius={999}
                width={tvScaled(46)}
                height={tvScaled(46)}
                alignment="center"
              >
                <AppIcon
                  glyph={isFavourite ? 'favouriteOn' : 'favouriteOff'}
                  size={tvScaled(22)}
                  colour={isFavourite ? 'var(--favourite-colour)' : undefined}
                />
              </FocusStateSurface>
            )}
          </TvFocusCard>
        </div>
        {!isCompact && <OnAir remote={remote} />}
      </div>
    </header>
  );
}

/**
 * Picks one line by priority: the replay's title, then the current programme with its progress,
 * then the title of the next one.
 */
function OnAir({ remote: { page } }: { remote: LiveRemote }) {
  const { t } = useTranslation();
  const { liveTv } = page.services;
  const streamId = useNotifier(page, ({ view }) => view.channel?.streamId);
  const replay = useNotifier(page, ({ view }) => view.replay);
  // The id is compared with undefined, not tested for truthiness, so a channel with id 0 is still
  // looked up.
  const current = useNotifier(liveTv, (live) =>
    streamId === undefined ? null : live.currentProgrammeFor(streamId),
  );
  const next = useNotifier(liveTv, (live) =>
    streamId === undefined ? null : live.nextProgrammeFor(streamId),
  );
  // This hook has to stay above the returns below, because React needs the same hooks in the same
  // order on every render. It also runs during a replay, when the current programme is not
  // displayed.
  useProgrammeTick(current);
  // A replay comes first because the channel's current programme is not what the viewer is
  // watching then.
  if (replay)
    return (
      <p className={styles.programme}>
        <bdi>{replay.title}</bdi>
      </p>
    );
  if (current)
    return (
      <>
        <p className={styles.programme}>
          <bdi>{current.title}</bdi> · <bdi dir="ltr">{timesOf(current)}</bdi>
        </p>
        <div className={styles.progress}>
          <TvProgressBar
            value={airingProgress(current)}
            height={4}
            fill="linear-gradient(90deg, var(--accent-colour), var(--light-accent-colour))"
            track="var(--veil-20)"
          />
        </div>
      </>
    );
  // With no next programme, or one with an empty title, this yields a value that React renders as
  // nothing.
  return (
    next?.title && (
      <p className={styles.programme}>{t('playerControls.nextProgram', { title: next.title })}</p>
    )
  );
}

/**
 * The caller wraps the result in a left-to-right bdi, so the start time stays on the left in
 * right-to-left languages too.
 */
const timesOf = ({ startTime, endTime }: Programme) => `${formatClock(startTime)} – ${formatClock(endTime)}`;
