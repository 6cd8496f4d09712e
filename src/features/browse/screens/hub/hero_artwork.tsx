import type { ReactNode } from 'react';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import type { HubEntry } from '../../hub_data/hub.ts';
import { useShownHubEntry } from './use_shown_hub_entry.ts';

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
  const shown = useShownHubEntry(entry, { isWide: !entry.backdropUrl });
  const backdropUrl =
    entry.backdropUrl || (shown.backdropUrl === null ? providedBackdrop : shown.backdropUrl);
  return (
    <TitlePicture
      title={{ name: entry.title, posterUrl: shown.posterUrl ?? entry.posterUrl, backdropUrl }}
      frame="hero"
      className={className}
    >
      {children}
    </TitlePicture>
  );
}
