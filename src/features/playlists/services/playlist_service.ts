import type { i18n } from 'i18next';
import type * as Api from '#api/index.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { describeFailure } from '#core/net/failure_messages.ts';
import { classifyNetworkError } from '#core/net/network_error.ts';
import { pathTo } from '#core/net/path_to.ts';
import { type BackendAnswer, readEnvelope } from '#core/net/response_envelope.ts';
import { isObject, objectsOf, type Row, textOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import { normalizeUrl } from '#provider/normalize_url.ts';
import type { XtreamAccountCheck, XtreamLogin } from './diagnosis/account_check.ts';
import { type PlaylistType, readPlaylist, typeOnWire } from './playlist.ts';

const log = createLog('PlaylistService');

export type PlaylistApiResult<Data = void> =
  | { readonly success: true; readonly data: Data }
  | {
      readonly success: false;
      /** A translated message. */
      readonly error: string;
      /** The backend's code, or `NO_ANSWER`. */
      readonly errorCode: string | null;
      /** The kind of network error, if no response arrived. */
      readonly networkError?: string;
    };

/** No response arrived, so the backend may or may not have carried out the request. */
export const NO_ANSWER = 'REQUEST_TIMEOUT';

export interface PlaylistAddress {
  name: string;
  /** As the viewer typed it. */
  url: string;
  type: PlaylistType;
  username?: string | null;
  password?: string | null;
  macAddress?: string | null;
}
export interface NewPlaylist extends PlaylistAddress {
  /** The device has reached the provider, so the backend skips its own check. */
  preValidated?: boolean;
  xtreamCheck?: XtreamAccountCheck | null;
}
export interface PlaylistServiceOptions {
  http: Pick<BackendClient, 'get' | 'post' | 'put' | 'delete'>;
  texts: Pick<i18n, 't' | 'exists'>;
  checkXtreamAccount: (login: XtreamLogin) => Promise<XtreamAccountCheck>;
  /** Called after a playlist was added, to clear the "skipped during set-up" flag. */
  onAdded: () => unknown;
}

interface Call<Sent, Data> {
  status?: number;
  /** `data` is null when the response has none. Returns undefined when it cannot be used. */
  read: (data: Api.Unread<Sent> | null, body: Row) => Data | undefined;
  /** The text key for an error response that has no message. */
  refused: string;
  /** The request is not about one playlist, so a 404 does not mean that a playlist is gone. */
  isGeneral?: true;
}

/** The backend's playlist calls. They never reject: a failure is returned as a result. */
export class PlaylistService {
  constructor(private readonly options: PlaylistServiceOptions) {}

  getUserPlaylists() {
    return this.#call(this.#http.get('/playlists', { timeoutMs: 45_000 }), {
      read: (data) =>
        data
          ? {
              playlists: objectsOf(data.playlists).flatMap((row) => readPlaylist(row) ?? []),
              hasFilmData: data.hasFilmData !== false,
            }
          : undefined,
      refused: 'errors.serverError',
      isGeneral: true,
    });
  }

  getActivePlaylist() {
    return this.#call(this.#http.get('/playlists/active', { timeoutMs: 15_000 }), {
      read: (_, { activePlaylist = null }: Api.Unread<Api.ActivePlaylist>) =>
        activePlaylist === null ? null : (readPlaylist(activePlaylist) ?? undefined),
      refused: 'errors.serverError',
      isGeneral: true,
    });
  }

  setActivePlaylist(id: string) {
    return this.#call(
      this.#http.put(pathTo('/playlists/:id/set-active', { id }), undefined, { timeoutMs: 15_000 }),
      {
        read: () => null,
        refused: 'errors.setActiveError',
      },
    );
  }

  async addPlaylist({ preValidated, xtreamCheck, ...playlist }: NewPlaylist) {
    const check = xtreamCheck?.ok ? xtreamCheck : null;
    const isChecked = preValidated === true || check !== null;
    const startedAt = Date.now();
    const result = await this.#call(
      this.#http.post(
        pathTo('/playlists', { pre_validated: isChecked ? '1' : null }),
        {
          ...bodyOf(playlist),
          ...(isChecked && { preValidated: true }),
          ...(check && {
            ...accountFacts(check),
            ...(check.serverProtocol && { serverProtocol: check.serverProtocol }),
            liveUrlFormat: check.liveUrlFormat,
            ...(check.maxConnections && { maxConnections: check.maxConnections }),
          }),
        },
        { timeoutMs: 60_000 },
      ),
      {
        status: 201,
        read: (data) => readPlaylist(data?.playlist) ?? undefined,
        refused: 'errors.addError',
        isGeneral: true,
      },
    );
    if (result.success) this.options.onAdded();
    log(`${playlist.type} added in ${Date.now() - startedAt} ms:`, result.success || result.errorCode);
    return result;
  }

  /** Without a password the backend keeps the one it has. */
  async updatePlaylist(id: string, playlist: PlaylistAddress) {
    const { type, url: server, username, password } = playlist;
    const mayCheck = type === 'xtream' && username && password;
    const check = mayCheck ? await this.options.checkXtreamAccount({ server, username, password }) : null;
    return this.#call(
      this.#http.put(
        pathTo('/playlists/:id', { id, pre_validated: check?.ok ? '1' : null }),
        { ...bodyOf(playlist), ...(check?.ok && { preValidated: true, ...accountFacts(check) }) },
        { timeoutMs: 90_000 },
      ),
      { read: (data) => readPlaylist(data) ?? undefined, refused: 'errors.updateError' },
    );
  }

  async deletePlaylist(id: string): Promise<PlaylistApiResult<null>> {
    const answer = this.#http.delete(pathTo('/playlists/:id', { id }), undefined, { timeoutMs: 15_000 });
    const result = await this.#call(answer, { read: () => null, refused: 'errors.deleteError' });
    // Another device has deleted it already.
    return !result.success && result.errorCode === NOT_THERE ? { success: true, data: null } : result;
  }

  /** Asks the backend to check the provider again, which may take a while. */
  validatePlaylist(id: string) {
    return this.#call(
      this.#http.post(pathTo('/playlists/:id/validate', { id }), undefined, { timeoutMs: 45_000 }),
      {
        read: (data) => readPlaylist(data?.playlist) ?? undefined,
        refused: 'errors.validationError',
      },
    );
  }

  /** Returns the progress of the backend's validation of a new playlist. */
  getValidationStatus(id: string) {
    return this.#call(
      this.#http.get(pathTo('/playlists/:id/validation-status', { id }), { timeoutMs: 15_000 }),
      {
        read: (data) =>
          data
            ? { status: textOf(data.status) || 'PENDING', isComplete: data.isComplete === true }
            : undefined,
        refused: 'errors.verificationError',
      },
    );
  }

  /** Stores the server's live stream format for the account's other devices. */
  async setLiveFormat(id: string, liveUrlFormat: Api.LiveFormat) {
    const sent = this.#http.put(
      pathTo('/playlists/:id/live-format', { id }),
      { liveUrlFormat },
      { timeoutMs: 15_000 },
    );
    // If this fails, the other devices detect the format themselves.
    await sent.catch(ignoreExpectedFailure);
  }

  /** Whether the provider can be reached, as the backend sees it. */
  async quickCheck(id: string): Promise<Api.Unread<Api.ProviderCheck> | null> {
    const answer = this.#http.post(pathTo('/playlists/:id/quick-check', { id }), undefined, {
      timeoutMs: 10_000,
    });
    const result = await this.#call(answer, {
      read: (data) => data ?? undefined,
      refused: 'errors.verificationError',
    });
    return result.success ? result.data : null;
  }

  get #http() {
    return this.options.http;
  }

  async #call<Sent, Data>(
    request: Promise<BackendAnswer<Sent>>,
    { status = 200, read, ...call }: Call<Sent, Data>,
  ): Promise<PlaylistApiResult<Data>> {
    const { t } = this.options.texts;
    try {
      const answer = await request;
      const body = readEnvelope(answer);
      if (answer.status !== status) return this.#refusal(answer.status, body, call);
      const sent = isObject(body.data) ? (body.data as Api.Unread<Sent>) : null;
      const data = body.success === true ? read(sent, body) : undefined;
      if (data !== undefined) return { success: true, data };
      log('unusable answer');
      return { success: false, error: t('errors.invalidFormat'), errorCode: null };
    } catch (error) {
      const failure = toFailure(error);
      log('no answer:', failure.code);
      const isAway = ['dns', 'refused', 'unreachable'].includes(failure.code);
      const text = describeFailure(this.options.texts, failure);
      return {
        success: false,
        error: text,
        errorCode: isAway ? null : NO_ANSWER,
        networkError: classifyNetworkError(failure),
      };
    }
  }

  #refusal(
    status: number,
    body: Row,
    { refused, isGeneral }: Pick<Call<unknown, unknown>, 'refused' | 'isGeneral'>,
  ): PlaylistApiResult<never> {
    const { texts } = this.options;
    const translate = texts.t as (key: string) => string;
    const code = textOf(body.code) || null;
    const refusedWith = (error: string) => ({ success: false, error, errorCode: code }) as const;
    if (status === 401) return refusedWith(translate('errors.sessionExpired'));
    if (status === 404 && !isGeneral)
      return { success: false, error: translate('errors.playlistNotFound'), errorCode: NOT_THERE };
    if (code && isTold(code) && texts.exists(`error.${code}`)) return refusedWith(translate(`error.${code}`));

    const message = errorMessageOf(body);
    // Some messages start with an error code, which is translated rather than shown.
    const named = /^[A-Z][A-Z0-9_]+/.exec(message ?? '')?.[0];
    if (named && texts.exists(`error.${named}`)) return refusedWith(translate(`error.${named}`));
    return refusedWith(message ?? translate(status === 409 ? 'errors.duplicatePlaylist' : refused));
  }
}

