/*
 * Turns the screen name and parameters of a notification into navigation: a title, a playlist
 * page, a live channel or a fixed destination. Parameters are read through `text`, so one without
 * a text counts as absent. The title, the page and the channel are started but not awaited: true
 * means that a route was found, not that its screen is already visible.
 */
import { textOf } from '#core/read_values.ts';
import { PlaylistDetailScreen } from '#features/monitoring';
import { linkedTitle, type NotificationLink } from '#features/notifications';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { Services } from '../services.ts';

/** Resolves with false for an unknown screen, or when a required parameter is missing. */
export async function openNotificationRoute({ screen, params }: NotificationLink, services: Services) {
  const text = (name: keyof typeof params) => textOf(params[name]) ?? undefined;
  switch (screen) {
    case 'media_detail': {
      const itemId = text('itemId');
      if (!itemId) return false;
      // The entry is passed on only when both parts are known. With a `streamId` but no
      // `playlistId`, `item` stays undefined and the link carries just `itemId`.
      const [playlistId, id] = [text('playlistId'), text('streamId')];
      void services.titleLinks.open('title', {
        kind: linkedTitle(params).kind,
        isOwn: true,
        itemId,
        item: playlistId && id ? { playlistId, id } : undefined,
        title: text('title') ?? '',
        posterUrl: text('imageUrl'),
      });
      return true;
    }
    case 'playlist_detail': {
      const playlistId = text('playlistId');
      if (!playlistId) return false;
      const page = <PlaylistDetailScreen playlistId={playlistId} playlistName={text('playlistName') ?? ''} />;
      void services.navigator.push(page, fadeInRoute);
      return true;
    }
    case 'live_channel': {
      const [streamId, name] = [text('streamId'), text('channelName')];
      if (!streamId) return false;
      // A missing name adds no key at all, so the query is then just `fb=nextup`, not
      // `name=undefined&fb=nextup`.
      const query = new URLSearchParams({ ...(name && { name }), fb: 'nextup' });
      void services.deepLinks.handleDeepLink(
        `korvello://content/live/${encodeURIComponent(streamId)}?${query}`,
      );
      return true;
    }
    case 'settings_language':
      services.destinations.open('languageSettings');
      return true;
    case 'event_detail':
      services.destinations.open('nextUp');
      return true;
    default:
      return false;
  }
}
