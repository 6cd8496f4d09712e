import type * as Api from '#api/index.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, objectsOf, type Row, textOf } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';

export interface AppNotification {
  readonly id: string;
  /** As received, such as "MATCH_STARTING". */
  readonly type: string;
  readonly title: string;
  readonly message: string;
  readonly metadata: Api.Unread<Api.NotificationFacts>;
  readonly isRead: boolean;
  readonly createdAt: number;
}

export interface Inbox {
  readonly notifications: readonly AppNotification[];
  /** May count more than the list holds. */
  readonly unreadCount: number;
}

type LinkParams = Api.Unread<Api.DeepLink['params']>;
export interface NotificationLink {
  readonly screen: string;
  readonly params: LinkParams;
}

const MOST_UNREAD = 999;

/** Push messages carry nested objects as JSON text. */
export function readNestedRow(value: unknown): Row {
  const parsed = typeof value === 'string' ? parseJson(value) : value;
  return isObject(parsed) ? parsed : {};
}

export function readInbox(data: unknown): Inbox {
  const { notifications: rows, unreadCount }: Api.Unread<Api.Inbox> = readNestedRow(data);
  if (!Array.isArray(rows)) throw new Failure('format');
  const notifications = objectsOf(rows).map(
    (row: Api.Unread<Api.Notification>): AppNotification => ({
      id: textOf(row.id) ?? '',
      type: textOf(row.type) ?? '',
      title: textOf(row.title) ?? '',
      message: textOf(row.message) ?? '',
      metadata: readNestedRow(row.metadata),
      isRead: row.isRead === true,
      createdAt: Date.parse(String(row.createdAt)) || Date.now(),
    }),
  );
  const count = Number.isInteger(unreadCount)
    ? Number(unreadCount)
    : notifications.filter(({ isRead }) => !isRead).length;
  return { notifications, unreadCount: Math.min(Math.max(count, 0), MOST_UNREAD) };
}

export function extractDeepLink(data: Api.Unread<Api.PushedData>): NotificationLink | null {
  const metadata: Api.Unread<Api.NotificationFacts> = readNestedRow(data.metadata);
  for (const { deepLink } of [data, metadata]) {
    const { screen, params }: Api.Unread<Api.DeepLink> = readNestedRow(deepLink);
    if (typeof screen === 'string') return { screen, params: readNestedRow(params) };
  }
  return null;
}

/** What a "media_detail" link says about its title. `tmdbId` is 0 for an item id of another form. */
export const linkedTitle = ({ itemId, type }: LinkParams) => ({
  tmdbId: Number(/^(?:tmdb_lookup_)?(\d+)$/.exec(String(itemId))?.[1] ?? 0),
  kind: /^(series|tv)$/i.test(String(type)) ? ('series' as const) : ('movie' as const),
});
