import { useEffect } from 'react';
import { useRoute } from '#kit/navigation/route_context.ts';
import type { TouchControls } from './touch_controls.ts';

const KEY_SECONDS: Readonly<Record<string, number>> = { ArrowLeft: -10, ArrowRight: 10 };
/**
 * The way of the wheel, in pixels, that takes the volume from silent to full. A notch of most mice is 100.
 */
const VOLUME_WAY = 2000;
const VOLUME_SHOWN_MS = 1000;

/**
 * What a desktop window adds to the gestures: the mouse shows the controls and keeps them while it is on
 * them, its wheel changes the volume, Space plays or pauses, the arrows seek, and X toggles X-Ray.
 */
export function useDesktopInput(controls: TouchControls) {
  const { isCurrent } = useRoute();
  useEffect(() => {
    if (!isCurrent) return;
    const { page } = controls;
    const wake = () => {
      if (controls.view.isLocked) controls.touchLocked();
      else if (controls.view.isShown) controls.nudge();
      else controls.showControls();
    };
    let release: (() => void) | null = null;
    const leaveControls = () => {
      release?.();
      release = null;
    };
    const handleMove = ({ pointerType, buttons, target }: PointerEvent) => {
      // With a button down the mouse is making a gesture, which needs the controls to stay hidden.
      if (pointerType !== 'mouse' || buttons !== 0) return;
      wake();
      if (isPicture(target)) leaveControls();
      else release ??= controls.hold();
    };
    let volumeTimer: ReturnType<typeof setTimeout> | undefined;
    const handleWheel = ({ target, deltaY }: WheelEvent) => {
      if (!isPicture(target) || controls.view.isLocked || !deltaY) return;
      controls.changeVolume(-deltaY / VOLUME_WAY);
      clearTimeout(volumeTimer);
      volumeTimer = setTimeout(() => controls.endVolumeChange(), VOLUME_SHOWN_MS);
    };
    const handleKey = (event: KeyboardEvent) => {
      const { intro, errorMessage, nextSeason } = page.view;
      const isPlainKey = !event.ctrlKey && !event.metaKey && !event.altKey;
      if (!isPlainKey || intro || errorMessage !== null) return;
      if (event.key.toLowerCase() === 'x' && !event.repeat) controls.xray.toggleXRay();
      const seconds = page.isLive ? undefined : KEY_SECONDS[event.key];
      // Without the play button on the screen, Space presses the focused button as usual.
      if ((event.key !== ' ' && !seconds) || nextSeason) return;
      event.preventDefault();
      if (seconds) {
        if (!controls.view.isLocked) controls.jumps.by(seconds);
      } else if (event.repeat) return;
      else if (!controls.view.isLocked) page.parts.liveEdge.togglePlayPause();
      wake();
    };
    const listening = new AbortController();
    const { signal } = listening;
    addEventListener('pointermove', handleMove, { signal });
    document.documentElement.addEventListener('pointerleave', leaveControls, { signal });
    addEventListener('wheel', handleWheel, { signal, passive: true });
    addEventListener('keydown', handleKey, { signal });
    return () => {
      listening.abort();
      leaveControls();
      clearTimeout(volumeTimer);
      controls.endVolumeChange();
    };
  }, [controls, isCurrent]);
}

/**
 * Also for the buttons in the middle: a mouse that rests there after a click must
 * not keep the picture covered.
 */
const isPicture = (target: EventTarget | null) =>
  target instanceof Element && target.closest('[data-picture]') !== null;
