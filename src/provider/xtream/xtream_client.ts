import { leftOf, MINUTE_MS } from '#core/days.ts';
import { Latest } from '#core/latest.ts';
import { createLog } from '#core/log.ts';
import { askWhole } from '#core/net/whole_answer.ts';
import { isObject } from '#core/read_values.ts';
import { orNull, toFailure } from '#core/services/failure.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { pause } from '#core/wait_at_most.ts';
import { Failure, type FilePath, type HttpRequest } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import { KnownPlayers } from '#text/provider_agents.ts';
import { type NoAnswer, type RefusalReason, readProviderAnswer, rowsIn } from '#text/provider_answer.ts';
import { filmDetailFromXtreamInfo } from '../catalogue/film_detail.ts';
import type { GroupingOptions } from '../catalogue/group_rows.ts';
import type { CatalogueItems } from '../catalogue/records.ts';
import { type ReuseItem, receiveItems } from '../catalogue/send_items.ts';
import { xtreamSizeLimit } from '../m3u/m3u_size_limit.ts';
import type { ProviderClient } from '../provider_client.ts';
import { ACCOUNT, ProviderHealth } from '../provider_health.ts';
import type { ProviderWork } from '../provider_work.ts';
import { joinParts } from './long_answer.ts';
import { parseXtreamSeriesInfo } from './series_info.ts';
import {
  catchUpAddress,
  isSameAccount,
  liveAddress,
  otherLiveAddresses,
  playerApiAddress,
  videoAddress,
  type XtreamCredentials,
} from './xtream_credentials.ts';
import { XtreamGuide } from './xtream_guide.ts';
import type { ListSum } from './xtream_jobs.ts';

const log = createLog('Xtream');

const TIMEOUT_MS = 12_000;
/** Some servers collect a list for half a minute before they send its first byte. */
const LIST_TIMEOUT_MS = MINUTE_MS;
const TOO_MANY_REQUESTS = 429;
/** Strict servers count the requests of ten seconds or a minute. */
const REST_MS = 30_000;
const LIST_RETRIES_MS = [10_000, 20_000, 30_000];
const QUICK_TIMEOUT_MS = 4000;
/** Responses up to this size are parsed on the page, which takes a millisecond or two. */
const LONG_ANSWER_BYTES = 256 * 1024;

/** What is longer and unusable is part of a list. */
const LONGEST_PAGE_BYTES = 100_000;

const LIST_ACTIONS = {
  movie: 'get_vod_streams',
  series: 'get_series',
  channel: 'get_live_streams',
} satisfies Record<CatalogueKind, string>;

/** Requests that get as much time as they may need: those of the lists and their categories. */
const PATIENT_ACTION = /^get_(?:live|vod|series)(?:_streams|_categories)?$/;

type Parameters = Readonly<Record<string, string>>;
type Reply = { status: number; bytes: number } & ({ kind: 'ok' | 'too-large' } | NoAnswer);

export interface XtreamClientOptions {
  platform: Pick<Platform, 'http'>;
  work: ProviderWork;
  /** Omitted by a client that only checks an account. */
  health?: ProviderHealth;
  /** A longer list is refused. */
  mostBytes?: number;
  players?: KnownPlayers;
  /** Waits before a list is asked for again. */
  wait?: (ms: number) => Promise<void>;
}

interface FetchedList<Item> {
  readonly items: Item[];
  readonly storedAt: FilePath | null;
  readonly checksum: string | null;
  /** It has the known checksum, so it was not read. */
  readonly isUnchanged: boolean;
}

/**
 * The client of the active playlist's Xtream server. Methods return null when there is no account, when the
 * provider refuses or is unreachable, or when the account changed meanwhile.
 */
export class XtreamClient implements ProviderClient {
  readonly listsAll = true;
  readonly linksExpire = false;
  readonly hasExactAddresses = false;
  readonly guide = new XtreamGuide(this);
  /** Bytes received, by action. */
  readonly bytesByAction = new Map<string, number>();
  readonly #platform: XtreamClientOptions['platform'];
  readonly #work: ProviderWork;
  readonly #mostBytes: number;
  readonly #logins = new Latest();
  #login = this.#logins.next();
  #credentials: XtreamCredentials | null = null;
  #generation = 0;
  #overaskedAt = 0;
  readonly #health: ProviderHealth;
  readonly #players: KnownPlayers;
  readonly #wait: (ms: number) => Promise<void>;

