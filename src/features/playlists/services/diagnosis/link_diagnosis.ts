import { createLog } from '#core/log.ts';
import { classifyNetworkError } from '#core/net/network_error.ts';
import { askWhole } from '#core/net/whole_answer.ts';
import { toFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { Http } from '#platform/platform.ts';
import { normalizeUrl } from '#provider/normalize_url.ts';
import { isPage } from '#text/answer_start.ts';
import { decodeText } from '#text/decode_text.ts';
import { isRefusal, type KnownPlayers, mayBeRefusal, providerUserAgents } from '#text/provider_agents.ts';
import type { PlaylistType } from '../playlist.ts';
import type { XtreamAccountCheck } from './account_check.ts';
import type { LinkDiagnosisResult } from './link_diagnosis_result.ts';
import { precheckLink } from './precheck_link.ts';
import { classifyProbeResponse, detectBotCheckpoint, type ProbeResponse } from './read_probe.ts';

const log = createLog('PlaylistLinkDiagnosis');

/** The time allowed for all probes together, and the hard limit for the whole diagnosis. */
const BUDGET_MS = 8000;
const LATEST_MS = 9000;
const FIRST_PROBE_MS = 5000;
const NEXT_PROBE_MS = 3000;
const SHORTEST_PROBE_MS = 1000;
const LONGEST_LOOK_UP_MS = 3000;
const PROBE_BYTES = 8192;

export interface LinkDiagnosisInput {
  type: PlaylistType;
  /** As the viewer typed it. */
  url: string;
  username: string;
  password: string;
}
export interface PlaylistLinkDiagnosisOptions {
  http: Pick<Http, 'request' | 'lookUp'>;
  /** Host names that are known to exist: when none of them is found either, there is no network. */
  referenceHosts: readonly string[];
  players?: KnownPlayers;
}
/** The time that all steps of one diagnosis share. */
class Budget {
  readonly #startedAt = Date.now();
  readonly #late = new AbortController();
  readonly #timer = setTimeout(() => this.#late.abort(), LATEST_MS);
  readonly signal = this.#late.signal;

  get restMs() {
    return BUDGET_MS - (Date.now() - this.#startedAt);
  }
  within(least: number, most: number) {
    return Math.min(Math.max(this.restMs, least), most);
  }
  /** Also aborts running requests. */
  end() {
    clearTimeout(this.#timer);
    this.#late.abort();
  }
}

/**
 * Finds out from this device why a playlist cannot be used. Never rejects, and takes nine seconds at most.
 */
export class PlaylistLinkDiagnosis {
  constructor(private readonly options: PlaylistLinkDiagnosisOptions) {}

  /** `check` is what the device already knows of the Xtream account. */
  async diagnose(
    input: LinkDiagnosisInput,
    check: XtreamAccountCheck | null = null,
  ): Promise<LinkDiagnosisResult> {
    const { type } = input;
    const malformed = precheckLink(type, input.url);
    if (malformed) return malformed;
    return this.#inTime(type, (budget) => this.#probe(input, check, budget));
  }

  /** With the probe "m3u_ok", the device can read this playlist by itself. */
  async checkM3uOnDevice(link: string): Promise<LinkDiagnosisResult> {
    const address = normalizeUrl(link);
    if (!URL.canParse(address)) return { kind: 'not_a_playlist', code: 'no_host', type: 'm3u' };
    return this.#inTime('m3u', (budget) => this.#askAddress(address, 'm3u', budget));
  }

  async #inTime(
    type: PlaylistType,
    probe: (budget: Budget) => Promise<LinkDiagnosisResult>,
  ): Promise<LinkDiagnosisResult> {
    const budget = new Budget();
    try {
      return await waitAtMost(LATEST_MS, probe(budget), { kind: 'unknown', code: 'budget', type } as const);
    } catch (error) {
      log('diagnosis failed:', toFailure(error).code);
      return { kind: 'unknown', code: budget.signal.aborted ? 'budget' : 'error', type };
    } finally {
      budget.end();
    }
  }

  async #probe(
    { type, url, username, password }: LinkDiagnosisInput,
    check: XtreamAccountCheck | null,
    budget: Budget,
  ): Promise<LinkDiagnosisResult> {
    const address = normalizeUrl(url);
    if (!URL.canParse(address)) return { kind: 'not_a_playlist', code: 'no_host', type };
    const host = new URL(address).hostname;
    const verdict = check && verdictFromAccountCheck(check, host, type);
    const isAboutAccount = verdict?.kind === 'credentials_refused' || verdict?.kind === 'expired';
    if (verdict && (type === 'xtream' || isAboutAccount))
      return verdict.kind === 'dns_not_found' ? this.#diagnoseHost(host, type, budget) : verdict;
    if (type !== 'xtream') return this.#askAddress(address, type, budget);

    const [name, secret] = [username.trim(), password.trim()];
    if (!name || !secret) return { kind: 'unknown', code: 'no_credentials', type };
    const account = new URLSearchParams({ username: name, password: secret });
    return this.#askAddress(`${address.replace(/\/+$/, '')}/player_api.php?${account}`, type, budget);
  }

  /** Tries the user agents of known players in turn, for as long as that may help. For lists, the host does that. */
  async #askAddress(address: string, type: PlaylistType, budget: Budget): Promise<LinkDiagnosisResult> {
    const host = new URL(address).hostname;
    let last: ProbeResponse | null = null;
    let word = 'other';
    const userAgents = type === 'm3u' ? [null] : providerUserAgents;
    for (const [attempt, userAgent] of userAgents.entries()) {
      if (attempt > 0 && budget.restMs < SHORTEST_PROBE_MS) break;
      const isLast = attempt === userAgents.length - 1;
      const mostMs = userAgent ? (attempt === 0 ? FIRST_PROBE_MS : NEXT_PROBE_MS) : BUDGET_MS;
      const limitMs = budget.within(SHORTEST_PROBE_MS, mostMs);
      try {
        const response = await this.#fetchProbe(address, userAgent, limitMs, budget.signal);
        const answer = { status: response.status, isPage: isPage(response.body) };
        const isForPlayer = isRefusal(response.status) || (type === 'xtream' && mayBeRefusal(answer));
        if (userAgent && type === 'xtream' && response.status < 300 && !answer.isPage)
          this.options.players?.remember(address, userAgent);
        if (isLast || !isForPlayer || detectBotCheckpoint(response))
          return classifyProbeResponse(response, type, host);
        last = response;
      } catch (error) {
        if (budget.signal.aborted) throw error;
        word = classifyNetworkError(toFailure(error));
        if ((word === 'reset' || word === 'socket') && !isLast) continue;
        if (last) break;
        return word === 'dns'
          ? this.#diagnoseHost(host, type, budget)
          : classifyNetworkWord(word, host, type);
      }
    }
    return last ? classifyProbeResponse(last, type, host) : classifyNetworkWord(word, host, type);
  }

  async #fetchProbe(
    address: string,
    userAgent: string | null,
    limitMs: number,
    signal: AbortSignal,
  ): Promise<ProbeResponse> {
    const probe = { address, maxBytes: PROBE_BYTES };
    const headers: [string, string][] = [
      ['User-Agent', userAgent ?? ''],
      ['Accept', '*/*'],
    ];
    const { http } = this.options;
    const answer = await (userAgent
      ? askWhole(
          http,
          { ...probe, headers, connectMs: limitMs, headMs: limitMs, bodyMs: limitMs },
          { signal },
        )
      : askWhole(http, { ...probe, list: 'shared' }, { signal, timeoutMs: limitMs }));
    const body = decodeText(answer.bytes, answer.contentType);
    return { status: answer.status, header: (name) => answer.header(name), body };
  }

  /** A name that is not found may also mean that there is no network. */
  async #diagnoseHost(host: string, type: PlaylistType, budget: Budget): Promise<LinkDiagnosisResult> {
    const limitMs = budget.within(SHORTEST_PROBE_MS, LONGEST_LOOK_UP_MS);
    const isFound = (name: string) =>
      waitAtMost(
        limitMs,
        this.options.http.lookUp(name).then(
          (addresses) => addresses.length > 0,
          () => false,
        ),
        false,
      );
    const [isThere, ...others] = await Promise.all([host, ...this.options.referenceHosts].map(isFound));
    if (isThere) return { kind: 'unknown', code: 'dns_flaky', type, host, deviceProbe: 'dns' };
    return others.includes(true)
      ? { kind: 'dns_not_found', type, host, deviceProbe: 'dns_nxdomain' }
      : { kind: 'unknown', code: 'offline', type, host, deviceProbe: 'dns' };
  }
}

