import { PlaylistMonitor, type PlaylistMonitorParts } from './playlist_monitor.ts';

/** Keeps one `PlaylistMonitor` per playlist of the signed-in account. */
export class PlaylistMonitors {
  readonly #monitors = new Map<string, PlaylistMonitor>();

  constructor(private readonly parts: PlaylistMonitorParts) {}

  of(playlistId: string) {
    const monitor = this.#monitors.get(playlistId) ?? new PlaylistMonitor(playlistId, this.parts);
    this.#monitors.set(playlistId, monitor);
    return monitor;
  }

  async reloadForLanguage() {
    await Promise.all([...this.#monitors.values()].map((monitor) => monitor.reloadForLanguage()));
  }

  /** Cancels all requests and forgets their results. The object stays usable for the next account. */
  dispose() {
    for (const monitor of this.#monitors.values()) monitor.dispose();
    this.#monitors.clear();
  }
}
