/*
 * Gallery entries for the loading placeholders, keyed by the caption of each. Components that need
 * a size or a count get a fixed one here, since a shimmer without a size would fill its parent.
 */
import type { Examples } from '../gallery/examples.ts';
import { SkeletonListRow } from '../gallery/skeleton_list_row.tsx';
import { useKit } from '../kit_services.ts';
import { ShimmerBox, ShimmerCircle } from './shimmer.tsx';
import { AgendaSkeleton, ChannelListSkeleton, ShelfSkeleton } from './skeletons.tsx';

const Shimmers = () => (
  <div style={{ display: 'flex', gap: 16, alignItems: 'center' }}>
    <ShimmerBox width={160} height={90} radius={14} />
    <ShimmerCircle diameter={64} />
  </div>
);
const Rows = () => (
  <div style={{ display: 'grid', gap: 12, maxWidth: 420 }}>
    <SkeletonListRow />
    <SkeletonListRow />
  </div>
);
/**
 * A component of its own, because `AgendaSkeleton` is told its layout and `useKit` may only be
 * called while rendering.
 */
const Agenda = () => <AgendaSkeleton tv={useKit().device.isTvDevice} />;

export default {
  'ShimmerBox and ShimmerCircle': Shimmers,
  ChannelListSkeleton: () => <ChannelListSkeleton count={6} />,
  ShelfSkeleton: () => <ShelfSkeleton width={120} height={180} />,
  SkeletonListRow: Rows,
  AgendaSkeleton: Agenda,
} satisfies Examples;
