import type { LiveTvStore, Programme } from '#features/catalogue';
import { hasEndedBy } from './time_axis.ts';

/** Whether to offer a programme of the guide as a replay. */
export const isReplayable = (
  liveTv: Pick<LiveTvStore, 'hasReplays'>,
  streamId: number,
  programme: Programme | null,
  now: number,
) => programme !== null && hasEndedBy(programme, now) && liveTv.hasReplays(streamId) !== false;
