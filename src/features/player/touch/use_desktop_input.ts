import { useEffect } from 'react';
import { useRoute } from '#kit/navigation/route_context.ts';
import type { TouchControls } from './touch_controls.ts';

/** In a desktop window, moving the mouse shows the controls, Space plays or pauses, and X toggles X-Ray. */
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
    const handleMove = ({ pointerType, buttons }: PointerEvent) => {
      // With a button down the mouse is making a gesture, which needs the controls to stay hidden.
      if (pointerType === 'mouse' && buttons === 0) wake();
    };
    const handleKey = (event: KeyboardEvent) => {
      const { intro, errorMessage, nextSeason } = page.view;
      const isPlainKey = !event.repeat && !event.ctrlKey && !event.metaKey && !event.altKey;
      if (event.key.toLowerCase() === 'x' && isPlainKey && !intro && errorMessage === null)
        controls.xray.toggleXRay();
      // Without the play button on the screen, Space presses the focused button as usual.
      if (event.key !== ' ' || intro || errorMessage !== null || nextSeason) return;
      event.preventDefault();
      if (event.repeat) return;
      if (!controls.view.isLocked) page.parts.liveEdge.togglePlayPause();
      wake();
    };
    addEventListener('pointermove', handleMove);
    addEventListener('keydown', handleKey);
    return () => {
      removeEventListener('pointermove', handleMove);
      removeEventListener('keydown', handleKey);
    };
  }, [controls, isCurrent]);
}
