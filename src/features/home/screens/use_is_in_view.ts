import { useCallback, useRef, useState } from 'react';

/**
 * Whether any part of the element that gets `ref` is on screen. Clocks and animations stop while it is not.
 */
export function useIsInView() {
  const [isInView, setIsInView] = useState(true);
  const inView = useRef<HTMLElement>(null);
  const ref = useCallback((element: HTMLElement | null) => {
    inView.current = element;
    if (!element || typeof IntersectionObserver === 'undefined') return;
    const observer = new IntersectionObserver((changes) => setIsInView(changes.at(-1)!.isIntersecting));
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return { ref, element: inView, isInView };
}