function classifyNetworkWord(word: string, host: string, type: PlaylistType): LinkDiagnosisResult {
  if (word === 'dns') return { kind: 'dns_not_found', type, host, deviceProbe: word };
  if (word === 'tls') return { kind: 'untrusted', code: word, type, host, deviceProbe: word };
  const isSilence = ['timeout', 'refused', 'reset', 'unreachable', 'socket'].includes(word);
  return { kind: isSilence ? 'unreachable' : 'unknown', code: word, type, host, deviceProbe: word };
}

/** Returns null when the check is inconclusive. */
function verdictFromAccountCheck(
  { ok, banned, errorCode, expiresAt }: XtreamAccountCheck,
  host: string,
  type: PlaylistType,
): LinkDiagnosisResult | null {
  const about = { type, host };
  if (ok) return { ...about, kind: 'ok_on_device', code: 'xtream' };
  if (banned) return { ...about, kind: 'credentials_refused', code: 'banned' };
  switch (errorCode) {
    case 'expired':
      return { ...about, kind: 'expired', code: 'xtream', expiresAt };
    case 'auth_failed':
      return { ...about, kind: 'credentials_refused', code: 'auth_0' };
    case 'http_401':
      return { ...about, kind: 'credentials_refused', code: errorCode };
    case 'timeout':
      return { ...about, kind: 'unreachable', code: errorCode };
    case 'empty_field':
    case 'malformed_host':
      return { ...about, kind: 'not_a_playlist', code: 'malformed' };
  }
  const word = /^network:(.+)/.exec(errorCode ?? '')?.[1];
  // A connection that breaks once may hold the next time.
  return word && word !== 'reset' && word !== 'socket' ? classifyNetworkWord(word, host, type) : null;
}
