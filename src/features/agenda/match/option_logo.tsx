import { useCatalogue } from '#features/catalogue';
import { liveChannelLogo } from '#features/live';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { SportsImage } from '../cards/crests.tsx';
import { channelShortLabel, type WatchOption } from './watch_options.ts';

export function OptionLogo({ option: { streamId, channel } }: { option: WatchOption }) {
  const address = useNotifier(
    useCatalogue().liveTv,
    (liveTv) => liveChannelLogo(liveTv, streamId) ?? liveChannelLogo(liveTv, channel.streamId),
  );
  return (
    <SportsImage
      address={address}
      width={56}
      height={40}
      fallback={<b style={{ color: '#fff', fontSize: tvScaled(12) }}>{channelShortLabel(channel.name)}</b>}
      style={{ flex: 'none', borderRadius: tvScaled(8), background: '#2d3544', whiteSpace: 'nowrap' }}
    />
  );
}