const NOT_THERE = 'NOT_FOUND';

const isTold = (code: string) =>
  code.startsWith('PLAYLIST_') || ['NO_ACTIVE_PLAYLIST', 'VALIDATION_ERROR', 'RATE_LIMITED'].includes(code);

/** Returns the most specific message in an error response. */
function errorMessageOf({ data, errors, message, error }: Row) {
  const details = isObject(data) && isObject(data.errorDetails) ? data.errorDetails.userMessage : null;
  const list = Array.isArray(errors) ? errors.filter((each) => typeof each === 'string').join(', ') : '';
  return [details, list, message, error].map((each) => (typeof each === 'string' ? each : '')).find(Boolean);
}

function bodyOf({ name, url, type, username, password, macAddress }: PlaylistAddress) {
  return {
    name: name.trim(),
    url: normalizeUrl(url),
    type: typeOnWire(type),
    ...(username?.trim() && { username: username.trim() }),
    ...(password && { password }),
    ...(macAddress?.trim() && { macAddress: withColons(macAddress.trim()) }),
  };
}

/** "00:1A:79:00:00:01" for "001A79000001". */
const withColons = (macAddress: string) => macAddress.replace(/[\da-f]{2}(?=[\da-f])/gi, '$&:');

const accountFacts = ({ expiresAt, authStatus }: XtreamAccountCheck) => ({
  ...(expiresAt && { expirationDate: expiresAt.toISOString() }),
  ...(authStatus && { authStatus }),
});
