import { X509Certificate } from 'node:crypto';
import {
  checkServerIdentity,
  type DetailedPeerCertificate,
  rootCertificates,
  type TLSSocket,
} from 'node:tls';

const LONGEST_CHAIN = 10;
const EXPIRED = 'CERT_HAS_EXPIRED';

/** Hosts of the viewer's providers, whose certificates may have expired. */
const providerHosts = new Set<string>();
export function forgiveExpiry(address: string) {
  if (URL.canParse(address)) providerHosts.add(new URL(address).hostname);
}
export const forgivesExpiry = (address: string) => providerHosts.has(new URL(address).hostname);

/** The connection must not reuse a session, because a reused one shows no certificate. */
export const UNVERIFIED = { rejectUnauthorized: false, maxCachedSessions: 0 } as const;

/**
 * Returns why an `UNVERIFIED` connection cannot be trusted, or null. The date alone is forgiven. OpenSSL
 * calls an impostor's certificate expired too, so the host name and all signatures are checked here.
 */
export function certificateFault(
  socket: TLSSocket,
  hostname: string,
  roots: readonly string[] = rootCertificates,
) {
  if (socket.authorized) return null;
  // Node's types call it an error, but it is the error's code.
  const code = String(socket.authorizationError);
  const certificate = socket.getPeerCertificate(true);
  const isOnlyExpired =
    code === EXPIRED && !checkServerIdentity(hostname, certificate) && leadsTo(roots, certificate);
  return isOnlyExpired ? null : Object.assign(new Error(code), { code });
}

function leadsTo(roots: readonly string[], certificate: DetailedPeerCertificate, length = 1): boolean {
  const own = new X509Certificate(certificate.raw);
  const isSignedBy = (issuer: X509Certificate) =>
    issuer.ca && own.checkIssued(issuer) && own.verify(issuer.publicKey);
  if (roots.some((root) => isSignedBy(new X509Certificate(root)))) return true;
  // The last one is its own issuer, or has none.
  const { issuerCertificate: next } = certificate;
  if (!next || next === certificate || length === LONGEST_CHAIN) return false;
  return isSignedBy(new X509Certificate(next.raw)) && leadsTo(roots, next, length + 1);
}
