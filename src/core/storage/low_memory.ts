import type { DeviceRecord } from '../device_facts.ts';

const LITTLE_RAM_MB = 1200;
const MOST_ITEMS = 20_000;

/** How many films or series a device with little memory holds; null for all of them. */
export const lowMemoryCatalogueLimit = ({
  performanceTier,
  deviceRamMb,
}: Pick<DeviceRecord, 'performanceTier' | 'deviceRamMb'>) =>
  performanceTier === 'low' && deviceRamMb < LITTLE_RAM_MB ? MOST_ITEMS : null;
