import type { i18n } from 'i18next';
import type { EngagementEvents } from '../../core/services/engagement_events.ts';
import type { PlaybackActivity } from '../../core/services/playback_activity.ts';
import type { StreamHeaders } from '../../sources/streams/stream_headers.ts';
import type { KitServices } from '../../ui/kit/kit_services.ts';
import { servicesHook } from '../../ui/kit/services_context.ts';
import type { CatalogueServices } from '../catalogue/index.ts';
import type { PlaylistServices } from '../playlists/index.ts';
import type { SettingsServices } from '../settings/index.ts';
import type { PictureInPicture } from './page/picture_in_picture.ts';

/** What the player page and its parts read of the application. */
export interface PlayerServices extends KitServices, PlaylistServices, CatalogueServices, SettingsServices {
  readonly texts: i18n;
  readonly playback: PlaybackActivity;
  readonly streamHeaders: StreamHeaders;
  readonly engagement: EngagementEvents;
  readonly pictureInPicture: PictureInPicture;
}
export const usePlayerServices = servicesHook<PlayerServices>();
