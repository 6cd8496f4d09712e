import { createMiddleware } from 'hono/factory';
import { isYoungerThan, MINUTE_MS } from '../../durations.ts';
import { reportBug } from '../../report_bug.ts';
import { addressOf, type SignedIn } from '../calls.ts';
import type { Household } from '../household.ts';
import { activePlaylistOf, type Playlist } from '../playlists.ts';
import { PLAYLIST_KINDS } from '../provider_clients/playlist_kinds.ts';
import { answer, routes } from '../routes.ts';

const KEPT = 20;
/** A device's last activity is written at most this often. */
const PRECISION_MS = MINUTE_MS;
/** An idle application calls the backend more often than that. */
const IN_USE_MS = 15 * MINUTE_MS;

interface Device {
  deviceId: string;
  deviceName: string | undefined;
  deviceType: string | undefined;
  ipAddress: string | undefined;
  lastActiveAt: string;
  profileId?: string | undefined;
  /** What it shows, which need not be the active playlist any more. */
  playlistId?: string | undefined;
}

const isActive = ({ lastActiveAt }: Device) => isYoungerThan(IN_USE_MS, Date.parse(lastActiveAt));

export const isInUse = (household: Household) => household.list<Device>('devices').some(isActive);

/**
 * Whether a device reads this portal. Many portals keep one session for each set-top box, so another one of
 * the backend would end the viewer's. Meanwhile the device reports how the portal works.
 */
export function isUsedByDevice(household: Household, { id, type }: Playlist) {
  if (!PLAYLIST_KINDS[type].isReadByDevices) return false;
  const profiles = household.profiles();
  return household.list<Device>('devices').some((device) => {
    const profile = profiles.find((one) => one.id === device.profileId) ?? profiles[0]!;
    return isActive(device) && (device.playlistId ?? activePlaylistOf(household, profile)?.id) === id;
  });
}

/** Notes which devices call the backend. */
export const noteDevice = createMiddleware<SignedIn>(async (context, next) => {
  const { household } = context.var;
  const header = (name: string) => context.req.header(name)?.slice(0, 100);
  const deviceId = header('X-Device-Id');
  const devices = deviceId ? household.list<Device>('devices') : [];
  const known = devices.find((device) => device.deviceId === deviceId);
  const profileId = header('X-Profile-Id');
  const playlistId = header('X-Playlist-Id') ?? known?.playlistId;
  const isCurrent = known && isYoungerThan(PRECISION_MS, Date.parse(known.lastActiveAt));
  if (deviceId && !(isCurrent && known.profileId === profileId && known.playlistId === playlistId)) {
    const device: Device = {
      deviceId,
      deviceName: header('X-Device-Name'),
      deviceType: header('X-Device-Type'),
      ipAddress: addressOf(context),
      lastActiveAt: new Date().toISOString(),
      profileId,
      playlistId,
    };
    const written = household.put(
      'devices',
      [device, ...devices.filter((other) => other !== known)].slice(0, KEPT),
    );
    // The call itself does not wait for the disk.
    written.catch((error) => reportBug('device not noted:', error));
  }
  await next();
});

export const deviceRoutes = () =>
  routes().get('/me/subscription/devices', (context) =>
    answer(context, { devices: context.var.household.list<Device>('devices') }),
  );
