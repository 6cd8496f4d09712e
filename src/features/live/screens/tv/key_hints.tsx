/*
 * Registers key hints on a focus node and draws nothing. The hints of the channel list depend only
 * on whether replay is offered, while those of the guide follow the highlighted channel and the
 * cursor's time, so the text for OK switches between watching and replaying.
 */
import { useDeferredValue } from 'react';
import { useTranslation } from 'react-i18next';
import { programmeAt } from '#features/catalogue';
import { useKeyHints } from '#kit/focus/tv_key_hints.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { isReplayable } from '../../guide/replayable.ts';
import { useLive } from '../../live_services.ts';
import type { ShownTvChannels } from './tv_live_screen.tsx';
import { useHighlightedChannel } from './use_highlighted_channel.ts';

/** Both tell the page what the remote's keys do on a channel of the list, or on a programme of the guide. */
export function ListHints({ nodes }: ShownTvChannels) {
  const { t } = useTranslation();
  const canReplay = useOffer('replay');
  const options = canReplay ? t('tvV2.live.hintListLong') : t('tvV2.live.hintOptions');
  useKeyHints(nodes.channels, [
    { keyLabel: 'OK', actionText: t('common.watch') },
    { keyLabel: t('tvV2.key.okLong'), actionText: options },
  ]);
  return null;
}

export function GuideHints({ channels, positions, cursor, now, nodes }: ShownTvChannels) {
  const { t, i18n } = useTranslation();
  const { liveTv } = useLive();
  const highlighted = useHighlightedChannel({ channels, positions });
  // Deferred, so that working out the hints does not hold up the rows while a key is held.
  const channel = useDeferredValue(channels[highlighted]);
  const time = useNotifier(cursor, (c) => c.view.time);
  const programme = useNotifier(liveTv, (live) =>
    channel ? programmeAt(live.programmesForChannel(channel.streamId), time) : null,
  );
  // The same test that the guide applies when a channel is opened, so the hint for OK matches what
  // the key does.
  const isReplay = useNotifier(
    liveTv,
    (live) => !!channel && isReplayable(live, channel.streamId, programme, now),
  );
  const canReplay = useOffer('replay');
  // In a right-to-left layout the past lies on the right, so the arrow is turned round.
  const backInTime = {
    keyLabel: i18n.dir() === 'rtl' ? '▶' : '◀',
    actionText: t('tvV2.live.hintBackInTime'),
  };
  // Names the channel if there is one, and otherwise uses the general word.
  const watch = channel
    ? t('tvV2.live.hintWatchName', { name: channelDisplayName(channel) })
    : t('common.watch');
  useKeyHints(nodes.guide, [
    { keyLabel: 'OK', actionText: isReplay ? t('tvV2.live.hintReplay') : watch },
    { keyLabel: t('tvV2.key.okLong'), actionText: t('tvV2.live.hintOptions') },
    ...(canReplay ? [backInTime] : []),
  ]);
  return null;
}
