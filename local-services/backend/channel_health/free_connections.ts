import type { ProviderLines, Reader } from '#host/requests/provider_line.ts';
import { mostStreamsOf } from '#text/most_streams.ts';
import { streamLogin } from '#text/stream_login.ts';
import { isYoungerThan, MINUTE_MS } from '../../durations.ts';
import type { PlayingDevices } from '../playing_devices.ts';
import type { Playlist } from '../playlists.ts';
import { XtreamServer } from '../provider_clients/xtream_server.ts';
import { Refused } from '../refused.ts';
import type { Channel } from './channel_list.ts';

/** Providers count a stream for so long after it has ended. */
const COUNTED_ON_MS = MINUTE_MS;

/**
 * Knows how many streams of a playlist may be probed without taking the connection
 * of somebody who is watching.
 */
export class FreeConnections {
  readonly #probedAt = new Map<string, number>();

  constructor(
    private readonly playing: PlayingDevices,
    private readonly lines: ProviderLines,
  ) {}

  /** Fails when there are none. */
  async need(playlist: Playlist, channel: Channel | undefined) {
    const free = await this.count(playlist, channel);
    if (free < 1) throw busy();
    return free;
  }

  /**
   * The account with which `channel` is read says how many streams are open, and includes the probes of the last minute.
   */
  async count(playlist: Playlist, channel: Channel | undefined) {
    const { id } = playlist;
    const most = mostStreamsOf(playlist);
    const saysTruth = Number.isFinite(most) && !isYoungerThan(COUNTED_ON_MS, this.#probedAt.get(id) ?? 0);
    const login = saysTruth && channel ? streamLogin(channel.address) : null;
    const active = login ? await new XtreamServer(login).activeConnections() : 0;
    // An account that has answered before may have a viewer now. Others never say.
    const taken = active ?? (playlist.maxConnections ? most : 0);
    const free = most - Math.max(this.playing.on(id).length, taken);
    // Probes come after the players and downloads of this machine.
    return Math.min(free, this.#lineOf(playlist).freeFor('download'));
  }

  /** Takes a connection for probes, or null. The signal aborts when a player or a download needs it. */
  take(playlist: Playlist): Pick<Reader, 'signal' | 'leave'> | null {
    const reader = this.#lineOf(playlist).probe();
    return (
      reader && {
        signal: reader.signal,
        leave: () => {
          reader.leave();
          this.noteProbe(playlist);
        },
      }
    );
  }

  noteProbe({ id }: Playlist) {
    this.#probedAt.set(id, Date.now());
  }

  #lineOf(playlist: Playlist) {
    return this.lines.of({ id: playlist.id, connections: mostStreamsOf(playlist) });
  }
}

export const busy = () => new Refused(409, 'All connections are in use', { code: 'PLAYLIST_LINE_BUSY' });
