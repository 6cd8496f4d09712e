import { useTranslation } from 'react-i18next';
import type { BlockProps } from './blocks/block_props.ts';
import { ChannelHealthCard } from './blocks/channel_health_card.tsx';
import { ContentSpeedScreen } from './blocks/content_speed_screen.tsx';
import { MonitoringDevicesBlock } from './blocks/devices_block.tsx';
import { useLibraryCounts } from './blocks/library_counts.ts';
import { LibraryCountTiles } from './blocks/monitoring_dashboard.tsx';
import { NetworkSection, WideServerBlock } from './blocks/network_block.tsx';
import { OutageSection, ReliabilitySection, UptimeSection } from './blocks/outage_history_view.tsx';
import { StabilityCard, WideStatusHeader } from './blocks/status_block.tsx';
import { LoadingErrorNote, Section } from './cards.tsx';
import { BlockRow } from './page_layout.tsx';

/** The blocks of the monitoring screen in windows of 1200 pixels and more. */
export function WideDashboard(props: BlockProps) {
  const { t } = useTranslation();
  const { monitor, details } = props;
  const { channels } = useLibraryCounts(monitor, details);
  return (
    <>
      <WideStatusHeader details={details} />
      <BlockRow>
        <ChannelHealthCard details={details} liveCount={channels} />
        <StabilityCard details={details} />
      </BlockRow>
      <Section title={t('monitoring.content')}>
        <LibraryCountTiles {...props} />
      </Section>
      <BlockRow>
        <Section title={t('monitoring.freshness')}>
          <ContentSpeedScreen {...props} />
        </Section>
        <NetworkSection {...props} title={t('monitoring.network')} isPaired />
      </BlockRow>
      <ReliabilitySection {...props} />
      <BlockRow isUneven>
        <UptimeSection {...props} />
        <OutageSection {...props} shownCount={4} />
      </BlockRow>
      <Section title={t('monitoring.server')}>
        {details.serverInfo ? (
          <WideServerBlock info={details.serverInfo} />
        ) : (
          <LoadingErrorNote onRetry={() => monitor.reload()} />
        )}
      </Section>
      {!!details.activeDevices?.length && (
        <Section title={t('monitoring.devices')}>
          <MonitoringDevicesBlock {...props} />
        </Section>
      )}
    </>
  );
}
