import type { PlayingDevices } from '../playing_devices.ts';
import { mostStreamsOf, type Playlist } from '../playlists.ts';
import { Refused } from '../refused.ts';
import { XtreamServer } from '../sources/xtream_server.ts';

/** Providers count a stream for so long after it has ended. */
const COUNTED_ON_MS = 60_000;

/** Knows how many streams of a playlist may be probed without taking the connection of somebody who is watching. */
export class FreeConnections {
  readonly #probedAt = new Map<string, number>();

  constructor(private readonly playing: PlayingDevices) {}

  /** Fails when there are none. */
  async need(playlist: Playlist) {
    const free = await this.count(playlist);
    if (free < 1) throw new Refused(409, 'All connections are in use', { code: 'PLAYLIST_LINE_BUSY' });
    return free;
  }

  /** Only Xtream accounts say how many streams are open, and they include the probes of the last minute. */
  async count(playlist: Playlist) {
    const { id, type } = playlist;
    const devices = this.playing.on(id).length;
    const saysTruth = type === 'XTREAM' && Date.now() - (this.#probedAt.get(id) ?? 0) > COUNTED_ON_MS;
    const active = saysTruth ? await new XtreamServer(playlist).activeConnections() : 0;
    return mostStreamsOf(playlist) - Math.max(devices, active ?? 0);
  }

  noteProbe({ id }: Playlist) {
    this.#probedAt.set(id, Date.now());
  }
}
