import { type ComponentProps, useEffect, useEffectEvent, useMemo, useState } from 'react';
import type { PictureFrame } from '#kit/images/choose_picture.ts';
import { useImageServices } from '#kit/images/image_services.ts';
import { loadedFirst, type Pictured } from '#kit/images/loaded_first.ts';
import { useKit } from '#kit/kit_services.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { Rail, useIsNear } from './rail.tsx';

const LONGEST_WAIT_MS = 600;
const SCREENS = 2;

interface PictureOptions {
  /** Whether the row is near the view, which is when its pictures are asked for. */
  isNear: boolean;
  /** Of a tile's picture, in pixels. */
  size: { width: number; height: number };
  frame?: PictureFrame;
}

/**
 * For a row whose order means nothing: puts the titles whose picture loads in front, once. Null until that is
 * decided. Titles that come later follow after the others.
 */
export function useLoadedFirst<Item extends Pictured>(
  items: readonly Item[],
  keyOf: (item: Item) => string,
  { isNear, size, frame }: PictureOptions,
): readonly Item[] | null {
  const { images } = useImageServices();
  const { device } = useKit();
  const [places, setPlaces] = useState<ReadonlyMap<string, number> | null>(null);
  const isOfOtherTitles = places !== null && items.every((item) => !places.has(keyOf(item)));
  if (isOfOtherTitles && items.length > 0) setPlaces(null);

  const putInOrder = useEffectEvent(async () => {
    const count = Math.ceil((SCREENS * innerWidth) / size.width);
    const options = { count, withinMs: LONGEST_WAIT_MS, size, frame };
    const ordered = await loadedFirst({ images, device }, items, options);
    return new Map(ordered.map((item, place) => [keyOf(item), place]));
  });
  const isAwaited = isNear && !places && items.length > 0;
  useEffect(() => {
    if (!isAwaited) return;
    let isGone = false;
    void putInOrder().then((ordered) => isGone || setPlaces(ordered));
    return () => {
      isGone = true;
    };
  }, [isAwaited]);

  return useMemo(() => {
    const placeOf = (item: Item) => places?.get(keyOf(item)) ?? Number.POSITIVE_INFINITY;
    // The difference of two that have no place yet is no number, which leaves them as they are.
    return places && items.toSorted((one, other) => placeOf(one) - placeOf(other) || 0);
  }, [items, places, keyOf]);
}

type TitleRailProps<Item extends Pictured> = ComponentProps<typeof Rail<Item>> & {
  /** The order means nothing, so the row begins with titles whose picture loads. */
  isUnordered: boolean;
  pictureSize: PictureOptions['size'];
};

/** A `Rail` of titles. */
export const TitleRail = <Item extends Pictured>({
  isUnordered,
  pictureSize,
  ...rail
}: TitleRailProps<Item>) =>
  isUnordered ? <UnorderedRail {...rail} pictureSize={pictureSize} /> : <Rail {...rail} />;

/** Has outlines until the order is known. */
function UnorderedRail<Item extends Pictured>({
  pictureSize,
  ...rail
}: Omit<TitleRailProps<Item>, 'isUnordered'>) {
  const { box, isNear } = useIsNear();
  const items = useLoadedFirst(rail.items, rail.keyOf, { isNear, size: pictureSize });
  return (
    <div ref={box}>
      {items ? (
        <Rail {...rail} items={items} />
      ) : (
        <Rail {...rail} items={[...rail.items.keys()]} keyOf={String}>
          {(_, __, focusNode) => (
            <PressableSurface shape="poster" cornerRadius={10} focusNode={focusNode}>
              {() => <ShimmerBox {...pictureSize} radius={10} />}
            </PressableSurface>
          )}
        </Rail>
      )}
    </div>
  );
}
