import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import { PortalClient, type PortalClientOptions } from '#provider/portal/portal_client.ts';
import { portalCredentials } from '#provider/portal/portal_credentials.ts';
import { PortalRefusal } from '#provider/portal/portal_session.ts';

const REQUEST_MS = 5000;
const CHECK_MS = 10_000;

export interface PortalCheck {
  readonly ok: boolean;
  /** Why the portal refuses this MAC address, in its own words. */
  readonly refusal: string | null;
}

/** Checks whether the portal accepts this MAC address, without disturbing the active playlist. Never rejects. */
export async function checkMacPortalOnDevice(
  { platform, work }: Pick<PortalClientOptions, 'platform' | 'work'>,
  portalUrl: string,
  macAddress: string,
): Promise<PortalCheck> {
  const client = new PortalClient({ platform, work });
  client.requestTimeoutMs = REQUEST_MS;
  client.setPortalCredentials(portalCredentials(portalUrl, macAddress));
  try {
    return { ok: await waitAtMost(CHECK_MS, client.ensurePortalSession(), false), refusal: null };
  } catch (error) {
    ignoreExpectedFailure(error);
    return { ok: false, refusal: error instanceof PortalRefusal ? error.message : null };
  } finally {
    client.dispose();
  }
}
