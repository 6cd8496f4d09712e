import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import { PortalClient, type PortalClientOptions } from '#provider/portal/portal_client.ts';
import { portalCredentials } from '#provider/portal/portal_credentials.ts';
import { NoPortal, PortalRefusal } from '#provider/portal/portal_session.ts';

const REQUEST_MS = 5000;
const CHECK_MS = 10_000;

export interface MacAddressCheck {
  readonly ok: boolean;
  /** Why the portal refuses this MAC address, in its own words. */
  readonly refusal: string | null;
  /** Whether a server answers that is no portal. */
  readonly isNoPortal: boolean;
}

/**
 * Checks whether the portal accepts this MAC address, without disturbing the active playlist. Never rejects.
 */
export async function checkMacPortalOnDevice(
  { platform, work }: Pick<PortalClientOptions, 'platform' | 'work'>,
  portalUrl: string,
  macAddress: string,
): Promise<MacAddressCheck> {
  const client = new PortalClient({ platform, work });
  client.requestTimeoutMs = REQUEST_MS;
  client.setPortalCredentials(portalCredentials(portalUrl, macAddress));
  try {
    const ok = await waitAtMost(CHECK_MS, client.ensurePortalSession(), false);
    return { ok, refusal: null, isNoPortal: false };
  } catch (error) {
    ignoreExpectedFailure(error);
    const refusal = error instanceof PortalRefusal ? error.message : null;
    return { ok: false, refusal, isNoPortal: error instanceof NoPortal };
  } finally {
    client.dispose();
  }
}
