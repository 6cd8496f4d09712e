import type * as Api from '#api/index.ts';
import { Failure } from '#platform/contract.ts';
import type { Http } from '#platform/platform.ts';
import type { SessionStore } from '../auth/session_store.ts';
import { isYoungerThan, MINUTE_MS } from '../days.ts';
import type { DeviceRecord } from '../device_facts.ts';
import { EventStream } from '../event_stream.ts';
import { createLog } from '../log.ts';
import { rowOf } from '../read_values.ts';
import { orNull } from '../services/failure.ts';
import { waitAtMost } from '../wait_at_most.ts';
import { BackendOutage } from './backend_outage.ts';
import type { FilledPath } from './path_to.ts';
import { type BackendAnswer, readEnvelope } from './response_envelope.ts';
import { type AskOptions, askWhole, type WholeAnswer } from './whole_answer.ts';

export interface CallOptions extends AskOptions {
  /** Added to the default headers, or replacing them. */
  headers?: Record<string, string>;
  /** Sends no token, for calls that need no user. */
  withoutToken?: boolean;
  /** The response holds stream ids or what belongs to them, so one about another playlist counts as none. */
  isAboutPlaylist?: boolean;
  /**
   * The call changes what belongs to stream ids, so it is not sent if the backend would
   * apply it to another playlist.
   */
  changesPlaylist?: boolean;
  /** Adds a timestamp and a nonce, so that the request cannot be replayed. */
  isSigned?: boolean;
}
type CallAt<Verb extends Api.Method, Template extends string> = Api.Calls[keyof Api.Calls &
  `${Verb} ${Template}`];
/** A path of the contract. One with identifiers or values comes from `pathTo`. */
export type PathFor<Template extends string> =
  FilledPath<Template> | (Template & (Template extends `${string}:${string}` ? never : Template));
/** Bytes travel as they are, with their content type among the headers; anything else as JSON. */
type BodyOf<Known extends Api.Call> = (Known extends { body: infer Body } ? Body : undefined) | Uint8Array;
type DataOf<Known extends Api.Call> = Known extends { data: infer Data } ? Data : unknown;
type AnswerTo<Known extends Api.Call> = Promise<BackendAnswer<DataOf<Known>>>;
/** The members that `data` has by the contract. */
export type MembersAt<Template extends GetPath> = Api.Unread<DataOf<CallAt<'GET', Template>>>;
export type GetPath = Api.PathOf<keyof Api.Calls, 'GET'>;
export type PostPath = Api.PathOf<keyof Api.Calls, 'POST'>;
export type PostBody<Template extends PostPath> = BodyOf<CallAt<'POST', Template>>;

export interface BackendClientOptions {
  http: Pick<Http, 'request'>;
  /** The base address of all paths, ending in "/api". */
  backendApiBase: string;
  session: Pick<SessionStore, 'currentAccessToken' | 'currentUserId' | 'refreshSession'>;
  device: DeviceRecord;
  /** The device name, in ASCII. */
  deviceNameHeader: string | null;
  language: () => string;
  /** Called after each successful call that is no GET. `profileId` is whose data it has changed. */
  onWritten?: (method: Api.Method, path: string, profileId: string | null) => void;
}

const REFRESH_WAIT_MS = 10_000;
const PATCH_MS = 12_000;
const ACTIVE_PLAYLIST_MS = 5000;
/** Another device can change the backend's active playlist at any time. */
const ACTIVE_PLAYLIST_KEPT_MS = MINUTE_MS;
const log = createLog('BackendClient');

/**
 * The only client of the application's backend. What it may ask stands in `src/api`. Each call carries the
 * current token and profile. A call whose token is refused is retried once with a new token.
 */
export class BackendClient {
  /** The viewer's profile. */
  currentProfileId: string | null = null;
  /** The backend serves another profile, because it does not know the one that was asked for. */
  readonly profileFallbackEvents = new EventStream<string>();
  readonly #options: BackendClientOptions;
  #outage = new BackendOutage();
  #playlistId: string | null = null;
  /** The backend has named the playlist of a response, so it respects the one that a call names. */
  #namesPlaylists = false;
  /** The playlist that is active at the backend, for backends whose responses do not name theirs. */
  #activeThere: { askedAt: number; id: Promise<string | null> } | null = null;

