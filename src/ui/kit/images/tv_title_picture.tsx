/*
 * Scales width, height and corner radius by the television's factor and passes the rest on to
 * `TitlePicture`, so callers give unscaled sizes.
 */
import type { TitleLook } from '#core/titles.ts';
import { tvScaled, useTvScaleFactor } from '../layout/tv_scale.ts';
import type { PictureFrame } from './choose_picture.ts';
import { TitlePicture } from './title_picture.tsx';

/** A `TitlePicture` of the television screens, in scaled units. */
export function TvTitlePicture({
  width,
  height,
  cornerRadius = 0,
  isDimmed = false,
  ...picture
}: {
  title: TitleLook;
  frame: PictureFrame;
  width: number;
  height: number;
  cornerRadius?: number;
  isDimmed?: boolean | undefined;
  isNamed?: boolean;
}) {
  // The factor is needed as a number, because `TitlePicture` calculates with the size to choose
  // its picture.
  const scale = useTvScaleFactor();
  return (
    <TitlePicture
      {...picture}
      width={width * scale}
      height={height * scale}
      style={{ borderRadius: tvScaled(cornerRadius), opacity: isDimmed ? 0.5 : 1 }}
    />
  );
}
