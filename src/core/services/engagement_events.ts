import { EventStream } from '../event_stream.ts';

/** Events that suggest that the viewer enjoys the application. */
export type EngagementEvent = 'movieFinished' | 'episodeFinished' | 'favouriteAdded' | 'liveWatched';

export class EngagementEvents extends EventStream<EngagementEvent> {}
