/*
 * Picks the catalogue's lengths for the kind of screen and multiplies them by the television scale
 * factor. Components take their sizes from the hook, so a rail and its cards agree with each
 * other. `posterGridColumns` derives a grid's column count from the same metrics.
 */
import { useMemo } from 'react';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { TV_RESUME } from '#kit/tv_detail/tv_resume_picture.tsx';

/** For a compact window, a wide one and a television. */
const LENGTHS = {
  sectionGap: [30, 34, 18],
  sectionTitleSize: [20, 24, 16],
  subtitleSize: [14, 15, 12],
  posterWidth: [118, 168, 140],
  posterHeight: [177, 252, 210],
  cornerRadius: [10, 12, 14],
  top10ItemWidth: [170, 232, 200],
  top10TenthItemWidth: [222, 300, 274],
  top10Height: [184, 262, 216],
  top10PosterWidth: [112, 168, 140],
  top10PosterHeight: [168, 252, 210],
  rankSize: [168, 230, 200],
  rankLetterSpacing: [-4, -6, -5],
  rankOffset: [-24, -34, -29],
  platformCardWidth: [176, 270, 253],
  platformCardHeight: [124, 156, 143],
  platformCardRadius: [18, 20, 14],
  platformCountSize: [12, 14.4, 17],
  wordmarkScale: [1, 1.35, 1.27],
  resumeCardWidth: [262, 352, TV_RESUME.width],
  resumeImageHeight: [147, 198, TV_RESUME.height],
  tileGap: [10, 16, 20],
} as const;

export type CatalogueLayoutMetrics = { readonly [Name in keyof typeof LENGTHS]: number } & {
  readonly wide: boolean;
};

/** The sizes of the catalogue's components. On a television they already include its scale factor. */
export function useCatalogueLayout() {
  const { isTvDevice } = useKit().device;
  const { isCompactWidth } = useLayoutMetrics();
  const scale = useTvScaleFactor();
  // An index into the triples of `LENGTHS`. The television test comes first, so a television gets
  // column 2 even when its width counts as compact, and `wide` is true for it too.
  const column = isTvDevice ? 2 : isCompactWidth ? 0 : 1;
  // The object stays the same until the column or the scale changes, so hooks can depend on it, as
  // `widthAt` in the top ten rail does.
  return useMemo(() => {
    const lengths = Object.entries(LENGTHS).map(([name, values]) => [name, values[column] * scale]);
    return { ...Object.fromEntries(lengths), wide: column > 0 } as CatalogueLayoutMetrics;
  }, [column, scale]);
}

export function posterGridColumns(
  { wide, posterWidth, tileGap }: CatalogueLayoutMetrics,
  availableWidth: number,
) {
  // n posters need n widths and n - 1 gaps, hence one gap is added to the room before dividing.
  // With a width of 168, a gap of 16 and 1000 pixels, 1016 / 184 gives 5 columns, which take 904;
  // a sixth would need 1088.
  return wide ? Math.max(3, Math.floor((availableWidth + tileGap) / (posterWidth + tileGap))) : 3;
}
