import { NetworkImage } from '#kit/images/network_image.tsx';
import { useKit } from '#kit/kit_services.ts';

/** A muted picture that fills its positioned parent. Slow devices desaturate it instead of blurring it. */
export function CollectionBackdrop({ address }: { address: string | null | undefined }) {
  const isLowTier = useKit().device.performanceTier === 'low';
  return (
    <div
      style={{
        position: 'absolute',
        inset: 0,
        filter: isLowTier ? 'saturate(0.4)' : 'blur(32px) opacity(0.55)',
      }}
    >
      <NetworkImage address={address} />
    </div>
  );
}