  constructor(options: BackendClientOptions) {
    this.#options = options;
  }

  /**
   * The playlist that this device reads. Calls name it, because another device may
   * have made another one active.
   */
  set currentPlaylistId(playlistId: string | null) {
    this.#playlistId = playlistId;
    this.#activeThere = null;
  }

  /** Returns a client that acts for this profile, whichever one is active. */
  forProfile(profileId: string) {
    const client = new BackendClient(this.#options);
    client.currentProfileId = profileId;
    client.#outage = this.#outage;
    return client;
  }

  get<Template extends GetPath>(path: PathFor<Template>, options?: CallOptions) {
    return this.#send('GET', path, undefined, options) as AnswerTo<CallAt<'GET', Template>>;
  }

  post<Template extends PostPath>(path: PathFor<Template>, body?: PostBody<Template>, options?: CallOptions) {
    return this.#send('POST', path, body, options) as AnswerTo<CallAt<'POST', Template>>;
  }

  put<Template extends Api.PathOf<keyof Api.Calls, 'PUT'>>(
    path: PathFor<Template>,
    body?: BodyOf<CallAt<'PUT', Template>>,
    options?: CallOptions,
  ) {
    return this.#send('PUT', path, body, options) as AnswerTo<CallAt<'PUT', Template>>;
  }

  patch<Template extends Api.PathOf<keyof Api.Calls, 'PATCH'>>(
    path: PathFor<Template>,
    body?: BodyOf<CallAt<'PATCH', Template>>,
    options?: CallOptions,
  ) {
    const patient = { timeoutMs: PATCH_MS, ...options };
    return this.#send('PATCH', path, body, patient) as AnswerTo<CallAt<'PATCH', Template>>;
  }

  delete<Template extends Api.PathOf<keyof Api.Calls, 'DELETE'>>(
    path: PathFor<Template>,
    body?: BodyOf<CallAt<'DELETE', Template>>,
    options?: CallOptions,
  ) {
    return this.#send('DELETE', path, body, options) as AnswerTo<CallAt<'DELETE', Template>>;
  }

  async #send(method: Api.Method, path: string, body: unknown, options: CallOptions = {}) {
    const { http, backendApiBase, session } = this.#options;
    const userId = session.currentUserId();
    const token = options.withoutToken ? null : session.currentAccessToken();
    const profileId = this.currentProfileId;
    const playlistId = this.#playlistId;
    const headers = { ...this.baseHeaders(), ...options.headers };
    if (!profileId && token && !/^\/(auth|profiles)/.test(path))
      log(`WARN: ${path} requested without X-Profile-Id — backend will fall back to main profile`);

    const ask = async (bearer: string | null) => {
      const answer = await askWhole(
        http,
        {
          address: backendApiBase + path,
          method,
          headers: Object.entries({
            ...headers,
            ...(options.isSigned && signatureHeaders()),
            ...(bearer && { Authorization: `Bearer ${bearer}` }),
          }),
          body:
            body === undefined
              ? null
              : ArrayBuffer.isView(body)
                ? (body as Uint8Array)
                : JSON.stringify(body),
        },
        options,
      ).catch((error) => {
        if (!options.signal?.aborted) this.#outage.observe(path, null);
        throw error;
      });
      this.#outage.observe(path, answer.status);
      return answer;
    };
    if (options.changesPlaylist && playlistId !== null && !(await this.#wouldChange(playlistId)))
      throw new Failure('unavailable', 'the backend would change another playlist');
    let answer = await ask(token);
    if (answer.status === 401 && token) {
      const renewed = await this.#tokenAfter(token);
      // What one user asked for is never sent in the name of another.
      if (renewed && session.currentUserId() === userId) answer = await ask(renewed);
    }
    this.#namesPlaylists ||= Boolean(answer.header('x-playlist-id'));
    if (profileId && profileId === this.currentProfileId) this.#applyProfileFallback(answer);
    if (options.isAboutPlaylist && playlistId !== null && !(await this.#isAbout(playlistId, answer)))
      throw new Failure('unavailable', 'the answer is about another playlist');
    // What another device has removed already is news for this one.
    const isGone = method === 'DELETE' && answer.status === 404;
    if (method !== 'GET' && (isGone || (answer.status >= 200 && answer.status <= 299)))
      this.#options.onWritten?.(method, path, profileId);
    return answer;
  }

  /** A backend that does not name the playlist has answered for the one that is active there. */
  async #isAbout(playlistId: string, answer: WholeAnswer) {
    if (answer.status < 200 || answer.status > 299) return true;
    const named = answer.header('x-playlist-id') ?? (await this.#activePlaylistThere());
    return named === null || named === playlistId;
  }

  /**
   * A backend that does not know the header applies a change to the playlist that is
   * active there at that moment.
   */
  async #wouldChange(playlistId: string) {
    if (this.#namesPlaylists) return true;
    this.#activeThere = null;
    const active = await this.#activePlaylistThere();
    return this.#namesPlaylists || active === null || active === playlistId;
  }

  /** Null when the backend does not say. */
  #activePlaylistThere() {
    const isKnown = this.#activeThere && isYoungerThan(ACTIVE_PLAYLIST_KEPT_MS, this.#activeThere.askedAt);
    if (!isKnown)
      this.#activeThere = {
        askedAt: Date.now(),
        id: this.get('/playlists/active', { timeoutMs: ACTIVE_PLAYLIST_MS }).then((answer) => {
          const { activePlaylist }: Api.Unread<Api.ActivePlaylist> = readEnvelope(answer);
          const { id }: Api.Unread<Api.Playlist> = rowOf(activePlaylist);
          return id ? String(id) : null;
        }, orNull),
      };
    return this.#activeThere!.id;
  }

  /** Returns the token that replaces a refused one, if there is any. */
  async #tokenAfter(refused: string) {
    const { session } = this.#options;
    // Otherwise somebody has renewed it since the call was sent.
    if (session.currentAccessToken() === refused) {
      const renewal = session.refreshSession(isViewerActing() ? 'viewer' : 'refusal');
      const result = await waitAtMost(REFRESH_WAIT_MS, renewal, 'still under way');
      log('Token refresh:', result);
      if (result !== 'ok') return null;
    }
    return session.currentAccessToken();
  }

  baseHeaders(): Record<string, string> {
    const { device, deviceNameHeader, language } = this.#options;
    return {
      'Content-Type': 'application/json',
      Accept: 'application/json',
      'Accept-Language': language(),
      ...(this.currentProfileId && { 'X-Profile-Id': this.currentProfileId }),
      ...(this.#playlistId && { 'X-Playlist-Id': this.#playlistId }),
      'X-Device-Id': device.deviceId,
      ...(deviceNameHeader && { 'X-Device-Name': deviceNameHeader }),
      'X-Device-Type': device.deviceType,
      'X-Platform': device.devicePlatform,
      ...(device.appVersionString && { 'X-App-Version': device.appVersionString }),
      'X-Client-Features': 'hero-v2,discovery',
    };
  }

  #applyProfileFallback(answer: WholeAnswer) {
    const fallback = answer.header('x-profile-fallback');
    if (!fallback || fallback === this.currentProfileId) return;
    this.currentProfileId = fallback;
    this.profileFallbackEvents.add(fallback);
  }
}

/** True for a few seconds after a tap or a key. */
const isViewerActing = () => globalThis.navigator?.userActivation?.isActive === true;

function signatureHeaders() {
  const nonce = crypto.getRandomValues(new Uint8Array(16));
  return {
    'X-Request-Timestamp': String(Date.now()),
    'X-Request-Nonce': Array.from(nonce, (byte) => byte.toString(16).padStart(2, '0')).join(''),
  };
}
