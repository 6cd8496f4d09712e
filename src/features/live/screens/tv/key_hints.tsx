import { useDeferredValue } from 'react';
import { useTranslation } from 'react-i18next';
import { TvKeyHintBar } from '#kit/focus/tv_key_hints.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { isReplayable } from '../../guide/replayable.ts';
import { programmeAt } from '../../guide/time_axis.ts';
import { useLive } from '../../live_services.ts';
import type { ShownTvChannels } from './tv_live_screen.tsx';

export const ListHints = () => {
  const { t } = useTranslation();
  return (
    <TvKeyHintBar
      hints={[
        { keyLabel: 'OK', actionText: t('common.watch') },
        { keyLabel: t('tvV2.key.okLong'), actionText: t('tvV2.live.hintListLong') },
      ]}
    />
  );
};

export function GuideHints({ channels, positions, cursor, now }: ShownTvChannels) {
  const { t, i18n } = useTranslation();
  const { liveTv } = useLive();
  const categoryId = useNotifier(liveTv, (live) => live.selectedCategoryId);
  const highlighted = useNotifier(positions, (p) => p.indexIn(categoryId, channels.length));
  const channel = useDeferredValue(channels[highlighted]);
  const time = useNotifier(cursor, (c) => c.view.time);
  const programme = useNotifier(liveTv, (live) =>
    channel ? programmeAt(live.programmesForChannel(channel.streamId), time) : null,
  );
  const isReplay = useNotifier(
    liveTv,
    (live) => !!channel && isReplayable(live, channel.streamId, programme, now),
  );
  const watch = channel
    ? t('tvV2.live.hintWatchName', { name: channelDisplayName(channel) })
    : t('common.watch');
  return (
    <TvKeyHintBar
      hints={[
        {
          keyLabel: 'OK',
          actionText: isReplay ? t('tvV2.live.hintReplay') : watch,
        },
        { keyLabel: t('tvV2.key.okLong'), actionText: t('tvV2.live.hintOptions') },
        { keyLabel: i18n.dir() === 'rtl' ? '▶' : '◀', actionText: t('tvV2.live.hintBackInTime') },
      ]}
    />
  );
}
