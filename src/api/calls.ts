import type { AccountCalls, TelevisionCalls } from './accounts.ts';
import type { CalendarCalls } from './calendar.ts';
import type { CatalogueCalls } from './catalogue.ts';
import type { ChannelHealthCalls } from './channel_health.ts';
import type { FeedCalls } from './feed.ts';
import type { FeedbackCalls } from './feedback.ts';
import type { LibraryCalls } from './library.ts';
import type { LiveCalls } from './live.ts';
import type { MonitoringCalls } from './monitoring.ts';
import type { NotificationCalls } from './notifications.ts';
import type { PeopleCalls } from './people.ts';
import type { PlaylistCalls } from './playlists.ts';
import type { ProfileCalls } from './profiles.ts';
import type { SettingCalls } from './settings.ts';
import type { SportsCalls } from './sports.ts';
import type { StreamCalls } from './streams.ts';
import type { SubtitleCalls } from './subtitles.ts';
import type { TitleCalls } from './titles.ts';

/** Everything that the application asks of its backend, below "/api". */
export interface Calls
  extends AccountCalls,
    CalendarCalls,
    CatalogueCalls,
    ChannelHealthCalls,
    FeedCalls,
    FeedbackCalls,
    LibraryCalls,
    LiveCalls,
    MonitoringCalls,
    NotificationCalls,
    PeopleCalls,
    PlaylistCalls,
    ProfileCalls,
    SettingCalls,
    SportsCalls,
    StreamCalls,
    SubtitleCalls,
    TelevisionCalls,
    TitleCalls {}
