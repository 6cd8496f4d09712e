import type { ProviderLines } from '#host/requests/provider_line.ts';
import type { SharedLists } from '#host/requests/shared_lists.ts';
import type { Accounts } from '../accounts/accounts.ts';
import type { Realtime } from '../realtime/realtime.ts';
import type { Records } from '../records.ts';
import type { DemoChannel } from './demo/demo_channels.ts';
import type { ExplorerParts } from './explorer/title_view.ts';
import type { ListGuides } from './guide/list_guides.ts';
import type { PlaylistChecks } from './monitoring/playlist_checks.ts';
import type { Notifier } from './notifications/notifier.ts';
import type { SportsParts } from './sports/sports_view.ts';
import type { TelevisionCodes } from './television.ts';

/** What the routes share. Each takes from it what it needs. */
export interface BackendParts extends ExplorerParts, SportsParts {
  records: Records;
  accounts: Accounts;
  realtime: Pick<Realtime, 'publish'>;
  notifier: Notifier;
  televisions: TelevisionCodes;
  playlistChecks: PlaylistChecks;
  listGuides: ListGuides;
  lines: ProviderLines;
  lists: SharedLists;
  /** Invented data is only served to playlists at this address. */
  demoAddress: string;
  demoChannels(): DemoChannel[];
}
