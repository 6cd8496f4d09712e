import type { LiveTvProvider } from '#features/catalogue';
import type { LiveChannel } from '#sources/catalogue/records.ts';

/** Rows of channels beyond the edges of the view whose programmes are asked for with those in it. */
export const guideRequestMargin = (isLowTierTv: boolean) => (isLowTierTv ? 2 : 5);
/** At once, in lists of channels. */
export const guideRequestCap = (isLowTierTv: boolean) => (isLowTierTv ? 8 : 40);

interface View {
  first: number;
  last: number;
  margin: number;
  /** At most so many. */
  cap?: number | undefined;
}

/** Streams in view and around it whose programmes have to be asked for. */
export function unsettledNear(
  liveTv: Pick<LiveTvProvider, 'isEpgSettled'>,
  channels: readonly LiveChannel[],
  { first, last, margin, cap }: View,
) {
  const near = channels.slice(Math.max(0, first - margin), last + 1 + margin);
  return near
    .map(({ streamId }) => streamId)
    .filter((id) => !liveTv.isEpgSettled(id))
    .slice(0, cap);
}
