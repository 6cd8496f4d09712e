import { lookOf } from '#core/titles.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import type { CharacterGroup } from '../data/character_groups.ts';

/**
 * The first posters of a group, spread like a hand of cards. Lengths follow the television's scale factor.
 */
export function PosterSpread({
  group,
  most = 4,
  height,
  step,
  angle,
  className,
}: {
  group: CharacterGroup;
  most?: number;
  height: number;
  /** How far each poster is shifted from the one before. */
  step: number;
  /** How far each poster is turned from the one before, in radians. */
  angle: number;
  className?: string | undefined;
}) {
  const scale = useTvScaleFactor();
  const posters = group.credits.filter(({ posterUrl }) => posterUrl).slice(0, most);
  const width = 0.66 * height;
  const overlap = (width - step) * scale;
  return (
    <span className={className} style={{ flex: 'none' }}>
      <span dir="ltr" style={{ display: 'flex', padding: 12 * scale, paddingLeft: 12 * scale + overlap }}>
        {posters.map((credit, index) => (
          <TitlePicture
            key={index}
            title={lookOf(credit)}
            frame="fan"
            width={width * scale}
            height={height * scale}
            style={{
              marginLeft: -overlap,
              rotate: `${(index - (posters.length - 1) / 2) * angle}rad`,
              borderRadius: (4 + height / 30) * scale,
              boxShadow: `0 ${6 * scale}px ${16 * scale}px #0009`,
            }}
          />
        ))}
      </span>
    </span>
  );
}
