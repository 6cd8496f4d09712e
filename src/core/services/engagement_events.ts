import { EventStream } from '../event_stream.ts';

/** What shows that somebody likes to be here. */
export type EngagementEvent = 'movieFinished' | 'episodeFinished' | 'favoriteAdded' | 'liveWatched';

export class EngagementEvents extends EventStream<EngagementEvent> {}
