import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { BlockColumn } from '../page_layout.tsx';
import type { BlockProps } from './block_props.ts';
import { ChannelHealthCard } from './channel_health_card.tsx';
import { MonitoringDashboard } from './monitoring_dashboard.tsx';
import { MonitoringNetworkBlock } from './network_block.tsx';
import { OutageHistoryView } from './outage_history_view.tsx';
import { MonitoringStatusBlock } from './status_block.tsx';

/** The blocks that the narrow monitoring screen and the playlist detail screen share. */
export const MonitoringBlocks = (props: BlockProps) => (
  <>
    <RemoteStop>
      <BlockColumn>
        <MonitoringStatusBlock details={props.details} />
      </BlockColumn>
    </RemoteStop>
    <ChannelHealthCard details={props.details} />
    <MonitoringDashboard {...props} />
    <OutageHistoryView {...props} />
    <MonitoringNetworkBlock {...props} />
  </>
);
