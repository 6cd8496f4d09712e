import type { AuthHttpClient } from '../../../core/net/auth_http_client.ts';
import type { WholeAnswer } from '../../../core/net/whole_answer.ts';
import { toFailure } from '../../../core/services/failure.ts';
import { Failure } from '../../../platform/contract.ts';
import type { Device } from '../../../platform/platform.ts';
import { type Playlist, readPlaylist } from './playlist.ts';

const QUICK_CHECK_MS = 10_000;

/** The playlists of the signed-in account, as the backend keeps them. */
export class PlaylistService {
  constructor(
    private readonly http: Pick<AuthHttpClient, 'sendAuthorized' | 'postAuthorized'>,
    private readonly device: Pick<Device, 'launch'>,
  ) {}

  async getPlaylists(): Promise<Playlist[]> {
    const { data } = readAnswer(await this.http.sendAuthorized('/playlists'));
    const rows = (data as { playlists?: unknown } | undefined)?.playlists;
    return (Array.isArray(rows) ? rows : []).flatMap((row) => readPlaylist(row) ?? []);
  }

  async getActivePlaylist(): Promise<Playlist | null> {
    const { activePlaylist } = readAnswer(await this.http.sendAuthorized('/playlists/active'));
    return readPlaylist(activePlaylist);
  }

  /** The provider to try the application with. */
  async addDemoPlaylist() {
    const { settings } = await this.device.launch();
    const playlist = {
      name: 'Demo',
      type: 'XTREAM',
      url: settings.KORVELLO_DEMO_ADDRESS,
      username: settings.KORVELLO_DEMO_USER,
      password: settings.KORVELLO_DEMO_PASSWORD,
    };
    const answer = await this.http.postAuthorized('/playlists', playlist).catch(toFailure);
    return !(answer instanceof Failure) && answer.status === 201;
  }

  /** Whether the provider can be reached, as the backend sees it: { status, transient }. */
  async quickCheck(id: string): Promise<unknown> {
    const path = `/playlists/${encodeURIComponent(id)}/quick-check`;
    return readAnswer(await this.http.postAuthorized(path, undefined, { timeoutMs: QUICK_CHECK_MS })).data;
  }
}

function readAnswer(answer: WholeAnswer) {
  const body = answer.status === 200 ? answer.json() : null;
  const { success, ...rest } = (body ?? {}) as Record<string, unknown>;
  if (success !== true) throw new Failure('unavailable', `playlists ${answer.status}`);
  return rest;
}
