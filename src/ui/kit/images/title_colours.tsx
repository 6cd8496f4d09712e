import type { ReactNode } from 'react';
import type { TitleLook } from '#core/titles.ts';
import { titleArtPalette } from '../tv_detail/title_art.ts';
import { choosePicture } from './choose_picture.ts';
import { useImageServices } from './image_services.ts';
import { PosterColours } from './poster_colours.tsx';
import styles from './title_picture.module.css';

/** Only the colours of a title, as a ground for what stands on it. They fill the parent. */
export function TitleColours({ title, className }: { title: TitleLook; className?: string | undefined }) {
  const { images } = useImageServices();
  const { address } = choosePicture(title, 'upright', images.shapeOf);
  return (
    <PosterColours
      address={address}
      className={`${styles.large} ${className ?? ''}`}
      fallback={<NameColours name={title.name} />}
    />
  );
}

/** The same name always gets the same colours. */
export function NameColours({ name, children }: { name: string | null; children?: ReactNode }) {
  const [light, dark] = titleArtPalette(name ?? '');
  return (
    <span className={styles.tile} style={{ '--light': light, '--dark': dark }} data-ground>
      {children}
    </span>
  );
}
