import type { LiveTvStore } from '#features/catalogue';
import type { LiveChannel } from '#provider/catalogue/records.ts';

/** How many rows beyond each edge of the view also have their programmes requested. */
export const guideRequestMargin = (isLowTierTv: boolean) => (isLowTierTv ? 2 : 5);
/** The most channels that a list requests at once. */
export const guideRequestCap = (isLowTierTv: boolean) => (isLowTierTv ? 8 : 40);

interface View {
  first: number;
  last: number;
  margin: number;
  /** The most stream ids to return. */
  cap?: number | undefined;
}

/** Returns the streams in and near the view whose programmes still have to be requested. */
export function unsettledNear(
  liveTv: Pick<LiveTvStore, 'isEpgSettled'>,
  channels: readonly LiveChannel[],
  { first, last, margin, cap }: View,
) {
  const near = channels.slice(Math.max(0, first - margin), last + 1 + margin);
  return near
    .map(({ streamId }) => streamId)
    .filter((id) => !liveTv.isEpgSettled(id))
    .slice(0, cap);
}
