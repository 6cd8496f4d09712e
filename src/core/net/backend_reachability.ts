/*
 * Turns failed or strange backend answers into a diagnosis, and the diagnosis into a report and
 * possibly an alert. Failures come in one at a time, and a diagnosis probes the backend and the
 * configured other servers side by side. Each probe ends in one word, which goes into the report
 * and decides about the alert. A raised alert starts a recheck every minute, until a healthy probe
 * or a response with status 200 ends it.
 */
import { Failure, type FailureCode } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import type { SessionStore } from '../auth/session_store.ts';
import { ChangeNotifier } from '../change_notifier.ts';
import { isYoungerThan, MINUTE_MS } from '../days.ts';
import type { DeviceRecord } from '../device_facts.ts';
import { createLog } from '../log.ts';
import { classifyNetworkError } from './network_error.ts';
import { askWhole, type WholeAnswer } from './whole_answer.ts';

export interface BackendReachabilityOptions {
  platform: Pick<Platform, 'http' | 'device'>;
  session: Pick<SessionStore, 'currentAccessToken' | 'currentUserId'>;
  device: DeviceRecord;
  environment: {
    readonly apiBaseUrl: string;
    readonly supabaseUrl: string;
    readonly supabaseAnonKey: string;
    /** Other servers that are probed to find where the connection breaks. Null when not configured. */
    readonly hostingEdgeUrl: string | null;
    readonly webSiteUrl: string | null;
  };
}

/**
 * Counted from the start of a diagnosis, and also after one that sent no report.
 */
const DIAGNOSIS_PAUSE_MS = 600_000;
const RECHECK_MS = MINUTE_MS;
const PROBE_MS = 8000;
const REPORT_MS = 10_000;
/**
 * Has no end anchor, so the start of the name is enough: tun0 and utun3 match, eth0 does not.
 */
const VPN_INTERFACE = /^(tun|ppp|wg|utun|ipsec|tap)\d*/;
/**
 * The codes that start a diagnosis. "format" is among them because `observeBackendResponse`
 * reports a page without JSON under that code.
 */
const NETWORK_FAILURES: ReadonlySet<FailureCode> = new Set([
  'dns',
  'format',
  'protocol',
  'refused',
  'reset',
  'socket',
  'timeout',
  'tls',
  'unreachable',
]);
const log = createLog('BackendReachability');

/**
 * Detects that this device cannot reach the backend, as opposed to ordinary errors, and warns while that
 * lasts. The diagnosis is reported to the accounts service, which is hosted separately.
 */
export class BackendReachability extends ChangeNotifier {
  /**
   * A plain field, so whoever sets it must notify the listeners. It keeps its last value when the
   * alert ends.
   */
  vpnDetected = false;
  readonly #options: BackendReachabilityOptions;
  #backendUnreachable = false;
  #isDiagnosing = false;
  #lastDiagnosisAt: number | null = null;
  #recheck: ReturnType<typeof setInterval> | undefined;

  constructor(options: BackendReachabilityOptions) {
    super();
    this.#options = options;
  }

  get backendUnreachable() {
    return this.#backendUnreachable;
  }

  /** Called with the response of every account request. */
  async observeBackendResponse(answer: WholeAnswer) {
    // An error status with JSON does neither: the alert stays as it is. A missing content type
    // counts as no JSON.
    if (answer.status === 200) this.clearBackendAlert();
    // A page without JSON comes from a proxy or a hotel's network.
    else if (!answer.header('content-type')?.includes('json'))
      await this.reportNetworkFailure(new Failure('format'));
  }

