import { lookOf } from '#core/titles.ts';
import type { FilmographyCredit, SharedFilm } from '#features/metadata';
import { TitlePicture } from '#kit/images/title_picture.tsx';

/** The poster of a film in which a person took part. In pixels. */
export const CreditPicture = ({
  credit,
  width,
  height,
  radius = 10,
  isDimmed = false,
}: {
  credit: FilmographyCredit | SharedFilm;
  width: number;
  height: number;
  radius?: number;
  isDimmed?: boolean;
}) => (
  <TitlePicture
    title={lookOf(credit)}
    frame="upright"
    width={width}
    height={height}
    style={{ borderRadius: radius, opacity: isDimmed ? 0.5 : 1 }}
  />
);
