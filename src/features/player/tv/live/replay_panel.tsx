/*
 * Draws the dialog that lists the past programmes of the playing channel, grouped by day. The
 * channel comes from the page's view, and its stream id drives useReplays, whose result is in one
 * of the states loading, none, failed or entries. Each state has its own body below a shared
 * header with the back button. Selecting an entry hands it to the remote, which starts the replay.
 */
import { Fragment, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { type CatchUpEntry, replayDays, useDayName, useReplays } from '#features/catalogue';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { BackButton } from '../back_button.tsx';
import type { LiveRemote } from './live_remote.ts';
import styles from './replay_panel.module.css';

/** The channel's replays, newest first. */
export function ReplayPanel({ remote }: { remote: LiveRemote }) {
  const { t } = useTranslation();
  const channel = useNotifier(remote.page, ({ view }) => view.channel);
  // Undefined while the page has no channel. The hooks below still run then, because their order
  // must not change between renders.
  const streamId = channel?.streamId;
  const replays = useReplays(remote.page.services.liveTv, streamId);
  const nameOfDay = useDayName();
  const isEmpty = replays.kind === 'none';
  // Tells the remote which channel turned out to have no replays, after the render rather than
  // during it. Only the state "none" is reported: a failed load proves nothing about the channel.
  // The stream id is a dependency, so moving from one empty channel to another reports the second
  // one too.
  useEffect(() => {
    if (isEmpty && streamId !== undefined) remote.noteWithoutReplays(streamId);
  }, [remote, isEmpty, streamId]);
  return (
    <section className={styles.panel} role="dialog" aria-label={t('playerControls.replays')}>
      <header>
        <BackButton autofocus onSelect={() => remote.closeReplayPanel()} />
        <div>
          <h2>{t('playerControls.replays')}</h2>
          {channel && <p>{channelDisplayName(channel)}</p>}
        </div>
      </header>
      {replays.kind === 'loading' && (
        <div className={styles.middle}>
          <Spinner size={48} stroke={3} label={t('common.loading')} />
        </div>
      )}
      {replays.kind === 'none' && <p className={styles.middle}>{t('playerControls.noReplayAvailable')}</p>}
      {replays.kind === 'failed' && <p className={styles.middle}>{t('common.loadFailedTitle')}</p>}
      {replays.kind === 'entries' && (
        <div className={styles.list}>
          {replayDays(replays.entries).map(({ day, entries }) => (
            <Fragment key={day}>
              <h3>{nameOfDay(day)}</h3>
              {entries.map((entry) => (
                <Replay key={entry.start} entry={entry} onPlay={() => void remote.playReplay(entry)} />
              ))}
            </Fragment>
          ))}
        </div>
      )}
    </section>
  );
}

/**
 * One row of the list. The start time serves as its React key in the panel, so two entries of the
 * same day must not share a start. An undefined data-focused removes the attribute, whereas false
 * would be written out as text and still match a selector that tests for its presence.
 */
const Replay = ({ entry, onPlay }: { entry: CatchUpEntry; onPlay: () => void }) => (
  <TvFocusCard
    shape="list"
    cornerRadius={14}
    onSelect={() => {
      selectionHaptic();
      onPlay();
    }}
  >
    {(focused) => (
      <div className={styles.replay} data-focused={focused || undefined}>
        <AppIcon
          glyph="restart"
          size={tvScaled(24)}
          colour={focused ? undefined : 'var(--light-accent-colour)'}
        />
        <span>
          <b dir="auto">{entry.title}</b>
          {entry.description && <small dir="auto">{entry.description}</small>}
        </span>
        <bdi>{entry.timeLabel}</bdi>
      </div>
    )}
  </TvFocusCard>
);
