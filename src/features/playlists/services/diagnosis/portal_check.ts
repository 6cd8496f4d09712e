import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import { portalCredentials } from '#provider/portal/portal_credentials.ts';
import {
  StalkerPortalClient,
  type StalkerPortalClientOptions,
} from '#provider/portal/stalker_portal_client.ts';

const REQUEST_MS = 5000;
const CHECK_MS = 10_000;

/** Checks whether the portal accepts this MAC address, without disturbing the active playlist. Never rejects. */
export async function checkMacPortalOnDevice(
  { platform, work }: Pick<StalkerPortalClientOptions, 'platform' | 'work'>,
  portalUrl: string,
  macAddress: string,
) {
  const client = new StalkerPortalClient({ platform, work });
  client.requestTimeoutMs = REQUEST_MS;
  client.setPortalCredentials(portalCredentials(portalUrl, macAddress));
  try {
    return await waitAtMost(CHECK_MS, client.ensurePortalSession(), false);
  } catch (error) {
    ignoreExpectedFailure(error);
    return false;
  } finally {
    client.dispose();
  }
}
