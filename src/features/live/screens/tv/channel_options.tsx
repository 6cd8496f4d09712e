import type { TFunction } from 'i18next';
import { motion } from 'motion/react';
import { Fragment, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { isLowTierTv } from '#core/device_facts.ts';
import { type CatchUpEntry, replayDays, useDayName, useReplays } from '#features/catalogue';
import type { ListFocus } from '#kit/focus/list_focus.ts';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList, useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { TvHintedPage, TvKeyHintArea } from '#kit/focus/tv_key_hints.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import type { RouteFrameProps, RouteStyle } from '#kit/navigation/navigator.ts';
import { useBackInterceptor, useRoute } from '#kit/navigation/route_context.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TvEnsureVisible } from '#kit/tv_dialogs/tv_ensure_visible.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { useLive } from '../../live_services.ts';
import styles from './channel_options.module.css';

/** The viewer's choice: a specific quality, the automatic one, or a past programme. */
export type ChannelOption =
  | { readonly kind: 'automatic' }
  | { readonly kind: 'version'; readonly version: ChannelVersion }
  | { readonly kind: 'replay'; readonly replay: CatchUpEntry };

const sideRoute: RouteStyle = { isOpaque: false, Frame: SideFrame, enterMs: 120, exitMs: 120 };

function SideFrame({ style, children }: RouteFrameProps) {
  return (
    <motion.div
      className={styles.barrier}
      role="dialog"
      aria-modal
      initial={{ opacity: 0 }}
      animate={{ opacity: 1, transition: { duration: style.enterMs / 1000 } }}
      exit={{ opacity: 0, transition: { duration: style.exitMs / 1000 } }}
    >
      {children}
    </motion.div>
  );
}

/**
 * `remembered` is the quality that the viewer chose for this channel. Resolves without a value after Back.
 */
export const showTvChannelOptions = (
  { navigator }: ScreenContext,
  props: { channel: LiveChannel; remembered: string | null },
) => navigator.push<ChannelOption>(<TvLiveOptionsPanel {...props} />, sideRoute);

function TvLiveOptionsPanel({ channel, remembered }: { channel: LiveChannel; remembered: string | null }) {
  const { t } = useTranslation();
  const [isReplaying, setIsReplaying] = useState(false);
  const options = qualityOptions(channel);
  const current = Math.max(
    0,
    options.findIndex((version) => version && !version.isBackup && version.quality === remembered),
  );
  const list = useListFocus(current);
  useBackInterceptor(() => {
    setIsReplaying(false);
    return true;
  }, isReplaying);
  return (
    <section className={styles.panel}>
      <TvHintedPage
        className={styles.content}
        hints={
          isReplaying
            ? keyHints(t, t('tvV2.live.hintReplay'), t('tvV2.live.hintOptions'))
            : keyHints(t, t('tvV2.settings.hint.choose'))
        }
      >
        <h3 dir="auto">{channelDisplayName(channel)}</h3>
        <h2>{t(isReplaying ? 'playerControls.replays' : 'playerControls.quality')}</h2>
        {isReplaying ? (
          <Replays channel={channel} onBack={() => setIsReplaying(false)} />
        ) : (
          <Options
            channel={channel}
            options={options}
            current={current}
            list={list}
            onReplays={() => setIsReplaying(true)}
          />
        )}
      </TvHintedPage>
    </section>
  );
}

const keyHints = (t: TFunction, ok: string, back: string = t('common.close')) => [
  { keyLabel: 'OK', actionText: ok },
  { keyLabel: t('tvV2.key.back'), actionText: back },
];

interface OptionsProps {
  channel: LiveChannel;
  options: readonly (ChannelVersion | null)[];
  current: number;
  list: ListFocus;
  onReplays: () => void;
}

function Options({ channel, options, current, list, onReplays }: OptionsProps) {
  const { t } = useTranslation();
  const { liveTv, device } = useLive();
  const { close } = useRoute();
  const isFavourite = useNotifier(liveTv, (live) => live.isFavouriteChannel(channel));
  const hasReplays = useNotifier(liveTv, (live) => live.hasReplays(channel.streamId) !== false);
  const favouriteText = t(
    isFavourite ? 'playerControls.removeFromFavorites' : 'playerControls.addToFavorites',
  );
  const count = options.length;
  const noteOf = (version: ChannelVersion | null, isCurrent: boolean) => {
    if (!version) return t('tvV2.live.qAutoNote');
    if (version.isBackup) return t('playerControls.qualityBackup');
    if (isCurrent) return t('tvV2.live.qKeptNote');
    return version.quality === '4K' && isLowTierTv(device) ? t('tvV2.live.qHeavyNote') : undefined;
  };
  const choose = (version: ChannelVersion | null) =>
    close((version ? { kind: 'version', version } : { kind: 'automatic' }) satisfies ChannelOption);
  return (
    <>
      <TvFocusList axis="vertical" focus={list} className={styles.list}>
        {count === 0 && <p className={styles.text}>{t('tvV2.live.singleQuality')}</p>}
        {options.map((version, index) => (
          <TvLiveOptionRow
            key={version?.streamId ?? 'automatic'}
            leading={<i className={styles.dot} data-on={index === current || undefined} />}
            label={version?.quality ?? t('tvV2.live.qAuto')}
            note={noteOf(version, index === current)}
            autofocus={index === list.currentIndex}
            onSelect={() => choose(version)}
          />
        ))}
        <hr />
        <TvKeyHintArea hints={keyHints(t, favouriteText)}>
          <TvLiveOptionRow
            leading={
              <AppIcon
                glyph={isFavourite ? 'favouriteOn' : 'favouriteOff'}
                size={tvScaled(20)}
                colour="var(--favourite-colour)"
              />
            }
            label={favouriteText}
            autofocus={count === list.currentIndex}
            onSelect={() => void liveTv.toggleLiveFavourite(channel)}
          />
        </TvKeyHintArea>
        {hasReplays && (
          <TvKeyHintArea hints={keyHints(t, t('tvV2.hint.open'))}>
            <TvLiveOptionRow
              leading={<ReplayIcon />}
              label={t('playerControls.replays')}
              autofocus={count + 1 === list.currentIndex}
              onSelect={onReplays}
            />
          </TvKeyHintArea>
        )}
      </TvFocusList>
      <p className={styles.footer}>{t('tvV2.live.qFooter')}</p>
    </>
  );
}

function Replays({ channel, onBack }: { channel: LiveChannel; onBack: () => void }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const nameOfDay = useDayName();
  const replays = useReplays(useLive().liveTv, channel.streamId);
  if (replays.kind === 'loading') return <p className={styles.text}>{t('common.loading')}</p>;
  if (replays.kind !== 'entries')
    return (
      <div className={styles.none}>
        <p className={styles.text}>
          {t(replays.kind === 'failed' ? 'common.loadFailedTitle' : 'playerControls.noReplayAvailable')}
        </p>
        <TvButton label={t('common.back')} autofocus onPressed={onBack} />
      </div>
    );
  const { entries } = replays;
  return (
    <div className={styles.replays}>
      <TvFocusList axis="vertical" className={styles.list}>
        {replayDays(entries).map(({ day, entries: ofDay }) => (
          <Fragment key={day}>
            <h4>{nameOfDay(day)}</h4>
            {ofDay.map((replay) => (
              <TvLiveOptionRow
                key={replay.start}
                leading={<time>{formatClock(replay.startTime)}</time>}
                label={replay.title}
                autofocus={replay === entries[0]}
                onSelect={() => close({ kind: 'replay', replay } satisfies ChannelOption)}
              />
            ))}
          </Fragment>
        ))}
      </TvFocusList>
    </div>
  );
}

const ReplayIcon = () => <AppIcon glyph="restart" size={tvScaled(20)} colour="var(--light-accent-colour)" />;

const TvLiveOptionRow = ({
  leading,
  label,
  note,
  autofocus,
  onSelect,
}: {
  leading: ReactNode;
  label: string;
  note?: string | undefined;
  autofocus: boolean;
  onSelect: () => void;
}) => (
  <TvEnsureVisible>
    <TvFocusable
      variant="row"
      autofocus={autofocus}
      onActivate={() => {
        selectionHaptic();
        onSelect();
      }}
    >
      {(focused) => (
        <div className={styles.option} data-focused={focused || undefined}>
          {leading}
          <span dir="auto">{label}</span>
          {note && (
            <small>
              <bdi>{note}</bdi>
            </small>
          )}
        </div>
      )}
    </TvFocusable>
  </TvEnsureVisible>
);

/** Null stands for the automatic quality. The list is empty when there is nothing to choose from. */
function qualityOptions({ versions }: LiveChannel): readonly (ChannelVersion | null)[] {
  if (versions.length < 2) return [];
  const [regular, backups] = [false, true].map((asked) =>
    versions.filter(({ isBackup }) => isBackup === asked),
  );
  return [null, ...regular!, ...backups!];
}
