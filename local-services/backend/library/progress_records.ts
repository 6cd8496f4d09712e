import type * as Api from '#api/index.ts';
import { reportBug } from '../../report_bug.ts';
import type { Household } from '../household.ts';

/** A stream id is meaningful only together with its playlist. */
export type StoredProgress = Api.Progress & {
  playlist_id: string;
  /** The device that saved the position. */
  device_id?: string | undefined;
};
export type StoredCaughtUp = Api.CaughtUp & { playlist_id: string };
export type StoredRow = StoredProgress | StoredCaughtUp;

/** Two episodes a day for 27 years. */
const KEPT_ROWS = 20_000;

export const isCaughtUp = (row: StoredRow): row is StoredCaughtUp => 'kind' in row;

/**
 * What a profile has watched. Each film, episode and tile is a record of its own, because a device saves its
 * position every 15 seconds.
 */
export class ProgressRecords {
  readonly #household: Household;
  readonly #folder: string;

  constructor(household: Household, profileId: string) {
    this.#household = household;
    this.#folder = `profile/${profileId}/progress/`;
    this.#splitOldList(`profile/${profileId}/watch_progress`);
  }

  /** The newest first. */
  all() {
    return this.#household
      .listFrom<StoredRow>(this.#folder)
      .map((row) => ({ row, at: Date.parse(row.updated_at) }))
      .sort((one, other) => other.at - one.at)
      .map(({ row }) => row);
  }

  find({
    playlist_id,
    media_type,
    stream_id,
  }: Pick<StoredProgress, 'playlist_id' | 'media_type' | 'stream_id'>) {
    return this.#household.get<StoredProgress>(this.#keyOf(playlist_id, media_type, stream_id));
  }

  async put(row: StoredRow) {
    const key = this.#keyOfRow(row);
    const isNew = !this.#household.get(key);
    await this.#household.put(key, row);
    if (isNew) await this.remove(this.all().slice(KEPT_ROWS));
  }

  async remove(rows: readonly StoredRow[]) {
    await Promise.all(rows.map((row) => this.#household.remove(this.#keyOfRow(row))));
  }

  #keyOfRow(row: StoredRow) {
    return isCaughtUp(row)
      ? this.#keyOf(row.playlist_id, row.kind, row.event_id)
      : this.#keyOf(row.playlist_id, row.media_type, row.stream_id);
  }

  /** Devices may send any text as the playlist's id, and stores fail on overlong keys. */
  #keyOf(playlistId: string, kind: string, id: string | number) {
    return `${this.#folder}${playlistId.slice(0, 100)}/${kind}/${id}`;
  }

  /**
   * All rows used to stand in one list. Changes are written in order, so it goes only after they are there.
   */
  #splitOldList(name: string) {
    const rows = this.#household.list<StoredRow>(name);
    if (rows.length === 0) return;
    const written = rows.map((row) => this.#household.put(this.#keyOfRow(row), row));
    Promise.all([...written, this.#household.remove(name)]).catch((error) =>
      reportBug('progress not moved:', error),
    );
  }
}
