import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '../controls/icon_button.tsx';
import { useRoute } from '../navigation/route_context.ts';
import styles from './page_bar.module.css';

/**
 * The bar of a pushed page for touch and mouse: a back button that stays while the page scrolls, and the
 * page's name once its large one has scrolled away. It is the first child of the element that scrolls.
 */
export function PageBar({
  name,
  largeName,
  children,
}: {
  name: string;
  /** The element that shows the name on the page. It stays the same as long as the bar is there. */
  largeName: RefObject<HTMLElement | null>;
  /** Buttons at the end. */
  children?: ReactNode;
}) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const bar = useRef<HTMLDivElement>(null);
  // Written to the element, so that scrolling renders nothing.
  useEffect(() => {
    if (typeof IntersectionObserver === 'undefined') return;
    const element = bar.current!;
    const observer = new IntersectionObserver(
      (changes) => {
        const { boundingClientRect, rootBounds } = changes.at(-1)!;
        const { top, bottom } = boundingClientRect;
        const edge = rootBounds!.top;
        element.toggleAttribute('data-covers', top < edge);
        element.toggleAttribute('data-names', bottom <= edge);
      },
      { root: element.parentElement, rootMargin: `-${element.offsetHeight}px 0px 0px`, threshold: [0, 0.99] },
    );
    observer.observe(largeName.current!);
    return () => observer.disconnect();
  }, [largeName]);
  return (
    <div ref={bar} className={styles.bar}>
      <IconButton glyph="back" label={t('common.back')} filled onPress={() => close()} />
      <span aria-hidden dir="auto" data-title={name} />
      {children}
    </div>
  );
}
