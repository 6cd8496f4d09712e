import type { ReactNode } from 'react';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import type { HubEntry } from '../../hub_data/hub.ts';
import { useHeroLook } from './use_shown_hub_entry.ts';

/** The picture of a hero. */
export function HeroArtwork({
  entry,
  providedBackdrop = null,
  className,
  children,
}: {
  entry: HubEntry;
  /** What the provider tells with the film's details. Undefined while it is asked. */
  providedBackdrop?: string | null | undefined;
  className?: string | undefined;
  /** Lies on the picture, but below a poster that stands there whole. */
  children?: ReactNode;
}) {
  return (
    <TitlePicture title={useHeroLook(entry, providedBackdrop)} frame="hero" className={className}>
      {children}
    </TitlePicture>
  );
}
