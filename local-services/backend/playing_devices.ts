import { isYoungerThan } from '../durations.ts';

/** A device pings every minute; after this long without one it is gone. */
export const SILENT_MS = 150_000;

export interface PlayingDevice {
  deviceId: string;
  deviceName: string;
  streamName: string;
  startedAt: string;
  profileId: string | undefined;
  pingedAt: number;
  isLive: boolean;
}

/**
 * Playing devices by playlist. They are not stored: after a restart each registers
 * again with its next stream.
 */
export class PlayingDevices {
  readonly #devices = new Map<string, PlayingDevice[]>();

  on(playlistId: string) {
    const devices = this.#devices.get(playlistId) ?? [];
    return devices.filter(({ pingedAt }) => isYoungerThan(SILENT_MS, pingedAt));
  }

  set(playlistId: string, devices: PlayingDevice[]) {
    this.#devices.set(playlistId, devices);
  }

  ping(playlistId: string, deviceId: string) {
    for (const device of this.#devices.get(playlistId) ?? [])
      if (device.deviceId === deviceId) device.pingedAt = Date.now();
  }
}