  /** Resolves when the diagnosis that it may start has ended. */
  async reportNetworkFailure(error: unknown) {
    if (!(error instanceof Failure) || !NETWORK_FAILURES.has(error.code) || this.#isDiagnosing) return;
    const now = Date.now();
    if (this.#lastDiagnosisAt !== null && isYoungerThan(DIAGNOSIS_PAUSE_MS, this.#lastDiagnosisAt, now))
      return;
    // Both are set before the first wait, so a failure that arrives meanwhile finds them and
    // returns.
    this.#isDiagnosing = true;
    this.#lastDiagnosisAt = now;
    try {
      await this.#diagnose(error);
    } catch (failure) {
      log('diagnosis not sent:', failure);
    } finally {
      this.#isDiagnosing = false;
    }
  }

  raiseBackendAlert() {
    // Leaves one timer running however often the alert is raised.
    clearInterval(this.#recheck);
    // A diagnosis can end after `dispose`, and nothing would stop a timer that starts then.
    if (this.isDisposed) return;
    this.#recheck = setInterval(() => void this.recheckBackendHealth(), RECHECK_MS);
    this.#show(true);
  }

  clearBackendAlert() {
    clearInterval(this.#recheck);
    this.#show(false);
  }

  async recheckBackendHealth() {
    // An unhealthy result changes nothing here: this method can end an alert but never raises one.
    const isHealthy = (await this.#probeBackend()) === 'ok';
    if (isHealthy) this.clearBackendAlert();
    return isHealthy;
  }

  /** Runs the check on the viewer's request. */
  async checkBackendNow() {
    const isHealthy = await this.recheckBackendHealth();
    if (!isHealthy) {
      // The viewer may have switched a VPN on or off since the diagnosis. `#show` is not involved,
      // so the listeners are told directly.
      this.vpnDetected = await this.detectVpn();
      this.notifyListeners();
    }
    return isHealthy;
  }

  override dispose() {
    clearInterval(this.#recheck);
    super.dispose();
  }

  async #diagnose(cause: Failure) {
    const { environment, session } = this.#options;
    const { hostingEdgeUrl, webSiteUrl, apiBaseUrl } = environment;
    // Any status will do as long as the header is there, because even an error page with it shows
    // that the edge was reached.
    const hasEdgeHeader = ({ headers }: WholeAnswer) => headers.some(([name]) => /^x-railway/i.test(name));
    // The probes and the lookup turn their failures into words, so one that fails does not cost
    // the results of the others.
    const [backend, edge, landing, addresses] = await Promise.all([
      this.#probeBackend(),
      hostingEdgeUrl ? this.#probe(hostingEdgeUrl, hasEdgeHeader) : 'none',
      webSiteUrl ? this.#probe(webSiteUrl, ({ status }) => status < 400) : 'none',
      this.#lookUp(new URL(apiBaseUrl).hostname),
    ]);
    // Read after the probes, so somebody who has signed out meanwhile gets neither a report nor an
    // alert.
    const userId = session.currentUserId();
    if (backend === 'ok' || !userId) return;
    // The report comes before the alert, so if it fails, the diagnosis ends without one.
    await this.#record({
      user_id: userId,
      trigger: classifyNetworkError(cause),
      backend,
      railway_edge: edge,
      landing,
      dns_ips: addresses.slice(0, 120),
    });
    // Probes once more, but only when the first results call for an alert, so a break that has
    // already passed raises none.
    if (!shouldRaiseAlert(backend, edge) || (await this.#probeBackend()) === 'ok') return;
    // Set before the alert, so that listeners see both values at once.
    this.vpnDetected = await this.detectVpn();
    this.raiseBackendAlert();
  }

  async #record(found: Record<string, string>) {
    const { platform, session, device, environment } = this.#options;
    const { locale } = await platform.device.facts();
    // `getTimezoneOffset` counts westward, hence the minus sign: two hours ahead of UTC gives -120
    // there and 120 here.
    const body = {
      ...found,
      platform: device.devicePlatform,
      app_version: device.appVersionString,
      country: regionOf(locale),
      time_zone: Intl.DateTimeFormat().resolvedOptions().timeZone.slice(0, 40),
      utc_offset_min: -new Date().getTimezoneOffset(),
    };
    const answer = await askWhole(
      platform.http,
      {
        address: `${environment.supabaseUrl}/rest/v1/client_reachability_events`,
        method: 'POST',
        headers: [
          ['apikey', environment.supabaseAnonKey],
          ['Authorization', `Bearer ${session.currentAccessToken() ?? environment.supabaseAnonKey}`],
          ['Content-Type', 'application/json'],
          ['Prefer', 'return=minimal'],
        ],
        body: JSON.stringify(body),
      },
      { timeoutMs: REPORT_MS },
    );
    // A refused report arrives as an ordinary answer, so it is turned into a failure for
    // `reportNetworkFailure` to log.
    if (answer.status >= 300) throw new Failure('unavailable');
  }

  #probeBackend() {
    const address = `${this.#options.environment.apiBaseUrl}/api/health`;
    // Status 200 is not enough, since a login page of a local network can send it too. Without the
    // quoted key in its body, such a page counts as "not_api".
    return this.#probe(address, ({ status, text }) => status === 200 && text.includes('"status"'));
  }

  /** "ok", or one word for what is wrong. */
  async #probe(address: string, isGood: (answer: WholeAnswer) => boolean) {
    try {
      const answer = await askWhole(this.#options.platform.http, { address }, { timeoutMs: PROBE_MS });
      if (isGood(answer)) return 'ok';
      return answer.status === 200 ? 'not_api' : `http_${answer.status}`;
    } catch (error) {
      return classifyNetworkError(error);
    }
  }

  #lookUp(host: string) {
    // Gives up to three addresses joined by commas, "none" for an empty list, or the word for the
    // failed lookup.
    return this.#options.platform.http
      .lookUp(host)
      .then((addresses) => addresses.slice(0, 3).join() || 'none', classifyNetworkError);
  }

  async detectVpn() {
    // If the interfaces cannot be read, the answer is that there is no VPN.
    const interfaces = await this.#options.platform.device.networkInterfaces().catch(() => []);
    // The name alone does not count: the interface must also hold an IPv4 address outside the
    // loopback range.
    return interfaces.some(
      ({ name, addresses }) =>
        VPN_INTERFACE.test(name) &&
        addresses.some((ip) => /^\d+(\.\d+){3}$/.test(ip) && !ip.startsWith('127.')),
    );
  }

  #show(isUnreachable: boolean) {
    // Rechecks and good responses repeat the same state, and listeners hear only of a change.
    if (this.#backendUnreachable === isUnreachable) return;
    this.#backendUnreachable = isUnreachable;
    this.notifyListeners();
  }
}

/** No alert is raised when the backend itself is down, because the connection is not at fault then. */
export const shouldRaiseAlert = (backend: string, edge: string) =>
  !backend.startsWith('http_5') && !(edge === 'ok' && ['timeout', 'socket', 'other'].includes(backend));

function regionOf(locale: string) {
  try {
    // "pt-BR" gives "BR" and "pt" gives null. A malformed tag such as "pt_BR" makes the
    // constructor throw, which also ends in null.
    return new Intl.Locale(locale).region ?? null;
  } catch {
    return null;
  }
}
