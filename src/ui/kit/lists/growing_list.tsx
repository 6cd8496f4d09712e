import { type ReactNode, useEffect, useRef, useState } from 'react';

const STEP = 24;

/**
 * Renders the first items, and more whenever the end comes near. For long lists within a
 * page that scrolls as a whole.
 */
export function GrowingList<Item>({
  items,
  children,
}: {
  items: readonly Item[];
  children: (item: Item, index: number) => ReactNode;
}) {
  const [count, setCount] = useState(
    typeof IntersectionObserver === 'undefined' ? Number.POSITIVE_INFINITY : STEP,
  );
  const end = useRef<HTMLElement>(null);
  const hasMore = count < items.length;
  useEffect(() => {
    if (!hasMore) return;
    const options = { rootMargin: '800px', scrollMargin: '800px' };
    const observer = new IntersectionObserver(
      (changes) => changes.some(({ isIntersecting }) => isIntersecting) && setCount(count + STEP),
      options,
    );
    observer.observe(end.current!);
    return () => observer.disconnect();
  }, [hasMore, count]);
  return (
    <>
      {items.slice(0, count).map(children)}
      {hasMore && <i ref={end} style={{ flex: 'none', minWidth: 1, minHeight: 1 }} />}
    </>
  );
}
