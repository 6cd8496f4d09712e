import type { Platform } from '#platform/platform.ts';
import { createLog } from './log.ts';

/** What this device can afford: sizes of caches and pictures, animations and polling follow it. */
export type PerformanceTier = 'low' | 'mid' | 'high';
export type DeviceType = 'TV' | 'TABLET' | 'MOBILE';

/** Read once at the start and handed down; nothing changes it afterwards. */
export interface DeviceRecord {
  readonly isTvDevice: boolean;
  /**
   * The accounts exist on this machine only, where no phone can reach them. False for a
   * second device beside the first.
   */
  readonly hasOwnAccounts: boolean;
  readonly deviceRamMb: number;
  readonly performanceTier: PerformanceTier;
  /** Version, "+" and build number. */
  readonly appVersionString: string | null;
  readonly deviceId: string;
  readonly deviceName: string | null;
  readonly osVersion: string;
  readonly deviceType: DeviceType;
  /** The backend accepts only these values. */
  readonly devicePlatform: 'AndroidTV' | 'Android' | 'android';
}

/** A middling value for machines that do not report their memory. */
const USUAL_RAM_MB = 4096;
const USUAL_CPU_CORES = 4;
const LARGEST_PHONE = 600;
const log = createLog('PlatformInfo');

/** `view` is the size of the window in logical pixels, which tells a tablet from a phone. */
export async function readDeviceRecord(
  { channel, device }: Pick<Platform, 'channel' | 'device'>,
  view: { width: number; height: number },
): Promise<DeviceRecord> {
  const native = channel('com.korvello.app/platform');
  const ask = (method: string) => native.invoke(method).catch(() => null);
  const [isTelevision, ramMb, cpuCores, facts, launch] = await Promise.all([
    ask('isAndroidTV'),
    ask('getTotalMemoryMB'),
    ask('getCpuCoreCount'),
    device.facts().catch(() => null),
    device.launch(),
  ]);
  const isTvDevice = isTelevision === true;
  const deviceRamMb = numberOr(USUAL_RAM_MB, ramMb);
  const deviceCpuCores = numberOr(USUAL_CPU_CORES, cpuCores);
  const performanceTier = tierOf(deviceRamMb, deviceCpuCores);
  log(`TV=${isTvDevice}, RAM=${deviceRamMb}MB, CPU=${deviceCpuCores} cores → tier: ${performanceTier}`);

  const isTablet = Math.min(view.width, view.height) > LARGEST_PHONE;
  return {
    isTvDevice,
    hasOwnAccounts: !!launch.settings.KORVELLO_ACCOUNTS_MAILS_URL && !launch.isSecondDevice,
    deviceRamMb,
    performanceTier,
    appVersionString: facts && `${facts.version}+${facts.build}`,
    deviceId: facts?.installationId ?? `fallback-${Date.now()}`,
    deviceName: facts && `${facts.brand} ${facts.model}`,
    osVersion: facts?.osVersion ?? '',
    deviceType: isTvDevice ? 'TV' : isTablet ? 'TABLET' : 'MOBILE',
    devicePlatform: !facts ? 'android' : isTvDevice ? 'AndroidTV' : 'Android',
  };
}

export function tierOf(ramMb: number, cpuCores: number): PerformanceTier {
  if (ramMb < 1500) return 'low';
  return ramMb >= 8000 && cpuCores >= 8 ? 'high' : 'mid';
}

export const isLowTierTv = ({ isTvDevice, performanceTier }: DeviceRecord) =>
  isTvDevice && performanceTier === 'low';

/** 0 when the version names none. */
export function appBuildNumber({ appVersionString }: Pick<DeviceRecord, 'appVersionString'>) {
  return Number(/\+(\d+)$/.exec(appVersionString ?? '')?.[1] ?? 0);
}

const numberOr = (usual: number, answer: unknown) => (Number.isInteger(answer) ? (answer as number) : usual);
