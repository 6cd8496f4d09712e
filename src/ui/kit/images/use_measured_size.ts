import { useCallback, useState } from 'react';

/** The size that was given, or else the measured one, which is 0 at first. */
export function useMeasuredSize({
  width,
  height,
}: {
  width?: number | undefined;
  height?: number | undefined;
}) {
  const [measured, setMeasured] = useState({ width: 0, height: 0 });
  const isMeasured = width === undefined || height === undefined;
  const box = useCallback(
    (element: HTMLSpanElement) => {
      if (!isMeasured) return;
      // Reading the size synchronously would force a layout for every picture.
      const observer = new ResizeObserver(([entry]) => entry && setMeasured(entry.contentRect));
      observer.observe(element);
      return () => observer.disconnect();
    },
    [isMeasured],
  );
  return { box, isMeasured, size: { width: width ?? measured.width, height: height ?? measured.height } };
}
