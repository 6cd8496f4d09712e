import type * as Api from '#api/index.ts';
import { MINUTE_MS } from '#core/days.ts';
import { EventStream } from '#core/event_stream.ts';
import type { RealtimeTables } from '#core/net/realtime_tables.ts';
import { textOf } from '#core/read_values.ts';
import { readIntLoose } from '#text/row_values.ts';
import { readNestedRow } from './app_notification.ts';

export interface MatchStartingBanner {
  readonly teams: string;
  readonly channelName: string | null;
  readonly minutesUntil: number;
}

/** The same notification within this time gives one banner. */
const SEEN_MS = 5 * MINUTE_MS;

/** Watches the user's new notifications, and turns those about a starting match into banners. */
export class NotifsRealtime {
  readonly banners = new EventStream<MatchStartingBanner>();
  readonly #seenAt = new Map<string, number>();

  constructor(
    private readonly realtime: Pick<RealtimeTables, 'watch' | 'isWatching'>,
    private readonly onNotification: (type: string) => void,
  ) {}

  /** New notifications are reported at once, so nobody has to ask for them. */
  get isConnected() {
    return this.realtime.isWatching('notifications');
  }

  /** Lasts until the session ends. */
  subscribe() {
    return this.realtime.watch({
      table: 'notifications',
      event: 'INSERT',
      onChange: (row) => this.#receive(row),
      onReconnect: () => this.onNotification(''),
    });
  }

  reset() {
    this.#seenAt.clear();
  }

  #receive(row: Api.Unread<Api.Notification>) {
    this.onNotification(textOf(row.type) ?? '');
    const id = textOf(row.id);
    if (row.type !== 'MATCH_STARTING' || !id) return;
    const now = Date.now();
    for (const [seen, at] of this.#seenAt) if (now - at > SEEN_MS) this.#seenAt.delete(seen);
    if (this.#seenAt.has(id)) return;
    this.#seenAt.set(id, now);
    const { teams, channelName, minutesUntil }: Api.Unread<Api.NotificationFacts> = readNestedRow(
      row.metadata,
    );
    this.banners.add({
      teams: textOf(teams) ?? textOf(row.title) ?? 'Match starting',
      channelName: textOf(channelName),
      minutesUntil: readIntLoose(minutesUntil) ?? 0,
    });
  }
}
