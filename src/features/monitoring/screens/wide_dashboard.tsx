import { useTranslation } from 'react-i18next';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import type { BlockProps } from './blocks/block_props.ts';
import { ChannelHealthCard } from './blocks/channel_health_card.tsx';
import { contentSpeedObstacle } from './blocks/content_speed_rules.ts';
import { ContentSpeedScreen } from './blocks/content_speed_screen.tsx';
import { MonitoringDevicesBlock } from './blocks/devices_block.tsx';
import { useLibraryCounts } from './blocks/library_counts.ts';
import { LibraryCountTiles } from './blocks/monitoring_dashboard.tsx';
import { kindOf, NetworkSection, WideServerBlock } from './blocks/network_block.tsx';
import { OutageSection, ReliabilitySection, UptimeSection } from './blocks/outage_history_view.tsx';
import { StabilityCard, WideStatusHeader } from './blocks/status_block.tsx';
import { LoadingErrorNote, Section } from './cards.tsx';
import { BlockRow } from './page_layout.tsx';

/** The blocks of the monitoring screen on a television and in windows of 1200 pixels and more. */
export function WideDashboard(props: BlockProps) {
  const { t } = useTranslation();
  const { monitor, details } = props;
  const counts = useLibraryCounts(monitor, details);
  const hasContentSpeed = contentSpeedObstacle(details) === null;
  const freshness = (
    <Section title={t('monitoring.freshness')}>
      <ContentSpeedScreen {...props} />
    </Section>
  );
  const network = (
    <RemoteStop>
      <NetworkSection {...props} title={t('monitoring.network')} isPaired={hasContentSpeed} />
    </RemoteStop>
  );
  return (
    <>
      <RemoteStop>
        <WideStatusHeader details={details} />
      </RemoteStop>
      <BlockRow>
        <ChannelHealthCard details={details} counts={counts} />
        <RemoteStop>
          <StabilityCard details={details} />
        </RemoteStop>
      </BlockRow>
      <Section title={t('monitoring.content')}>
        <LibraryCountTiles {...props} />
      </Section>
      {hasContentSpeed ? (
        <BlockRow>
          {freshness}
          {network}
        </BlockRow>
      ) : (
        <>
          {freshness}
          {network}
        </>
      )}
      <ReliabilitySection {...props} />
      <BlockRow isUneven>
        <UptimeSection {...props} />
        <OutageSection {...props} shownCount={4} />
      </BlockRow>
      <Section title={t('monitoring.server')}>
        {details.serverInfo ? (
          <RemoteStop>
            <WideServerBlock info={details.serverInfo} kind={kindOf(details)} />
          </RemoteStop>
        ) : (
          <LoadingErrorNote onRetry={() => monitor.reload()} />
        )}
      </Section>
      {!!details.activeDevices?.length && (
        <Section title={t('monitoring.devices')}>
          <RemoteStop>
            <MonitoringDevicesBlock {...props} />
          </RemoteStop>
        </Section>
      )}
    </>
  );
}