  constructor({
    platform,
    work,
    health = new ProviderHealth(),
    mostBytes = xtreamSizeLimit('high'),
    players = new KnownPlayers(),
    wait = pause,
  }: XtreamClientOptions) {
    this.#mostBytes = mostBytes;
    this.#platform = platform;
    this.#work = work;
    this.#health = health;
    this.#players = players;
    this.#wait = wait;
  }

  get credentials() {
    return this.#credentials;
  }
  get generation() {
    return this.#generation;
  }

  setCredentials(credentials: XtreamCredentials | null) {
    const isKnown = isSameAccount(credentials, this.#credentials);
    this.#credentials = credentials;
    if (isKnown) return;
    if (!credentials) log('credentials cleared');
    this.#generation++;
    this.#overaskedAt = 0;
    this.#login = this.#logins.next();
    this.#health.reset();
  }

  /** Whether the provider has said that it is asked too much. Whatever can wait should. */
  get isOverasked() {
    return this.#restLeftMs > 0;
  }

  /** Fails when the provider cannot be asked. */
  async playerApi(
    action: string,
    parameters?: Parameters,
    options?: { timeoutMs: number },
  ): Promise<unknown> {
    const reply = await this.#askWhole(action, parameters, options);
    return reply?.kind === 'ok' ? reply.value : null;
  }

  #askWhole(action: string, parameters: Parameters = {}, { timeoutMs } = { timeoutMs: TIMEOUT_MS }) {
    return this.#ask(action, parameters, async (question, signal) => {
      const whole = await askWhole(this.#platform.http, question, { timeoutMs, signal });
      const { status, bytes, contentType } = whole;
      const facts = { status, bytes: bytes.length };
      if (status !== 200 || bytes.length < LONG_ANSWER_BYTES)
        return { ...facts, ...readProviderAnswer(whole) };
      const { items, answer } = await this.#work.list('decodeLongAnswer', { bytes, contentType }, signal);
      return answer.kind === 'ok'
        ? { ...facts, ...answer, value: joinParts(items) }
        : { ...facts, ...answer };
    });
  }

  /**
   * A short list, such as that of the categories. Null when the provider sends none, or cannot be asked. Fails when it
   * refuses the list.
   */
  async rowsOf(action: string) {
    const ask = () => this.#askWhole(action, {}, { timeoutMs: LIST_TIMEOUT_MS });
    const reply = await this.#repeatWhenOverasked(ask).catch(orNull);
    if (isListRefused(reply)) throw new Failure('list-refused');
    return reply?.kind === 'ok' ? rowsIn(reply.value) : null;
  }

  /** Like `playerApi`, but returns null instead of rejecting. */
  async xtreamAction(action: string, parameters: Parameters = {}) {
    if (!this.#credentials) log(action, 'skipped: no credentials yet');
    return this.playerApi(action, parameters).catch(orNull);
  }

  /**
   * Films, series or channels, fetched and grouped in a worker, which also stores them at `path`. Fails when
   * the provider cannot be asked or refuses the list, or when it is too large.
   */
  async fetchList<Kind extends CatalogueKind>(
    kind: Kind,
    options: GroupingOptions & {
      path?: FilePath | null;
      parameters?: Parameters;
      reuseItem?: ReuseItem;
      sum?: ListSum | null;
    } = {},
  ): Promise<FetchedList<CatalogueItems[Kind]> | null> {
    const { parameters = {}, reuseItem, ...rest } = options;
    const ask = () =>
      this.#ask(LIST_ACTIONS[kind], parameters, async (question, signal) => {
        // A long list may take its time as long as it keeps coming.
        const patient = { ...question, headMs: LIST_TIMEOUT_MS, bodyMs: TIMEOUT_MS };
        const { items, answer } = await this.#work.list(
          'fetchXtreamList',
          { question: patient, kind, mostBytes: this.#mostBytes, ...rest },
          signal,
          receiveItems(kind, reuseItem),
        );
        return { ...answer, items };
      });
    const reply = await this.#repeatWhenOverasked(ask);
    if (reply?.kind === 'too-large') throw new Failure('too-large');
    if (isListRefused(reply)) throw new Failure('list-refused');
    if (reply?.kind !== 'ok') return null;
    const { items, storedAt, checksum, isUnchanged } = reply;
    return { items, storedAt, checksum, isUnchanged };
  }

  async filmDetail(streamId: number) {
    const parameters = { vod_id: String(streamId) };
    const answer = await this.playerApi('get_vod_info', parameters, { timeoutMs: QUICK_TIMEOUT_MS }).catch(
      orNull,
    );
    const isFilled = isObject(answer) && Object.keys(answer).length > 0;
    return isFilled ? filmDetailFromXtreamInfo(answer, streamId) : null;
  }

  async seriesDetail(seriesId: number) {
    return parseXtreamSeriesInfo(await this.fetchXtreamSeriesInfo(seriesId).catch(orNull));
  }

  /** Fails when the provider cannot be asked. */
  async fetchXtreamSeriesInfo(seriesId: number) {
    const answer = await this.playerApi('get_series_info', { series_id: String(seriesId) });
    return isObject(answer) ? answer : null;
  }

  async liveStreamUrl(streamId: number) {
    return this.#credentials && liveAddress(this.#credentials, streamId);
  }

  otherLiveFormats(address: string) {
    return this.#credentials ? otherLiveAddresses(this.#credentials, address) : [];
  }

  async timeshiftUrl(streamId: number, durationMinutes: number, start: string) {
    return this.#credentials && catchUpAddress(this.#credentials, streamId, durationMinutes, start);
  }

  async filmStreamUrl(streamId: number, extension: string) {
    return this.#credentials && videoAddress(this.#credentials, 'movie', streamId, extension);
  }

  async episodeStreamUrl(episodeId: number, extension: string) {
    return this.#credentials && videoAddress(this.#credentials, 'series', episodeId, extension);
  }

  dispose() {
    this.#logins.cancel();
  }

  get #restLeftMs() {
    return leftOf(REST_MS, this.#overaskedAt);
  }

  /** Lists are what everything else waits for, so one that came too soon is asked for again by itself. */
  async #repeatWhenOverasked<R extends Reply>(ask: () => Promise<R | null>) {
    const { generation } = this;
    // This holds the viewer as well.
    if (this.isOverasked) await this.#wait(this.#restLeftMs);
    if (generation !== this.generation) return null;
    let reply = await ask();
    for (const waitMs of LIST_RETRIES_MS) {
      if (reply?.status !== TOO_MANY_REQUESTS) break;
      await this.#wait(waitMs);
      if (generation !== this.generation) return null;
      reply = await ask();
    }
    return reply;
  }

  /** Sends the request unless the provider's health forbids it, and records the outcome. */
  async #ask<R extends Reply>(
    action: string,
    parameters: Parameters,
    ask: (question: HttpRequest, signal: AbortSignal) => Promise<R>,
  ): Promise<R | null> {
    const account = this.#credentials;
    if (!account) return null;
    const permission = this.#health.mayAsk();
    if (permission === 'unreachable') log(action, 'skipped: provider unreachable from this device');
    if (permission !== 'yes') return null;

    const login = this.#login;
    const generation = this.#generation;
    const address = playerApiAddress(account, action, parameters);
    try {
      const askAs = async (userAgent: string) => {
        const reply = await ask(
          { address, headers: [['User-Agent', userAgent]], maxBytes: this.#mostBytes },
          login.signal,
        );
        const { status, bytes, kind } = reply;
        this.bytesByAction.set(action, (this.bytesByAction.get(action) ?? 0) + bytes);
        return { reply, status, isPage: kind === 'unusable' && bytes < LONGEST_PAGE_BYTES };
      };
      const isList = action === ACCOUNT || PATIENT_ACTION.test(action);
      const { reply } = await this.#players.ask(address, askAs, { isList });
      if (!login.isCurrent) return this.#ignore(generation);
      if (reply.status === TOO_MANY_REQUESTS) this.#overaskedAt = Date.now();
      if (reply.kind === 'ok') this.#health.succeeded();
      else if (reply.kind === 'refused') this.#noteRefusal(action, reply.reason);
      else this.#health.answered();
      return reply;
    } catch (error) {
      if (!login.isCurrent) return this.#ignore(generation);
      const isOnline = await this.#platform.http.hasInternetFor(address);
      if (!login.isCurrent) return this.#ignore(generation);
      // A server that is slow with its guide may still be sending the lists.
      const isPatient = PATIENT_ACTION.test(action);
      if (isPatient || toFailure(error).code !== 'timeout') this.#health.failed(error, isOnline);
      throw error;
    }
  }

  #noteRefusal(action: string, reason: RefusalReason) {
    // Busy servers may say that a login is wrong, but not that the account has ended.
    if (reason !== 'request' && reason !== 'login')
      return void this.#health.accountRefused({ hasReason: true });
    const isDoubtful = this.#health.refused(reason === 'request' ? action : ACCOUNT);
    if (isDoubtful) void this.xtreamAction(ACCOUNT);
  }

  #ignore(generation: number) {
    log(`stale block outcome ignored (gen ${generation})`);
    return null;
  }
}

/** What concerns the account is known to `ProviderHealth`. */
const isListRefused = (reply: Reply | null) => reply?.kind === 'refused' && reply.reason === 'request';
