import { useEffect, useRef } from 'react';
import type { PictureFit } from '#platform/contract.ts';
import type { MediaPlayer } from '#platform/platform.ts';
import type { FramesWorkers } from './frames_workers.ts';
import { Picture, type PictureRectangle } from './picture.ts';
import styles from './video_surface.module.css';

export interface VideoSurfaceProps {
  /** The surface is black without a player. A player draws on the last surface that it was given to. */
  player: MediaPlayer | null;
  fit?: PictureFit;
  renderScale?: number;
  /**
   * Receives the picture's rectangle from the first frame of each opening on; null when there is no picture.
   */
  onPicture?: (rectangle: PictureRectangle | null) => void;
  /** May hold a worker that has already been started. */
  workers?: FramesWorkers;
}

/** Shows what a player plays. Fills the element around it. */
export function VideoSurface({
  player,
  fit = 'contain',
  renderScale = 1,
  onPicture,
  workers,
}: VideoSurfaceProps) {
  const surface = useRef<HTMLDivElement>(null);
  const picture = useRef<Picture>(null);
  const listener = useRef(onPicture);
  useEffect(() => {
    listener.current = onPicture;
  });
  useEffect(() => {
    // jsdom cannot draw.
    if (!('transferControlToOffscreen' in HTMLCanvasElement.prototype)) return;
    const made = new Picture(surface.current!, (rectangle) => listener.current?.(rectangle), workers);
    picture.current = made;
    return () => made.dispose();
  }, [workers]);
  useEffect(() => picture.current?.setStyle({ fit, renderScale }), [fit, renderScale]);
  useEffect(() => void picture.current?.show(player), [player]);
  return <div ref={surface} className={styles.surface} />;
}
