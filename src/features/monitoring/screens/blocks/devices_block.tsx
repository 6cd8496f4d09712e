/*
 * Lists the devices that use a playlist, up to a fixed number and in the order received. Activity
 * is worked out from the clock while rendering, and nothing here renders again as time passes, so
 * a label can lag until the next update.
 */
import { useTranslation } from 'react-i18next';
import { useFormats } from '#kit/theme/formats.ts';
import type { ActiveDevice } from '../../records/server.ts';
import { CardHeading, LoadingErrorNote, MonitoringCard, Notice, Pill } from '../cards.tsx';
import { TONES } from '../tones.ts';
import type { BlockProps } from './block_props.ts';
import styles from './blocks.module.css';

const SHOWN_DEVICES = 10;
/**
 * A device counts as active if it was last seen less than two minutes ago.
 */
const ACTIVE_MS = 120_000;
const GLYPHS = { mobile: 'phone', tv: 'television', computer: 'computer', tablet: 'tablet' } as const;

export function MonitoringDevicesBlock({ monitor, details: { activeDevices } }: BlockProps) {
  const { t } = useTranslation();
  // Missing data and an empty list differ: the first offers a reload, the second says that there
  // are no devices.
  if (!activeDevices) return <LoadingErrorNote onRetry={() => monitor.reload()} />;
  if (activeDevices.length === 0)
    return (
      <MonitoringCard>
        <Notice icon="phone" text={t('devicesTab.noDevices')} />
      </MonitoringCard>
    );
  return (
    <div className={styles.devices}>
      {activeDevices.slice(0, SHOWN_DEVICES).map((device, index) => (
        <DeviceCard key={index} device={device} />
      ))}
    </div>
  );
}

function DeviceCard({
  device: { deviceName, deviceType, location, ipAddress, lastActiveAt },
}: {
  device: ActiveDevice;
}) {
  const { t } = useTranslation();
  const { formatTimeAgo } = useFormats();
  // Without a date, `Date.parse('')` gives NaN, and a comparison with NaN is false, so the device
  // counts as inactive and its label is a dash.
  const isActive = Date.now() - Date.parse(lastActiveAt ?? '') < ACTIVE_MS;
  const lastActivity = lastActiveAt ? formatTimeAgo(Date.now() - Date.parse(lastActiveAt)) : '—';
  return (
    <MonitoringCard tone={isActive ? TONES.green : TONES.accent}>
      <CardHeading
        glyph={GLYPHS[deviceType]}
        title={deviceName || t('common.unknown')}
        subtitle={location || ipAddress || '—'}
      >
        <Pill tone={isActive ? TONES.green : TONES.grey}>
          {isActive ? `● ${t('devicesTab.now')}` : lastActivity}
        </Pill>
      </CardHeading>
    </MonitoringCard>
  );
}
