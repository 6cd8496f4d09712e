import { useEffect } from 'react';
import type { SubtitleSize } from '#features/preferences';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PictureRectangle } from '../surface/picture.ts';
import type { PlayerScreenState } from './player_screen_state.ts';
import styles from './subtitles.module.css';

const PIXELS = 32;
const OF_SIZE: Record<SubtitleSize, number> = { xs: 0.7, s: 0.85, m: 1, l: 1.25, xl: 1.55 };
const OF_DEVICE = { TV: 1.4, TABLET: 1.15, MOBILE: 1 };
/** On a phone the usual size would hide half of a small picture. */
const LARGEST_OF_PICTURE = 0.065;
const READABLE_PIXELS = 17;
const LINE_HEIGHT = 1.4;
const LINES_BELOW = 3;
const GAP = 8;
const EDGE = 24;

/** At the lower edge, or right below a picture that leaves room there. */
export function Subtitles({ page, picture }: { page: PlayerScreenState; picture: PictureRectangle | null }) {
  const { device, playbackPreferences } = page.services;
  const text = useNotifier(page.engine, ({ state }) => state.subtitleText);
  const size = useNotifier(playbackPreferences, ({ subtitleSize }) => subtitleSize);
  const coveredBelow = useNotifier(page, ({ view }) => view.coveredBelow);
  const { engine } = page;
  // Some tracks are drawn by the player.
  useEffect(() => engine.set('sub-scale', String(OF_SIZE[size])), [engine, size]);
  if (!text) return null;
  const usual = PIXELS * OF_DEVICE[device.deviceType];
  const fitting = picture
    ? Math.min(usual, Math.max(READABLE_PIXELS, picture.height * LARGEST_OF_PICTURE))
    : usual;
  const fontSize = fitting * OF_SIZE[size];
  // The picture is centred, so the space below it equals the space above.
  const hasRoomBelow = picture !== null && picture.top > LINES_BELOW * LINE_HEIGHT * fontSize;
  const place = hasRoomBelow
    ? { top: picture.top + picture.height + GAP }
    : { bottom: Math.max(EDGE, coveredBelow) };
  return (
    <p className={styles.subtitles} style={{ fontSize, lineHeight: LINE_HEIGHT, ...place }} dir="auto">
      <span>{text}</span>
    </p>
  );
}
