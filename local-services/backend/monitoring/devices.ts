import { createMiddleware } from 'hono/factory';
import { addressOf, type SignedIn } from '../calls.ts';
import { answer, routes } from '../routes.ts';

const KEPT = 20;
/** A device's last activity is written at most this often. */
const PRECISION_MS = 60_000;

interface Device {
  deviceId: string;
  deviceName: string | undefined;
  deviceType: string | undefined;
  platform: string | undefined;
  ipAddress: string | undefined;
  lastActiveAt: string;
}

/** Notes which devices call the backend. */
export const noteDevice = createMiddleware<SignedIn>(async (context, next) => {
  const { household } = context.var;
  const header = (name: string) => context.req.header(name)?.slice(0, 100);
  const deviceId = header('X-Device-Id');
  const devices = deviceId ? household.list<Device>('devices') : [];
  const known = devices.find((device) => device.deviceId === deviceId);
  if (deviceId && !(known && Date.now() - Date.parse(known.lastActiveAt) < PRECISION_MS)) {
    const device: Device = {
      deviceId,
      deviceName: header('X-Device-Name'),
      deviceType: header('X-Device-Type'),
      platform: header('X-Platform'),
      ipAddress: addressOf(context),
      lastActiveAt: new Date().toISOString(),
    };
    const written = household.put(
      'devices',
      [device, ...devices.filter((other) => other !== known)].slice(0, KEPT),
    );
    // The call itself does not wait for the disk.
    written.catch((error) => console.error('[services] device not noted:', error));
  }
  await next();
});

export const deviceRoutes = () =>
  routes().get('/me/subscription/devices', (context) =>
    answer(context, { devices: context.var.household.list<Device>('devices') }),
  );
